// A room's chat: its members, lines and gifts. A viewer's room and an anchor's broadcast each
// have one; what concerns the stream and the predictions goes to whoever owns it.
import { action, computed, makeObservable, observable } from 'mobx';
import { Constant } from '../../../constant/constant';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { RoomMessage } from '../../../model/room_message';
import type { RoomUserInfo } from '../../../model/user_info';
import type { Connection } from '../../../platform/connection';
import { UNCONFIRMED } from '../../../platform/transport';
import { Lifetime } from '../../../eventbus/lifetime';
import { isolated } from '../../../utils/isolated';
import { ToastUtil } from '../../../utils/toast_util';
import { signedIn } from '../../../http/signed_in';
import { ChatLine, LineKind } from './chat_line';
import { PacedChange } from './paced_change';
import { connectToRoom, greeting } from './room_connection';
import { RoomMembers } from './room_members';
import {
  type PredictionNews,
  type ReceivedLine,
  RoomCode,
  type RoomFrame,
  readFollower,
  readPrediction,
  sentFrames,
} from './room_protocol';

const GIFTS_SHOWN_FOR = 3000;
/** More of them than any view shows. */
const GIFTS_KEPT = 10;
const LINES_KEPT = 10_000;
/** They go in bundles: taking away the first of a long list costs time. */
const LINES_OVER = 1000;

export const ROOM_MUTED = '主播已开启本场直播禁言';
const ROOM_UNMUTED = '主播已解除本场直播禁言';

export type RoomNews = { kind: 'stream'; code: number } | PredictionNews;

interface Options {
  tell: (news: RoomNews) => void;
  /** The connection stands again; what happened meanwhile nobody has told. */
  onReconnected?: () => void;
  /** The room's notice comes before the welcome. */
  hasNoticeFirst?: boolean;
  /** Nobody knows whether the others have heard it. */
  onLost?: (content: string) => void;
  /** It is the anchor who talks here. */
  isAnchor?: boolean;
}

export class RoomChat {
  /** The signed-in viewer is muted in this room. */
  isBan = false;
  /** The id of its line, which stays when the gift isn't shown any more. */
  latestGift: number | null = null;

  private readonly lines: ChatLine[] = [];
  private gifts: ChatLine[] = [];
  /** Only the anchor's: all of them, however much is said. */
  private readonly allGifts: ChatLine[] = [];
  private readonly strangers: { line: ChatLine; frame: ReceivedLine }[] = [];

  private readonly life = new Lifetime();
  private readonly linesChange = new PacedChange(this.life);
  private readonly members = new RoomMembers(this.life);
  private connection: Connection | null = null;
  private hasMembers = false;
  private hasGreeted = false;
  /** Where the service was believed to be when the room opened; empty without a configuration. */
  private firstAddress = '';
  private endGifts = () => {};

  constructor(
    private readonly room: AnchorEntity,
    private readonly options: Options,
  ) {
    makeObservable<this, 'take'>(this, {
      isBan: observable,
      latestGift: observable,
      mListMessages: computed,
      mListGiftMessages: computed,
      changeUser: action,
      mute: action,
      take: action,
    });
  }

  /** The lines, oldest first. */
  get mListMessages(): readonly ChatLine[] {
    this.linesChange.observed();
    return this.lines.slice();
  }

  /** Gifts of the last seconds, oldest first. */
  get mListGiftMessages(): readonly ChatLine[] {
    this.linesChange.observed();
    return this.gifts;
  }

  /** What the anchor was given, newest first. */
  get giftRecord(): RoomMessage[] {
    return this.allGifts.map(({ message }) => message).toReversed();
  }

  /** Everybody in the room, an entry a connection. */
  get mListUsers(): readonly RoomUserInfo[] {
    return this.members.all;
  }

  /** The signed-in members, an entry a user. */
  get mListDistinctUsers(): readonly RoomUserInfo[] {
    return this.members.distinct;
  }

  open(): void {
    this.firstAddress = Constant.imUrl;
    this.connection = connectToRoom(this.room.id, (frame) => this.take(frame));
  }

  close(): void {
    this.connection?.close();
    this.connection = null;
    this.life.end();
  }

  /** Somebody else is signed in now, or nobody; old mutes were the other's. */
  changeUser(): void {
    this.isBan = false;
    // The service has to learn it.
    this.connection?.greetAnew(greeting());
  }

  /** Says something in the room. Without a connection it goes out as soon as there is one. */
  say(content: string): void {
    void this.send(content);
    const { face, username, userGrade } = signedIn.copy();
    const userid = signedIn.id;
    this.add({ type: LineKind.CHAT, content, anchor: 0, userid, face, username, userGrade });
    this.linesChange.now();
  }

  private async send(content: string): Promise<void> {
    const { connection } = this;
    const { id } = signedIn;
    const isHeard = await connection?.say(sentFrames.send(content));
    // Who has left the room isn't told, nor is the next user.
    if (isHeard || connection !== this.connection || id !== signedIn.id) return;
    ToastUtil.show(UNCONFIRMED);
    this.options.onLost?.(content);
  }

  mute(isBan: boolean): void {
    this.isBan = isBan;
  }

