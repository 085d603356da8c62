// The one connection to the private-message service. It stores what arrives and then tells the screens, by
// `OnPrivateMessageEvent`; what an own message meets goes to the outbox.
import { runInAction } from 'mobx';
import { Constant } from '../../../constant/constant';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import {
  OnPrivateMessageEvent,
  OnRefreshTaskEvent,
  OnSendPrivateMessageEvent,
} from '../../../eventbus/events';
import type { PrivateMessage } from '../../../model/private_message';
import { type Connection, openConnection } from '../../../platform/connection';
import { network } from '../../../platform/network';
import { Lifetime } from '../../../eventbus/lifetime';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { SpUtil } from '../../../platform/sp_util';
import type { GroupCache } from './group_cache';
import {
  type Frame,
  readFrame,
  readLimits,
  readList,
  readMessage,
  readRecall,
  sentFrames,
} from './message_frames';
import type { MessageStore } from './message_store';
import { messageOrder } from './message_order';
import {
  Delivery,
  MessageType,
  conversationOf,
  isChatType,
  isEnd,
  isGroupMessage,
  isKept,
  isNotice,
  isShownInChat,
  isSystemType,
  isTask,
  nameOf,
} from './message_types';
import type { Outbox } from './outbox';
import { serviceClock } from './service_clock';

const HEALTH_EVERY = 5000;

export class PrivateMessageChannel {
  private connection: Connection | null = null;
  /** Gets what came while no connection stood and the user hasn't read elsewhere. */
  onMissed: (messages: readonly PrivateMessage[]) => void = () => {};
  /** Another open window of the app doesn't count them once more. */
  countsNotices = true;
  private hasAskedForUnread = false;
  /** By conversation, how many messages of its history are unread. */
  private readonly unread = new Map<string, number>();
  private delivering = 0;
  private readonly life = new Lifetime();

  constructor(
    private readonly store: MessageStore,
    private readonly outbox: Outbox,
    private readonly groups: GroupCache,
    private readonly connect = openConnection,
  ) {}

  open(token: string): void {
    this.life.on(OnSendPrivateMessageEvent, ({ text }) => void this.write(text));
    this.connection = this.connect(
      {
        address: () => Constant.chatUrl,
        protocol: token,
        healthEvery: HEALTH_EVERY,
        greeting: [],
        repeatsUndelivered: true,
      },
      (text) => this.take(text).catch((fault: unknown) => console.error(fault)),
      askForSession,
    );
  }

  close(): void {
    this.life.end();
    this.connection?.close();
    this.connection = null;
  }

  /** False when the frame didn't go out, which it never does later. */
  async write(text: string): Promise<boolean> {
    return (await this.connection?.write(text)) ?? false;
  }

  /** True once the service has proved that it has the frame; without that, it may have it. */
  async deliver(text: string): Promise<boolean> {
    this.delivering += 1;
    const isDone = (await this.connection?.deliver(text)) ?? false;
    this.delivering -= 1;
    return isDone;
  }

  get isDelivering(): boolean {
    return this.delivering > 0;
  }

  private async take(text: string): Promise<void> {
    const frame = readFrame(text);
    if (!frame?.id || !this.connection) return;
    let messages: PrivateMessage[] = [];
    switch (frame.id) {
      case 'im.connect':
        this.takeLimits(frame);
        this.outbox.beginConnection(this.missing <= 0);
        // The two summaries.
        this.missing = 2;
        serviceClock.begin();
        this.groups.catchUp();
        return;
      case 'im.health':
        if (typeof frame.time === 'number') serviceClock.learn(frame.time);
        if (!this.hasAskedForUnread) this.askForUnread();
        // Not every service answers where nothing was missed. By the next sign of life, seconds later, all is told.
        else if (this.missing !== 0) this.missing = 0;
        return;
      case 'im.unread.single':
      case 'im.unread.many':
        this.askForMissed(frame, frame.id === 'im.unread.many');
        break;
      case 'im.history.single':
      case 'im.history.many':
        this.missing -= 1;
        messages = readList(frame);
        await this.takeHistory(messages);
        break;
      case 'im.confirm':
        if (typeof frame.msgId !== 'string' || typeof frame.time !== 'number') return;
        this.outbox.confirm(frame.msgId, frame.time);
        break;
      case 'im.black':
        this.outbox.refuse(Delivery.REFUSED);
        break;
      case 'im.chat':
        this.outbox.refuse(Delivery.CLOSED);
        break;
      case 'im.recall.single':
      case 'im.recall.many': {
        const notice = readRecall(text);
        if (!notice || this.groups.hasEnded(notice.roomId)) return;
        messages = [notice];
        await this.store.recall(notice);
        break;
      }
      case 'im.receive': {
        const message = readMessage(text);
        if (!message || this.isEcho(message)) return;
        // At once: the answers to own messages come in turn with those of others.
        if (isChatType(message.type)) {
          messageOrder.learn(message.id ?? '');
          this.outbox.date(message);
        }
        if (isShownInChat(message.type)) this.outbox.hear(message);
        messages = [message];
        if (!(await this.takeMessage(message))) return;
        break;
      }
      default:
        return;
    }
    // Whoever signed out meanwhile doesn't show it to the next one.
    if (this.connection) HotEventBusUtils.fire(new OnPrivateMessageEvent(frame.id, messages));
  }

