// What users change of their own account.
import { runInAction } from 'mobx';
import { vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { SpUtil } from '../../platform/sp_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { LoginPageState } from '../account/login_page_state';
import { ModifyPasswordPageState } from '../account/modify_password_page';
import { ModifyUsernamePageState } from '../account/modify_username_page';
import { PersonalInfoPageState } from '../account/personal_info_page_state';
import { SettingPageState } from '../account/setting_page_state';
import { SMSVerficationPageState } from '../account/sms_verfication_page_state';
import { ApplyPlayState } from '../broadcast/apply_play';
import { ModifyAnchorState } from '../broadcast/modify_anchor_page';
import { Elsewhere, open } from '../phone_for_test';
import { backend, carriedOut, pass } from './connected_phone_for_test';
import { AGENT, show, truth, type Row, wechatToken } from './deed_for_test';

export const account: Row[] = [
  [
    'a code by SMS',
    'POST sms',
    (self) => {
      const state = new SMSVerficationPageState(open(Elsewhere, {}), self);
      return { tap: () => state.getSms(), count: () => carriedOut('POST sms') };
    },
    { mayRepeat: true },
  ],
  [
    'signing in by password',
    'POST user/pwLogin',
    (self) => {
      self.password = 'e10adc3949ba59abbe56e057f20f883e';
      signedIn.forget();
      const state = show((page) => new LoginPageState(page));
      state.form.type(self.phone);
      state.switchMode();
      state.typePassword('123456');
      return { tap: () => state.submit(), count: () => truth(signedIn.id === self.id) };
    },
    { endsWithBack: true },
  ],
  [
    'signing in by code',
    'POST user/login',
    (self) => {
      signedIn.forget();
      const state = show((page) => new SMSVerficationPageState(page, self));
      const tap = () => {
        backend.world.smsCodes.send('86', self.phone);
        state.useCode('1234');
      };
      return { tap, count: () => truth(signedIn.id === self.id) };
    },
    { endsWithBack: true },
  ],
  [
    'signing in with WeChat',
    'POST user/wxLogin',
    async (self) => {
      self.wxOpenid = `wx-${self.id}`;
      await wechatToken(self.wxOpenid);
      signedIn.forget();
      const state = show((page) => new LoginPageState(page));
      return { tap: () => state.signInByWechat(), count: () => truth(signedIn.id === self.id) };
    },
    { endsWithBack: true },
  ],
  [
    'binding a phone to WeChat',
    'PUT user/bindPhone',
    async (self) => {
      const token = await wechatToken(`wx-${self.id}`);
      signedIn.forget();
      const state = show(
        (page) => new SMSVerficationPageState(page, { ...self, ...token, isBindPhone: true }),
      );
      const tap = () => {
        backend.world.smsCodes.send('86', self.phone);
        state.useCode('1234');
      };
      return { tap, count: () => truth(signedIn.id === self.id, self.wxOpenid !== '') };
    },
    { endsWithBack: true },
  ],
  [
    'binding WeChat',
    'POST user/wxLogin',
    async (self) => {
      await wechatToken(`wx-${self.id}`);
      const state = show((page) => new PersonalInfoPageState(page));
      return {
        tap: () => state.bindWechat(),
        count: () => truth(self.wxOpenid !== ''),
        isSeen: () => Boolean(signedIn.user?.wxOpenid),
      };
    },
  ],
  [
    'unbinding WeChat',
    'PUT user/resetWechat',
    (self) => {
      self.wxOpenid = `wx-${self.id}`;
      runInAction(() => (signedIn.user!.wxOpenid = self.wxOpenid));
      const state = show((page) => new PersonalInfoPageState(page));
      return {
        tap: () => state.unbindWechat(),
        count: () => truth(self.wxOpenid === ''),
        isSeen: () => !signedIn.user?.wxOpenid,
      };
    },
  ],
  [
    'another password',
    'PUT user/password/mod',
    (self) => {
      const onDone = vi.fn();
      const state = show(
        (page) =>
          new SMSVerficationPageState(page, { ...self, isChangePassword: true, password: '123456', onDone }),
      );
      const tap = () => {
        backend.world.smsCodes.send('86', self.phone);
        state.useCode('1234');
      };
      return { tap, count: () => truth(self.password !== ''), isSeen: () => onDone.mock.calls.length > 0 };
    },
  ],
  [
    'a password after a code',
    'PUT user/password/set',
    (self) => {
      const onDone = vi.fn();
      const state = show((page) => new ModifyPasswordPageState(page, { ...self, kind: 'proved', onDone }));
      state.type('123456');
      return {
        tap: () => state.submit(),
        count: () => truth(self.password !== ''),
        isSeen: () => onDone.mock.calls.length > 0,
      };
    },
  ],
  [
    'a nickname',
    'PUT user/nickname',
    (self) => {
      const state = show((page) => new ModifyUsernamePageState(page));
      state.type('新昵称');
      return {
        tap: () => state.save(),
        count: () => truth(self.username === '新昵称'),
        isSeen: () => signedIn.user?.username === '新昵称',
      };
    },
  ],
  [
    'an avatar',
    'PUT user/face',
    (self) => {
      const state = show((page) => new PersonalInfoPageState(page));
      return {
        tap: () => state.changeFace(new Blob()),
        count: () => truth(self.face.startsWith('upload/')),
        isSeen: () => signedIn.user?.face === self.face,
      };
    },
  ],
  [
    'an introduction',
    'PUT user/intro',
    (self) => {
      const state = show((page) => new ModifyAnchorState(page, { kind: 'intro', id: self.id }));
      state.type('新简介');
      return {
        tap: () => state.save(),
        count: () => truth(self.intro === '新简介'),
        isSeen: () => signedIn.user?.intro === '新简介',
      };
    },
  ],
  [
    'taking no messages',
    'PUT user/chat',
    (self) => {
      const state = show((page) => new SettingPageState(page));
      return {
        tap: () => state.toggleMessages(),
        count: () => truth(!self.takesMessages),
        isSeen: () => !state.takesMessages,
      };
    },
  ],
  [
    'the agent who brought the user',
    'POST agent/user',
    (self) => {
      SpUtil.putString('agentId', AGENT);
      return { tap: () => UserInfoUtil.doAgent(), count: () => truth(self.agentId === AGENT) };
    },
    { isQuiet: true },
  ],
  [
    'a code for an application',
    'POST sms/user',
    () => {
      const state = show((page) => new ApplyPlayState(page));
      return { tap: () => state.getSms(), count: () => carriedOut('POST sms/user') };
    },
    { mayRepeat: true },
  ],
  [
    'an application to broadcast',
    'PUT anchor',
    async (self) => {
      SpUtil.putObjectList('roomType', [{ id: 1 }]);
      const state = show((page) => new ApplyPlayState(page));
      await pass(500);
      state.type('realname', '安安');
      state.type('idcard', '110101199003070011');
      state.selectType(0);
      for (const photo of state.photos) void photo.pick(new Blob());
      await pass(500);
      const tap = () => {
        backend.world.smsCodes.send('86', self.phone);
        state.type('code', '1234');
        return state.submitApplyInfo();
      };
      return {
        tap,
        count: () => truth(backend.world.applications.of(self.id) !== undefined),
        isSeen: () => state.state === 2,
      };
    },
  ],
];
