// What a chat on screen does beyond its session: it follows the newest message, records voice and closes with its
// group.
import { makeAutoObservable, reaction, when } from 'mobx';
import { OnRefreshGroupDeleteEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { FunctionUtil, type PageEntry, showSheet } from '../../../routers/page_stack';
import { ToastUtil } from '../../../utils/toast_util';
import { UserInfoUtil } from '../../../utils/user_info_util';
import { ChatScroller } from '../../../widget/lists/chat_scroller';
import { ListDialogWidget } from '../../../widget/dialogs/list_dialog_widget';
import { ShowConfirmDialog } from '../../../widget/dialogs/show_confirm_dialog';
import { type ChatWith, chatSession } from './chat_session';
import { type ChatActions, ChatInput } from './chat_input';
import { VoiceRecording } from './voice_recording';

/** The reader still sees the newest messages, and wants to see the next one. */
const NEAR_END = 400;
/** Until the keyboard has come. */
const KEYBOARD_COMES = 300;

export class ChatState {
  readonly session;
  readonly scroller = new ChatScroller(NEAR_END, () => this.isUnderPopup);
  readonly voice: VoiceRecording;
  readonly input: ChatInput;
  /** The group was made just now: its first members are still to be invited. */
  isNew: boolean;
  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(page: PageEntry, chat: ChatWith, isNew = false) {
    this.#page = page;
    this.session = chatSession(chat);
    this.isNew = isNew;
    this.voice = new VoiceRecording((recording) => void this.session.sendVoice(recording));
    this.input = new ChatInput(this.session.key, this.actions());
    makeAutoObservable(
      this,
      { session: false, scroller: false, voice: false, input: false },
      { autoBind: true },
    );
  }

  initState(): void {
    const { session } = this;
    const life = this.#life;
    const page = this.#page;
    session.initState();
    page.onBack = this.input.closePanel;
    life.add(when(() => session.isRemoved, page.close));
    // Whoever has sent something wants to see it.
    life.add(reaction(() => session.lastSent, this.scroller.toEnd));
    life.add(
      reaction(
        () => this.isUnderPopup,
        (isUnderPopup) => isUnderPopup || this.scroller.catchUp(),
      ),
    );
    life.on(OnRefreshGroupDeleteEvent, ({ groupId }) => {
      if (session.key.isGroup && session.key.id === groupId) page.close();
    });
    if (this.isNew) life.after(500, this.tellHowToRename);
  }

  dispose(): void {
    this.#page.onBack = null;
    this.#life.end();
    this.scroller.stop();
    void this.voice.finish(false);
    this.session.dispose();
  }

  /** A menu may point at one of the messages. From its first moment on: `isBehindPopup` waits for its entrance. */
  get isUnderPopup(): boolean {
    return !this.#page.isTop && !this.#page.isCovered;
  }

  closeInvitation(): void {
    this.isNew = false;
  }

  private actions(): ChatActions {
    const { session, scroller } = this;
    return {
      sendMessage(text) {
        if (!UserInfoUtil.isLoginOrGotoLogin()) return false;
        // Muted while one wrote: the field still has the cursor, and Enter sends.
        if (session.muteReason) {
          ToastUtil.show(session.muteReason);
          return false;
        }
        void session.sendText(text);
        return true;
      },
      scrollToEnd: () => this.#life.after(KEYBOARD_COMES, scroller.toEnd),
      pickPicture: () => void session.sendPicture('gallery'),
      pickVideo: () => void session.sendVideo('gallery'),
      shoot: () => showSheet(ListDialogWidget, { list: ['图片', '视频'], onItemClick: this.openCamera }),
    };
  }

  private openCamera(index: number): void {
    void (index === 0 ? this.session.sendPicture('camera') : this.session.sendVideo('camera'));
  }

  private tellHowToRename(): void {
    if (!this.#page.isTop) return;
    FunctionUtil.popDialog(ShowConfirmDialog, {
      content: '创建成功后，可在群内修改群昵称',
      items: ['取消', '确认'],
      onTap: () => {},
    });
  }
}
