// The list of conversations, with a hint while the phone shows no notices. It also looks for the command of a
// group whenever the user comes back to the app.
import { observer } from 'mobx-react-lite';
import { OnCopyValueEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { device } from '../../../platform/device';
import { noticePermission } from '../../../platform/push';
import { SpUtil } from '../../../platform/sp_util';
import { usePageState } from '../../../routers/page_context';
import { FunctionUtil } from '../../../routers/page_stack';
import { buttonGround } from '../../../widget/buttons/button_ground';
import { SyTipWidget } from '../../../widget/dialogs/sy_tip_widget';
import { ConversationList } from './conversation_list';
import { FollowersRow, SystemRow } from './conversation_row';
import { GroupCommand } from '../group/group_command';
import { type Messenger, messaging } from '../messenger';

const LOOKS_AFTER = 1000;

class MyMessagePageState {
  private readonly life = new Lifetime();

  initState(): void {
    this.checkPermission(true);
    this.life.listen(document, 'visibilitychange', () => {
      if (!document.hidden) this.checkPermission(true);
    });
    this.life.on(OnCopyValueEvent, () => this.checkPermission(false));
  }

  dispose(): void {
    this.life.end();
  }

  get showsHint(): boolean {
    return (noticePermission.exists || device.isInSafari) && SpUtil.getBool('showNotify', true);
  }

  hideHint(): void {
    SpUtil.putBool('showNotify', false);
  }

  async allowNotices(): Promise<void> {
    if (device.isInSafari)
      FunctionUtil.popDialog(SyTipWidget, {
        text: '在 Safari 中点“分享”，选“添加到主屏幕”，以后从主屏幕打开',
      });
    else if (await noticePermission.ask()) this.hideHint();
    else FunctionUtil.popDialog(SyTipWidget, { text: '请在浏览器的网站设置里，把“通知”改为允许' });
  }

  private checkPermission(isFromStart: boolean): void {
    this.life.after(LOOKS_AFTER, () => void GroupCommand.check(isFromStart));
    if (noticePermission.isGranted) this.hideHint();
  }
}

export const MyMessagePage = observer(function MyMessagePage({ messenger }: { messenger: Messenger }) {
  const state = usePageState(() => new MyMessagePageState());
  const { conversations } = messenger;
  return (
    <div className="flex h-full flex-col">
      {state.showsHint ? <NoticeHint state={state} /> : <i className="h-10 shrink-0 bg-paper" />}
      {messaging.keeping !== 'here' && (
        <p className="shrink-0 bg-[#fff7ec] px-16 py-10 text-12 text-bronze" role="note">
          本机暂时无法保存聊天记录，关闭页面后将会消失。请检查手机存储空间；若已在其他窗口打开，请使用那个窗口。
        </p>
      )}
      <div className="min-h-0 grow">
        <ConversationList
          messenger={messenger}
          above={[
            conversations.systemNotice && <SystemRow key="system" conversations={conversations} />,
            conversations.follower && <FollowersRow key="followers" conversations={conversations} />,
          ].filter(Boolean)}
        />
      </div>
    </div>
  );
});

function NoticeHint({ state }: { state: MyMessagePageState }) {
  return (
    <div className="flex h-44 shrink-0 items-center bg-[#fff7ec] pr-12 pl-16 text-12 text-bronze" role="note">
      <span className="grow">
        {device.isInSafari ? '添加到主屏幕，新消息不丢失' : '开启通知，别错过重要信息哦~'}
      </span>
      <button className="pressable h-full px-12 text-slate" onClick={() => state.hideHint()}>
        忽略
      </button>
      <button
        className="pressable h-26 w-52 rounded-4 font-semibold text-white"
        style={buttonGround('common/button_default')}
        onClick={() => void state.allowNotices()}
      >
        开启
      </button>
    </div>
  );
}
