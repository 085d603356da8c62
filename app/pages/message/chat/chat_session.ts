// One chat, with a partner or in a group: its messages, and what the user does with them. Every page and sheet of
// the same chat shows the same session, so that a message exists once, from its bubble to its row in the database.
//
//   const chat = usePageState(() => chatSession({ partner }));   // or { group }
import { makeAutoObservable, observable, reaction, runInAction, when } from 'mobx';
import { OnOperateMessageEvent, OnPrivateMessageEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { signedIn } from '../../../http/signed_in';
import { type Group, isGroupFlagOn } from '../../../model/group';
import { FileInfo, type PrivateMessage } from '../../../model/private_message';
import { network } from '../../../platform/network';
import type { Source } from '../../../platform/picture_picker';
import { NETWORK_ERROR } from '../../../platform/transport';
import type { Recording } from '../../../platform/voice_recorder';
import { ToastUtil } from '../../../utils/toast_util';
import { type ChatFile, chatVoice, pickChatPicture, pickChatVideo } from '../engine/chat_files';
import { membersOf } from '../engine/group_cache';
import { readFileInfo, sentFrames } from '../engine/message_frames';
import { PAGE_SIZE, type Start } from '../engine/message_store';
import {
  type ConversationKey,
  Delivery,
  MessageType,
  conversationOf,
  isEnd,
  isSameConversation,
  isShownInChat,
  nameOf,
} from '../engine/message_types';
import { type Messenger, messaging } from '../messenger';
import { MessageList, isAfter } from './message_list';
import { isWithSelf, makeOwn } from './own_message';
import { openChats } from '../engine/open_chats';
import { serviceClock } from '../engine/service_clock';
import { VoicePlayer } from './voice_player';

/** Seconds in which a message can be taken back. */
const RECALLABLE = 120;
const TOO_LATE = '消息发出已超过2分钟，无法撤回';
const DISSOLVED = '该群已解散';

const isOld = ({ time }: PrivateMessage) => serviceClock.now - (time ?? 0) >= RECALLABLE;

export type ChatWith = { partner: PrivateMessage } | { group: Group };

const sessions = new Map<string, ChatSession>();

export function chatSession(chat: ChatWith): ChatSession {
  const name = nameOf(keyOf(chat));
  const session = sessions.get(name) ?? new ChatSession(chat, () => sessions.delete(name));
  sessions.set(name, session);
  return session;
}

function keyOf(chat: ChatWith): ConversationKey {
  return 'group' in chat
    ? { isGroup: true, id: chat.group.id ?? '' }
    : { isGroup: false, id: chat.partner.userId ?? '' };
}

export class ChatSession {
  readonly key: ConversationKey;
  /** The newest messages are there, or there are none. */
  isLoaded = false;
  isLoadingOlder = false;
  /** The user was put out of the group: its pages close. */
  isRemoved = false;
  private isDissolved = false;
  /** What the user has sent last on this phone. */
  lastSent: PrivateMessage | null = null;
  readonly voice = new VoicePlayer();
  private older: Start | null = null;
  #stopPlacing = () => {};
  /** Own messages that the service placed while others were read. */
  readonly #placedMeanwhile = new Set<PrivateMessage>();
  /** Those that are being taken back. */
  private readonly recalling = observable.set<PrivateMessage>([], { deep: false });
  #messenger: Messenger | null = null;
  readonly #list = new MessageList();
  /** What each page or sheet that shows the chat does when it closes. */
  readonly #views: (() => void)[] = [];
  readonly #life = new Lifetime();
  readonly #chat: ChatWith;
  readonly #onEnd: () => void;

  constructor(chat: ChatWith, onEnd = () => {}) {
    this.key = keyOf(chat);
    this.#chat = chat;
    this.#onEnd = onEnd;
    makeAutoObservable(this, { key: false, voice: false }, { autoBind: true });
  }

  /** For each page or sheet that shows the chat. */
  initState(): void {
    this.#views.push(openChats.open(this.key));
    if (this.#views.length > 1) return;
    this.#life.on(OnPrivateMessageEvent, this.hear);
    this.#life.on(OnOperateMessageEvent, ({ message, operate }) => {
      // Of all chats that lie open, only the one that holds the message acts.
      if (!this.messages.includes(message)) return;
      if (operate === 0) void this.recall(message);
      if (operate === 1) void this.delete(message);
    });
    this.#life.add(reaction(() => messaging.messenger, this.begin, { fireImmediately: true }));
  }

  dispose(): void {
    this.#views.pop()?.();
    if (this.#views.length > 0) return;
    this.#life.end();
    this.voice.stop();
    this.#onEnd();
  }

  /** Oldest first. */
  get messages(): readonly PrivateMessage[] {
    return this.#list.rows;
  }

  get hasOlder(): boolean {
    return this.older !== null;
  }

  /** As the app knows it by now; null in a chat with a partner. */
  get group(): Group | null {
    if (!('group' in this.#chat)) return null;
    return messaging.messenger?.groups.find(this.key.id) ?? this.#chat.group;
  }

  /** As the app knows them by now; null in a group. */
  get partner(): PrivateMessage | null {
    if (!('partner' in this.#chat)) return null;
    return messaging.messenger?.friends.find(this.key.id) ?? this.#chat.partner;
  }

  /** Why the user may not write here; empty when writing is allowed. */
  get muteReason(): string {
    const { group } = this;
    if (!group) return '';
    if (this.isDissolved) return DISSOLVED;
    if (isGroupFlagOn(group.ban)) return '管理员已设置全场禁言';
    const self = membersOf(group).find(({ userId }) => userId === signedIn.id);
    return self?.ban ? '您已被管理员禁言' : '';
  }

  isOwn(message: PrivateMessage): boolean {
    return message.self !== null || message.userId === signedIn.id;
  }

  /** Of what has no id at the service yet, nothing can be taken back. */
  canRecall(message: PrivateMessage): boolean {
    const hasId = message.isChat === null;
    return this.isOwn(message) && hasId && !isOld(message);
  }

  async loadOlder(): Promise<void> {
    if (!this.older || this.isLoadingOlder) return;
    this.isLoadingOlder = true;
    await this.load(this.older);
    runInAction(() => (this.isLoadingOlder = false));
  }

  async sendText(text: string): Promise<void> {
    const messenger = this.#messenger ?? (await this.ready());
    if (!messenger) return;
    const message = this.append(MessageType.TEXT, text);
    if (isWithSelf(this.key) || message.isChat === Delivery.FAILED) {
      await this.store(messenger, message);
      return;
    }
    const second = messenger.outbox.add(message);
    await this.store(messenger, message, second);
    if (await messenger.channel.write(sentFrames.send(this.key, message, second)))
      messenger.outbox.markOut(message);
    else messenger.outbox.fail(message, false);
  }

  /** To be called right in a tap, as `sendVideo`. */
  async sendPicture(source: Source): Promise<void> {
    await this.sendFile(await pickChatPicture(source));
  }

  async sendVideo(source: Source): Promise<void> {
    await this.sendFile(await pickChatVideo(source));
  }

  async sendVoice(recording: Recording): Promise<void> {
    await this.sendFile(await chatVoice(recording));
  }

  /** Makes a new message of one that failed, which stays. Works once: the new one has a mark of its own. */
  resend(message: PrivateMessage): void {
    if (message.isChat !== Delivery.FAILED || !this.#messenger) return;
    message.isChat = Delivery.SENT_AGAIN;
    void this.#messenger.store.setDelivery(message.id ?? '', Delivery.SENT_AGAIN);
    if (message.type === MessageType.TEXT) void this.sendText(String(message.body));
    else void this.sendFile({ type: message.type ?? 0, info: readFileInfo(message) });
  }

  isRecalling(message: PrivateMessage): boolean {
    return this.recalling.has(message);
  }

  /** Counts once the service has it for sure. */
  async recall(message: PrivateMessage): Promise<void> {
    const messenger = this.#messenger;
    if (!messenger || this.recalling.has(message)) return;
    this.recalling.add(message);
    const isGone = await this.takeBack(messenger, message);
    runInAction(() => this.recalling.delete(message));
    if (isGone) {
      runInAction(() => (message.type = MessageType.RECALLED_BY_ME));
      await messenger.store.recallOwn(message.id ?? '');
      void messenger.conversations.reload();
    } else if (this.#messenger === messenger) ToastUtil.show(isOld(message) ? TOO_LATE : NETWORK_ERROR);
  }

  private async takeBack(messenger: Messenger, message: PrivateMessage): Promise<boolean> {
    if (network.isOffline() || !(await messenger.outbox.isConfirmed(message))) return false;
    const frame = sentFrames.recall(this.key, message);
    // Its menu may have been open for long, and the service ignores what comes too late.
    const recall = async () => this.canRecall(message) && (await messenger.channel.deliver(frame));
    // That a connection is dead comes out only by the first.
    return (await recall()) || recall();
  }

  /** On this phone only. */
  async delete(message: PrivateMessage): Promise<void> {
    this.#list.remove(message);
    await this.#messenger?.store.delete(message.id ?? '');
    void this.#messenger?.conversations.reload();
  }

  private async sendFile(file: ChatFile | null): Promise<void> {
    const messenger = this.#messenger ?? (await this.ready());
    if (!messenger || !file) return;
    const message = this.append(file.type, JSON.stringify(FileInfo.toJson(file.info)));
    await this.store(messenger, message, isWithSelf(this.key) ? null : messenger.outbox.add(message));
    if (!isWithSelf(this.key)) await messenger.files.send(message, this.key);
  }

  private append(type: number, body: string): PrivateMessage {
    this.lastSent = this.#list.append(makeOwn(this, type, body));
    return this.lastSent;
  }

  /** For what is sent while the app still opens, and the chat may close. Null if somebody else is signed in by then. */
  private async ready(): Promise<Messenger | null> {
    const { id } = signedIn;
    await when(() => messaging.messenger !== null);
    return signedIn.id === id ? messaging.messenger : null;
  }

  /** Whoever signs in next has messages of their own. */
  private begin(messenger: Messenger | null): void {
    const isOver = !messenger && this.#messenger?.userId !== signedIn.id;
    this.#messenger = messenger;
    this.#stopPlacing();
    this.#stopPlacing = this.#life.add(messenger?.outbox.onPlaced(this.place) ?? (() => {}));
    // While the same user's are opened anew, they stay in sight.
    if (isOver) this.#list.clear();
    else this.#list.renew();
    this.older = null;
    this.isLoaded = false;
    if (messenger) void this.load();
    if (!this.key.isGroup) messenger?.friends.refresh();
  }

  private async load(before?: Start): Promise<void> {
    const messenger = this.#messenger;
    if (!messenger) return;
    // What was in sight is read anew in one go, so that the reader stays where he was.
    const size = before ? PAGE_SIZE : Math.max(PAGE_SIZE, this.messages.length);
    const { messages, older } = await messenger.store.page(this.key, before, size);
    if (this.#messenger !== messenger) return;
    runInAction(() => {
      const page = this.#list.addPage(messages.map((row) => messenger.outbox.find(row.id) ?? row));
      this.older = older;
      this.isLoaded = true;
      // Their place may have moved from the part that wasn't read yet into the one that was.
      for (const message of this.#placedMeanwhile) void this.show(message);
      this.#placedMeanwhile.clear();
      for (const message of page) messenger.files.fetch(message, this.key);
    });
  }

  private hear({ frame, messages }: OnPrivateMessageEvent): void {
    if (frame.startsWith('im.history.')) void this.receiveMissed(messages);
    else if (frame.startsWith('im.recall.')) messages.forEach(this.showRecalled);
    else messages.forEach(this.receive);
  }

  private async receiveMissed(messages: readonly PrivateMessage[]): Promise<void> {
    const messenger = this.#messenger;
    if (!messenger) return;
    // As they are kept by now: a history goes on telling what was deleted here, or taken back since.
    const kept = await messenger.store.held(messages.map(({ id }) => id ?? ''));
    if (this.#messenger !== messenger) return;
    // Unless somebody has brought the user back since.
    const ends = messages.filter(({ type, roomId }) => isEnd(type) && messenger.groups.hasEnded(roomId));
    runInAction(() => {
      for (const message of [...kept, ...ends]) this.receive(message);
    });
  }

  /** False when the message isn't here. */
  private showRecalled(notice: PrivateMessage): boolean {
    const recalled = this.messages.findLast(({ id }) => id === notice.id);
    if (recalled && recalled.type !== MessageType.RECALLED_BY_ME) recalled.type = MessageType.RECALLED;
    return recalled !== undefined;
  }

  private place(message: PrivateMessage): void {
    if (!isSameConversation(conversationOf(message), this.key)) return;
    if (!this.isLoaded || this.isLoadingOlder) this.#placedMeanwhile.add(message);
    if (this.isLoaded) void this.show(message);
  }

  /** In its place, which may have moved into the part that was read. What was deleted meanwhile has none. */
  private async show(message: PrivateMessage): Promise<void> {
    const messenger = this.#messenger;
    if (this.#list.place(message) || !(await messenger?.store.holds(message.id ?? ''))) return;
    if (this.#messenger !== messenger || this.#list.place(message)) return;
    if (isAfter(message, this.older)) this.#list.insert(message);
  }

  private receive(message: PrivateMessage): void {
    if (!isSameConversation(conversationOf(message), this.key)) return;
    if (message.type === MessageType.DISSOLVED) {
      ToastUtil.show(DISSOLVED);
      this.isDissolved = true;
    }
    if (message.type === MessageType.REMOVED) {
      ToastUtil.show('您已被管理员移除该群');
      this.isRemoved = true;
    }
    if (message.type === MessageType.RECALLED && this.showRecalled(message)) return;
    const isOwn = !this.key.isGroup && message.userId === signedIn.id;
    const isKnown = this.#list.has(message) || this.#messenger?.outbox.find(message.id) !== undefined;
    if (isOwn || isKnown || !isShownInChat(message.type)) return;
    this.#messenger?.files.fetch(this.#list.insert(message), this.key);
  }

  /** Before it is sent, so that nothing that the service says about it comes too early. */
  private async store(messenger: Messenger, message: PrivateMessage, second: number | null = null) {
    try {
      await messenger.store.addOwn(message, second);
    } catch (fault) {
      console.error(fault);
    }
    messenger.conversations.takeOwn(message);
  }
}
