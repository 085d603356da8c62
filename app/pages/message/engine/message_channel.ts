// The one connection to the private-message service. It stores what arrives and then tells the screens, by
// `OnPrivateMessageEvent`; what an own message meets goes to the outbox.
import { runInAction, when } from 'mobx';
import { Constant } from '../../../constant/constant';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import {
  OnPrivateMessageEvent,
  OnRefreshTaskEvent,
  OnSendPrivateMessageEvent,
} from '../../../eventbus/events';
import type { PrivateMessage } from '../../../model/private_message';
import { type Connection, openConnection } from '../../../platform/connection';
import { Lifetime } from '../../../eventbus/lifetime';
import { SpUtil } from '../../../platform/sp_util';
import type { GroupCache } from './group_cache';
import { type Frame, readFrame, readLimits, readList, readMessage, sentFrames } from './message_frames';
import type { MessageStore } from './message_store';
import { Delivery, MessageType, isShownInChat, isSystemType } from './message_types';
import type { Outbox } from './outbox';
import { serviceClock } from './service_clock';

const HEALTH_EVERY = 5000;

export class PrivateMessageChannel {
  private connection: Connection | null = null;
  /** Gets what came while no connection stood. */
  onMissed: (messages: readonly PrivateMessage[]) => void = () => {};
  /** Another open window of the app doesn't count them once more. */
  countsNotices = true;
  private hasAskedForUnread = false;
  private readonly life = new Lifetime();

  constructor(
    private readonly store: MessageStore,
    private readonly outbox: Outbox,
    private readonly groups: GroupCache,
    private readonly connect = openConnection,
    private readonly healthEvery = HEALTH_EVERY,
  ) {}

  /** Connects as soon as the configuration has told where to. */
  open(token: string): void {
    this.life.on(OnSendPrivateMessageEvent, ({ text }) => void this.write(text));
    this.life.add(
      when(
        () => Constant.chatUrl !== '',
        () => this.start(token),
      ),
    );
  }

  private start(token: string): void {
    this.connection = this.connect(
      { address: Constant.chatUrl, protocol: token, healthEvery: this.healthEvery, greeting: [] },
      (text) => this.take(text).catch((fault: unknown) => console.error(fault)),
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
    return (await this.connection?.deliver(text)) ?? false;
  }

  private async take(text: string): Promise<void> {
    const frame = readFrame(text);
    if (!frame || !this.connection) return;
    switch (frame.id) {
      case 'im.connect':
        this.takeLimits(frame);
        this.outbox.beginConnection();
        serviceClock.begin();
        return;
      case 'im.health':
        if (frame.time !== null) serviceClock.learn(frame.time);
        this.askForUnread();
        return;
      case 'im.unread.single':
      case 'im.unread.many':
        this.askForMissed(frame, frame.id === 'im.unread.many');
        break;
      case 'im.history.single':
      case 'im.history.many':
        await this.takeHistory(readList(frame));
        break;
      case 'im.confirm':
        this.outbox.confirm(frame.msgId ?? '', frame.time ?? 0);
        break;
      case 'im.black':
        this.outbox.refuse(Delivery.REFUSED);
        break;
      case 'im.chat':
        this.outbox.refuse(Delivery.CLOSED);
        break;
      case 'im.recall.single':
      case 'im.recall.many': {
        const notice = readMessage(text);
        if (!notice || this.groups.hasEnded(notice.roomId)) return;
        await this.store.recall(notice);
        break;
      }
      case 'im.receive': {
        const message = readMessage(text);
        if (!message) return;
        // At once: the answers to own messages come in turn with those of others.
        if (isShownInChat(message.type)) this.outbox.hear(message);
        if (!(await this.takeMessage(message))) return;
        break;
      }
      default:
        return;
    }
    // Whoever signed out meanwhile doesn't show it to the next one.
    if (this.connection) HotEventBusUtils.fire(new OnPrivateMessageEvent(text));
  }

  private takeLimits(frame: Frame): void {
    this.hasAskedForUnread = false;
    const { image, video } = readLimits(frame);
    runInAction(() => {
      Constant.imageSize = image;
      Constant.videoSize = video;
    });
  }

  /** Once on each connection, as soon as it answers. */
  private askForUnread(): void {
    if (this.hasAskedForUnread) return;
    this.hasAskedForUnread = true;
    void this.write(sentFrames.unread(false));
    void this.write(sentFrames.unread(true));
  }

  /** Its counts include what is already here: only the messages themselves tell what is new. */
  private askForMissed(frame: Frame, isGroup: boolean): void {
    for (const { userId, roomId } of readList(frame)) {
      void this.write(sentFrames.history({ isGroup, id: (isGroup ? roomId : userId) ?? '' }));
    }
  }

  private async takeHistory(list: readonly PrivateMessage[]): Promise<void> {
    const messages = list.filter(({ roomId }) => !this.groups.hasEnded(roomId));
    for (const message of messages) this.outbox.hear(message);
    const known = await this.store.known(messages.map(({ id }) => id ?? ''));
    await this.store.addReceived(messages);
    this.onMissed(messages.filter(({ id }) => !known.has(id ?? '')));
  }

  /** False for what the screens don't hear of. */
  private async takeMessage(message: PrivateMessage): Promise<boolean> {
    const type = message.type ?? 0;
    if (type >= 400 && type <= 405) {
      HotEventBusUtils.fire(new OnRefreshTaskEvent(type));
      return false;
    }
    if (type === MessageType.MEMBERS_REMOVED) return false;
    if (type === MessageType.DISSOLVED || type === MessageType.REMOVED) {
      await this.groups.forget(message.roomId ?? '');
      return true;
    }
    if (type === MessageType.INVITED_ME) this.groups.reopen(message.roomId);
    if (this.groups.hasEnded(message.roomId)) return false;
    this.groups.take(message);
    if (type >= MessageType.RENAMED && type <= MessageType.INVITING_CHANGED) return true;
    // After a new connection a notice may come again, and must not count again.
    if (type >= MessageType.FOLLOWER && (await this.store.has(message.id ?? ''))) return false;
    this.count(type);
    await this.store.addReceived([message]);
    return true;
  }

  /** The conversations add them to the red dot. */
  private count(type: number): void {
    // Nor does whoever has signed in since.
    if (!this.countsNotices || !this.connection) return;
    if (type === MessageType.FOLLOWER) SpUtil.putInt('fansCount', SpUtil.getInt('fansCount') + 1);
    if (isSystemType(type)) SpUtil.putInt('systemCount', 1);
  }
}