  private take(frame: RoomFrame): void {
    switch (frame.id) {
      case 'im.connect':
        this.hasMembers = false;
        this.greet();
        break;
      case 'im.user.list':
        // Only the first of each connection: later ones would bring back who has left.
        if (this.hasMembers) break;
        this.hasMembers = true;
        this.members.replace(frame.data ?? []);
        this.nameStrangers();
        break;
      case 'im.join':
        this.members.join(frame);
        break;
      case 'im.new':
        this.members.enter(frame.uid);
        break;
      case 'im.leave':
        this.members.leave(frame.uid);
        break;
      case 'im.ban':
      case 'im.unban':
        if (frame.userid && frame.userid === signedIn.id) this.setBan(frame.id === 'im.ban');
        break;
      case 'im.receive':
        this.takeEvent(frame);
        break;
      default: {
        const news = readPrediction(frame);
        if (news) this.options.tell(news);
      }
    }
  }

  private greet(): void {
    // The first one that stands may have come late, too.
    if (this.hasGreeted || this.firstAddress !== Constant.imUrl) this.options.onReconnected?.();
    if (this.hasGreeted) return;
    this.hasGreeted = true;
    const welcome = { type: LineKind.WELCOME, content: '欢迎来到直播间' };
    const notice = { type: LineKind.NOTICE };
    const begun = { type: LineKind.WELCOME, content: '直播已开始' };
    const muted = this.room.chatState ? [] : [{ type: LineKind.ROOM_MUTE, content: ROOM_MUTED }];
    const forAnchor = [...(this.room.notice ? [begun] : []), ...muted];
    const forViewer = [...muted, ...(this.options.hasNoticeFirst ? [notice, welcome] : [welcome, notice])];
    const first = this.options.isAnchor ? forAnchor : forViewer;
    // The viewer may have written before the connection stood.
    this.lines.unshift(...first.map((line) => new ChatLine(RoomMessage.create(line))));
    this.linesChange.now();
  }

  private takeEvent(frame: ReceivedLine): void {
    switch (frame.type) {
      case RoomCode.LIVE:
      case RoomCode.ENDED:
      case RoomCode.PAUSED:
        this.options.tell({ kind: 'stream', code: frame.type });
        break;
      case RoomCode.ANCHOR_BANNED:
      case RoomCode.ANCHOR_UNBANNED: {
        const isBanned = frame.type === RoomCode.ANCHOR_BANNED;
        this.add({ type: LineKind.ANCHOR_BAN, content: isBanned ? '该主播已被禁播' : '该主播已解禁' });
        this.options.tell({ kind: 'stream', code: frame.type });
        break;
      }
      case RoomCode.ROOM_MUTED:
      case RoomCode.ROOM_UNMUTED: {
        this.room.chatState = frame.type === RoomCode.ROOM_UNMUTED;
        const content = this.room.chatState ? ROOM_UNMUTED : ROOM_MUTED;
        this.add({ type: LineKind.ROOM_MUTE, content });
        ToastUtil.show(content);
        break;
      }
      case RoomCode.FOLLOW:
        this.addFollower(frame.body);
        break;
      default:
        this.addReceived(frame);
    }
  }

  private addFollower(body: string | null): void {
    const follower = this.members.ofUser(readFollower(body));
    if (!follower) return;
    const { userid, username } = follower;
    this.add({ type: LineKind.FOLLOW, content: `${isolated(username)} 关注了主播`, userid });
  }

  private addReceived(frame: ReceivedLine): void {
    const line = this.add(this.withSender(frame));
    if (!this.hasMembers) this.strangers.push({ line, frame });
    const { isAnchor } = this.options;
    if (line.gift) {
      this.gifts = [...this.gifts, line].slice(-GIFTS_KEPT);
      this.latestGift = line.id;
    }
    if (line.gift && isAnchor) this.allGifts.push(line);
    // An anchor's stay for as long as people go on talking.
    if (line.gift || (isAnchor && this.gifts.length > 0)) this.showGifts();
  }

  private showGifts(): void {
    this.endGifts();
    this.endGifts = this.life.after(GIFTS_SHOWN_FOR, () => {
      this.gifts = [];
      this.linesChange.now();
    });
  }

  private withSender({ type, content, anchor, uid }: ReceivedLine): Partial<RoomMessage> {
    const sender = this.members.get(uid);
    if (!sender) return { type, content, anchor };
    const { userid, username, face, userGrade, anchorGrade } = sender;
    return { type, content, anchor, userid, username, face, userGrade, anchorGrade };
  }

  /** Lines may come before the members do. */
  private nameStrangers(): void {
    for (const { line, frame } of this.strangers.splice(0)) {
      if (!this.members.get(frame.uid)) continue;
      const named = new ChatLine(RoomMessage.create(this.withSender(frame)), line.id);
      for (const list of [this.lines, this.allGifts]) {
        const place = list.indexOf(line);
        if (place >= 0) list[place] = named;
      }
      this.gifts = this.gifts.map((gift) => (gift === line ? named : gift));
    }
    this.linesChange.soon();
  }

  private setBan(isBan: boolean): void {
    this.isBan = isBan;
    const own = this.members.ofUser(signedIn.id);
    if (!isBan || !own) return;
    this.add({ type: LineKind.OWN_MUTE, content: `${isolated(own.username)} 已被主播禁言`, isBan: true });
  }

  private add(message: Partial<RoomMessage>): ChatLine {
    const line = new ChatLine(RoomMessage.create(message));
    this.lines.push(line);
    if (this.lines.length >= LINES_KEPT + LINES_OVER) this.lines.splice(0, LINES_OVER);
    this.linesChange.soon();
    return line;
  }
}