  private takeLimits(frame: Frame): void {
    this.hasAskedForUnread = false;
    const { image, video } = readLimits(frame);
    runInAction(() => {
      Constant.imageSize = image;
      Constant.videoSize = video;
    });
  }

  /** How many answers about what was missed are still to come. A connection may end before, and the app with it. */
  private get missing(): number {
    return SpUtil.getInt(`missing ${this.store.userId}`);
  }

  private set missing(answers: number) {
    SpUtil.putInt(`missing ${this.store.userId}`, answers);
  }

  /** Once on each connection, as soon as it answers. */
  private askForUnread(): void {
    this.hasAskedForUnread = true;
    void this.write(sentFrames.unread(false));
    void this.write(sentFrames.unread(true));
  }

  /** The counts include what is here already, and histories what was read long ago: new is what is neither. */
  private askForMissed(frame: Frame, isGroup: boolean): void {
    const rows = readList(frame);
    this.missing += rows.length - 1;
    for (const { userId, roomId, count } of rows) {
      const key = { isGroup, id: (isGroup ? roomId : userId) ?? '' };
      this.unread.set(nameOf(key), typeof count === 'number' ? count : Infinity);
      void this.write(sentFrames.history(key));
    }
  }

  private async takeHistory(list: readonly PrivateMessage[]): Promise<void> {
    const last = list.at(-1);
    if (last && isEnd(last.type) && this.groups.learnChange(last)) {
      await this.groups.forget(last.roomId ?? '');
      return;
    }
    // Somebody has brought the user back, now or long ago. The backend knows.
    const isInvited = ({ type, roomId }: PrivateMessage) =>
      type === MessageType.INVITED_ME && this.groups.hasEnded(roomId);
    if (list.some(isInvited)) await this.groups.refresh();
    const known = await this.store.known(list.map(({ id }) => id ?? ''));
    const messages = list.filter(
      (message) => !this.groups.hasEnded(message.roomId) && !this.isEcho(message, known),
    );
    const fresh = messages.filter(({ id }) => !known.has(id ?? ''));
    const unread = this.unreadAmong(fresh);
    for (const message of unread) if (isChatType(message.type)) this.outbox.date(message, true);
    for (const message of fresh) {
      if (isShownInChat(message.type)) this.outbox.hear(message);
      this.groups.take(message);
    }
    await this.store.addReceived(
      messages.filter(({ type }) => isKept(type)),
      unread,
    );
    for (const { type } of unread) this.count(type);
    this.onMissed(unread);
  }

  /** The newest ones, as many as the service has counted in their conversation. */
  private unreadAmong(messages: readonly PrivateMessage[]): PrivateMessage[] {
    const [first] = messages;
    if (!first) return [];
    const name = nameOf(conversationOf(first));
    // Events of a group, and the user's own lines, may stand behind them.
    const said = messages.filter((message) => this.store.counts(message) || isNotice(message.type));
    const unread = said.slice(Math.max(0, said.length - (this.unread.get(name) ?? Infinity)));
    this.unread.set(name, (this.unread.get(name) ?? Infinity) - unread.length);
    return unread;
  }

  /**
   * To be passed over: own lines that this phone has sent, and all to a partner, as those don't say to whom they went.
   * A known one isn't the answer to the same words that are on their way now.
   */
  private isEcho(message: PrivateMessage, known: ReadonlySet<string> = new Set()): boolean {
    const isOwn = isChatType(message.type) && message.userId === this.store.userId;
    const isInGroup = isGroupMessage(message);
    return isOwn && (!isInGroup || known.has(message.id ?? '') || this.outbox.takeEcho(message));
  }

  /** False for what the screens don't hear of. */
  private async takeMessage(message: PrivateMessage): Promise<boolean> {
    const { type } = message;
    if (isTask(type)) {
      HotEventBusUtils.fire(new OnRefreshTaskEvent(type ?? 0));
      return false;
    }
    if (type === MessageType.MEMBERS_REMOVED) return false;
    const isOwnChange = isEnd(type) || type === MessageType.INVITED_ME;
    if (isOwnChange && !this.groups.learnChange(message)) return false;
    if (isEnd(type)) {
      await this.groups.forget(message.roomId ?? '');
      return true;
    }
    if (type === MessageType.INVITED_ME) this.groups.reopen(message.roomId);
    if (this.groups.hasEnded(message.roomId)) return false;
    this.groups.take(message);
    if (!isKept(type)) return true;
    // After a new connection a message may come again, and must not count again.
    const isKnown = this.store.has(message.id ?? '');
    const isStored = this.store.addReceived([message]);
    if ((await isKnown) && type !== MessageType.RECALLED) return false;
    this.count(type);
    await isStored;
    return true;
  }

  /** The conversations add them to the red dot. */
  private count(type: number | null): void {
    // Nor does whoever has signed in since.
    if (!this.countsNotices || !this.connection) return;
    if (type === MessageType.FOLLOWER) SpUtil.putInt('fansCount', SpUtil.getInt('fansCount') + 1);
    if (isSystemType(type)) SpUtil.putInt('systemCount', 1);
  }
}

/** The service only hangs up on whose session has ended. Where the backend refuses such a request, it ends here, too. */
function askForSession(): void {
  if (!network.isOffline()) void ask.get(ServiceUrl.DO_USER);
}
