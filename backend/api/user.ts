// Signing in and out, and the member's own account.
import type { JsonObject } from '../../app/model/codec';
import { Refusal, unixNow, type Api, type Call } from '../api';
import type { Member } from '../world/members';

/**
 * Signs members in by text code, password or WeChat, and lets them manage their account. The ways
 * in differ only in how they prove and find the member; they all end in signIn, which refuses
 * frozen accounts and issues the token. Routes that change the account write straight to the
 * member object. Phone lookups fall back to area 86 when the request names none.
 */
export function userRoutes(api: Api) {
  const { world } = api;
  const { members, smsCodes } = world;

  function checkCode({ fields }: Call) {
    smsCodes.check(fields.text('area', '86'), fields.text('phone'), fields.text('code'));
  }

  function owner({ fields }: Call) {
    return members.byPhone(fields.text('area', '86'), fields.text('phone'));
  }

  function signIn({ answers, fields }: Call, member: Member) {
    // This stands first so that a frozen member gets no token and the pushId stays as it was.
    if (member.frozen) throw new Refusal('账号已被冻结', 423);
    member.pushId = fields.text('jpushId', '');
    const token = members.signIn(member, api.switches.liberties.has('tokens'));
    return { token, data: answers.account(member) };
  }

  /** Only signing in gives a token that counts. */
  function withToken(account: JsonObject) {
    // With the 'tokens' switch on, account answers outside signing in carry a placeholder token,
    // added to a copy of the account.
    return api.switches.liberties.has('tokens') ? { ...account, token: 'of no use' } : account;
  }

  function bindWechat(member: Member, openId: string) {
    // An openId belongs to one member at a time. Binding it again to its present holder is allowed
    // and just writes the same values; the name ends in the openId's last four characters.
    const holder = members.byWechat(openId);
    if (holder && holder !== member) throw new Refusal('该微信已绑定其他账号');
    member.wxOpenid = openId;
    member.wxName = `微信球迷${openId.slice(-4)}`;
  }

  api.post('sms', ({ fields }) => {
    const phone = fields.text('phone');
    if (!/^\d{5,15}$/.test(phone)) throw new Refusal('手机号格式不正确');
    smsCodes.send(fields.text('area', '86'), phone);
  });

  // The code goes to the phone stored with the member, so the request needs no number.
  api.post('sms/user', ({ member }) => {
    const { area, phone } = member();
    smsCodes.send(area, phone);
  });

  api.post('user/login', (call) => {
    // The code is checked before the lookup because an unknown phone is registered on the spot.
    checkCode(call);
    return signIn(
      call,
      owner(call) ?? members.register(call.fields.text('area', '86'), call.fields.text('phone')),
    );
  });

  api.post('user/pwLogin', (call) => {
    const member = owner(call);
    // An unknown phone, an account without a password and a wrong password share one refusal, so
    // the answer doesn't tell them apart.
    if (!member?.password || member.password !== call.fields.text('password')) {
      throw new Refusal('登录失败，账号不存在或者密码错误！');
    }
    return signIn(call, member);
  });

  // Signed out, this signs in, or answers an empty token to who has yet to name a phone; signed in, it binds.
  api.post('user/wxLogin', (call) => {
    const openId = call.fields.text('openId');
    if (!openId || !api.wechat.isToken(call.fields.text('accessToken'), openId))
      throw new Refusal('微信授权失败');
    if (call.viewer) {
      bindWechat(call.viewer, openId);
      // Binding issues no new token; the one from the request header goes back unchanged.
      return { token: call.request.headers.authorization, data: call.answers.account(call.viewer) };
    }
    const member = members.byWechat(openId);
    return member ? signIn(call, member) : { token: '', data: {} };
  });

  api.put('user/bindPhone', (call) => {
    const { fields } = call;
    const openId = fields.text('openId');
    if (!api.wechat.isToken(fields.text('accessToken'), openId)) throw new Refusal('微信授权失败');
    checkCode(call);
    const member = owner(call) ?? members.register(fields.text('area', '86'), fields.text('phone'));
    // A phone whose account is tied to another openId is refused rather than rebound. An empty
    // wxOpenid, as resetWechat leaves it, lets the binding go ahead.
    if (member.wxOpenid && member.wxOpenid !== openId) throw new Refusal('手机号已存在！');
    bindWechat(member, openId);
    return signIn(call, member);
  });

  api.get('user/logout', ({ request }) => members.signOut(request.headers.authorization ?? ''));

  api.get('user', ({ member, answers }) => withToken(answers.account(member())));

  api.get('user/info', ({ fields, answers }) => {
    const member = members.find(fields.text('userId'));
    if (!member) throw new Refusal('用户不存在');
    return answers.person(member);
  });

  // This works without being signed in: the phone names the account and the text code proves it.
  // The set route below relies on the signed-in member instead.
  api.put('user/password/mod', (call) => {
    const member = owner(call);
    if (!member) throw new Refusal('手机号不存在！');
    checkCode(call);
    member.password = digest(call);
  });

  api.put('user/password/set', (call) => {
    call.member().password = digest(call);
  });

  api.put('user/nickname', ({ member, fields, answers }) => {
    const self = member();
    // Spaces at the ends are cut before measuring, so they don't count towards the 2 to 16
    // characters.
    const username = fields.text('username').trim();
    if (username.length < 2 || username.length > 16) throw new Refusal('昵称长度为2-16个字符');
    self.username = username;
    return withToken(answers.account(self));
  });

  api.put('user/face', ({ member, fields, answers }) => {
    const self = member();
    self.face = fields.text('face');
    return withToken(answers.account(self));
  });

  api.put('user/intro', ({ member, fields, answers }) => {
    const self = member();
    self.intro = fields.text('intro');
    return withToken(answers.account(self));
  });

  api.put('user/resetWechat', ({ member }) => {
    const self = member();
    self.wxOpenid = '';
    self.wxName = '';
  });

  api.put('user/chat', ({ member, fields }) => {
    member().takesMessages = fields.truth('isChat');
  });

  api.post('agent/user', ({ member, fields }) => {
    const self = member();
    const agent = members.find(fields.text('id'));
    // The first agent stays: once agentId is set, later calls change nothing. An unknown id, a
    // member who is no agent and the member's own id are passed over without a refusal.
    if (agent?.isAgent && agent !== self && !self.agentId) {
      Object.assign(self, { agentId: agent.id, agentSince: unixNow() });
    }
  });
}

/** Clients send passwords as their MD5. */
function digest({ fields }: Call) {
  const password = fields.text('password');
  // Exactly 32 lower-case hex digits pass; the same digest in capitals is refused.
  if (!/^[0-9a-f]{32}$/.test(password)) throw new Refusal('参数错误！');
  return password;
}
