// An open live room: one record, one chat, one player. The portrait page, the tabbed page with its tabs, and
// full screen are views of it: they read its fields and call its methods.
import { makeAutoObservable, observable, reaction, runInAction, when } from 'mobx';
import { OnChooseLineEvent, OnRefreshProphesyEvent } from '../../eventbus/events';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import { device } from '../../platform/device';
import { growingPause } from '../../platform/growing_pause';
import { LivePlayer, playableKind } from '../../platform/live_player';
import { network } from '../../platform/network';
import { keepAwakeWhile } from '../../platform/wake_lock';
import { PopRoute, type PageEntry, TRANSITION, pageStack } from '../../routers/page_stack';
import { FullLivingRoomPage } from './pages';
import { FollowUtil } from '../../utils/follow_util';
import { Lifetime } from '../../eventbus/lifetime';
import { roomLook } from '../../utils/room_look';
import { StartPage, isTabbedRoom } from '../../utils/start_live_room';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';
import { LiveState, type RoomKind } from './live_state';
import { openPersonCard } from '../people/open_person_card';
import { ROOM_MUTED, RoomChat, type RoomNews } from './chat/room_chat';
import type { TalkingRoom } from './chat/talking_room';
import { RoomPredictions } from './predictions/room_predictions';
import { RoomGifts } from './gifts/room_gifts';
import { reminders } from './reminders';
import { RoomSheets } from './sheets/room_sheets';
import { RoomCast } from './room_cast';
import { HIGH_DEFINITION, STANDARD_DEFINITION, streamAddress } from './stream_address';

/** Some records know a new stream's address later than the chat tells of it. */
const ADDRESS_MAY_COME = 4000;
/** Others never get one that browsers can play. */
const ADDRESS_MAY_LACK = 60_000;

/** Lowest first, as they lie on the page stack. */
const openRooms: RoomSession[] = [];

export class RoomSession implements TalkingRoom {
  /** The room with its anchor. The object stays the same; newer answers are merged into it. */
  readonly anchorEntity: AnchorEntity;
  readonly chat: RoomChat;
  readonly live: LiveState;
  readonly prophesies: RoomPredictions;
  readonly cast: RoomCast;

  readonly gifts = new RoomGifts(() => this.isOpen());
  /** Offered while the room is off the air. */
  recommendRooms: AnchorEntity[] = [];
  /** By the viewer; until then the player goes to the lower one when the phone's line is too slow. */
  private chosenLine: number | null = null;
  /** The full-screen view of this room, while it is open. */
  private fullScreen: PageEntry | null = null;
  /** Chat lines that were begun and not sent, by user: who only signs in again goes on with theirs. */
  private readonly drafts = observable.map<string, string>();
  /** On a laptop one writes right in the room. */
  private hasCursor = false;
  /** How the room stands couldn't be had. */
  #isBehind = false;

  readonly #life = new Lifetime();
  readonly #page: PageEntry;

  constructor(
    page: PageEntry,
    anchor: AnchorEntity,
    readonly kind: RoomKind,
    readonly player = new LivePlayer(),
  ) {
    this.#page = page;
    this.anchorEntity = observable({ ...anchor });
    this.chat = new RoomChat(this.anchorEntity, {
      tell: (news) => this.take(news),
      onReconnected: () => this.catchUp(),
      onLost: (text) => this.giveBack(text),
      hasNoticeFirst: kind === 'tabbed',
    });
    this.cast = new RoomCast(this.id);
    this.prophesies = new RoomPredictions(this.id, () => this.isFree);
    this.live = new LiveState(this.anchorEntity, kind, {
      onEnd: () => void this.getRecommendLiveroom(),
      onCountedDown: () => this.lookAround(),
      // Nobody is moved on from a half-written report or a payment, nor from a silent room to a loud one.
      isHeld: () => page.isBehindPopup || player.isPaused,
    });
    makeAutoObservable(
      this,
      {
        anchorEntity: false,
        chat: false,
        live: false,
        prophesies: false,
        gifts: false,
        cast: false,
        player: false,
        kind: false,
      },
      { autoBind: true },
    );
  }

  get id(): string {
    return this.anchorEntity.id;
  }

  get draft(): string {
    return this.drafts.get(signedIn.id) ?? '';
  }

  get isBlack(): boolean {
    return this.kind === 'portrait' || roomLook.isBlack;
  }

  /** Of the picture that is seen. */
  get definition(): number {
    return this.chosenLine ?? (this.player.isLowered ? STANDARD_DEFINITION : HIGH_DEFINITION);
  }

  get isFullScreen(): boolean {
    return this.fullScreen !== null;
  }

  /** The viewer does nothing but watch, and isn't on the way from one sheet to the next either. */
  private get isFree(): boolean {
    return (this.fullScreen ?? this.#page).isTop && !pageStack.isLeaving && !this.isWriting;
  }

  private get isWriting(): boolean {
    return this.hasCursor && this.draft !== '';
  }

  private isOpen(): boolean {
    return openRooms.includes(this);
  }

  /** Names what is to be seen now: another name asks for a new start, none for an end. */
  private get stream(): string {
    const canPlay = (this.live.isOn || this.live.mayBeBack) && Boolean(this.anchorEntity[playableKind]);
    return canPlay ? `${this.live.starts}` : '';
  }

  private get lacksAddress(): boolean {
    return this.live.isOn && !this.anchorEntity[playableKind];
  }

  initState(): void {
    openRooms.push(this);
    this.#life.add(keepAwakeWhile(() => !this.live.isOff && !this.player.isPaused));
    FollowUtil.hear(this.#life, (id) => (id === this.id ? this.anchorEntity : undefined));
    this.#life.on(OnChooseLineEvent, ({ line, roomId }) => {
      if (this.isMeant(roomId)) this.chooseLine(line);
    });
    this.#life.on(OnRefreshProphesyEvent, ({ data, roomId }) => {
      const [stake] = data.wager;
      if (stake && this.isMeant(roomId)) this.prophesies.addStake(data.id, stake);
    });
    this.#life.add(reaction(() => signedIn.id, this.changeUser));
    this.#life.add(
      reaction(
        () => this.stream,
        (stream) => (stream ? this.initPlatformState() : this.player.stop()),
        { fireImmediately: true },
      ),
    );
    // Nobody watches a covered room, and a stream on the TV needn't sound here too.
    this.#life.add(
      reaction(() => this.#page.isCovered || this.cast.running !== null, this.player.rest, {
        fireImmediately: true,
      }),
    );
    this.#life.add(
      reaction(
        () => this.player.isStarting,
        (isStarting) => !isStarting && this.live.leavePause(),
      ),
    );
    this.#life.add(reaction(() => this.player.isLowered, this.followPlayer));
    this.#life.add(
      reaction(
        () => this.lacksAddress || this.player.tries % 4 === 3,
        (isInVain) => isInVain && void this.renewAddress(),
        { fireImmediately: true },
      ),
    );
    this.#life.add(network.onReturn(() => this.#isBehind && void this.getRoom()));
    this.cast.watch(this.#life);
    this.chat.open();
    if (this.kind === 'tabbed') {
      this.prophesies.open();
      if (this.live.isOff) void this.getRecommendLiveroom();
    }
    void this.gifts.load();
    this.catchUp();
  }

  dispose(): void {
    openRooms.splice(openRooms.indexOf(this), 1);
    this.#life.end();
    this.live.close();
    this.chat.close();
    this.prophesies.close();
    this.player.dispose();
  }

  /** Closes the room and the sheets that lie on it, wherever it lies; another room may take its place. */
  leave(next?: AnchorEntity): void {
    this.#page.closeSheets();
    if (next) {
      StartPage.startLiveRoom(next);
      // Stays in sight until the other has slid over it.
      setTimeout(this.#page.close, TRANSITION);
    } else {
      this.#page.close();
    }
  }

  /** On to the first recommended room; a page that the viewer has opened over this one stays on top. */
  lookAround(): void {
    if (this.#page.isClosing) return;
    this.leave(this.#page.isCovered ? undefined : this.recommendRooms[0]);
  }

  /** False when the viewer can't write here now; the screen then says why. */
  mayWrite(): boolean {
    const mute = this.chat.isBan ? '您已被禁言' : '';
    const obstacle = this.anchorEntity.chatState ? mute : ROOM_MUTED;
    // Nobody leaves full screen to sign in for nothing.
    const isInVain = this.isFullScreen && obstacle !== '';
    if (!isInVain && !UserInfoUtil.isLoginOrGotoLogin()) return false;
    ToastUtil.show(obstacle);
    return obstacle === '';
  }

  /** False when the viewer was muted while writing. */
  say(text: string): boolean {
    if (!this.mayWrite()) return false;
    this.chat.say(text);
    return true;
  }

  setCursor(hasCursor: boolean): void {
    this.hasCursor = hasCursor;
  }

  keepDraft(text: string): void {
    this.drafts.set(signedIn.id, text);
  }

  /** To be sent again, unless something else has been begun. */
  private giveBack(text: string): void {
    if (!this.draft) this.keepDraft(text);
  }

  chooseLine(definition: number): void {
    if (definition === this.definition) return;
    this.chosenLine = definition;
    if (this.stream) this.initPlatformState();
  }

  /** It changes the line by itself where the phone's network is slow, or the room has no smaller stream. */
  private followPlayer(isLowered: boolean): void {
    if (isLowered && this.chosenLine === null) ToastUtil.show('网络较慢，已切换到标清');
    if (!isLowered && this.chosenLine === STANDARD_DEFINITION) {
      this.chosenLine = null;
      ToastUtil.show('标清暂时无法播放，已切换到高清');
    }
  }

  /** Full screen is another view of this room, transparent over it: the picture stays where it is. */
  openFullScreen(): void {
    pageStack.push({ ...PopRoute(FullLivingRoomPage, { session: this }), barrier: '' });
  }

  setFullScreen(view: PageEntry | null): void {
    this.fullScreen = view;
  }

  openAnchor(): void {
    RoomSheets.anchor(this);
  }

  openPerson(userid: string | null): void {
    openPersonCard(userid);
  }

  doFollowOrDelete(): void {
    void FollowUtil.doFollowOrDelete(this.anchorEntity);
  }

  async doRemindOrDelete(): Promise<void> {
    await reminders.tap(this.anchorEntity);
  }

  /** Events that name no room are for the one on top. */
  isMeant(roomId?: string): boolean {
    return openRooms.findLast((room) => roomId === undefined || room.id === roomId) === this;
  }

  private take(news: RoomNews): void {
    if (news.kind === 'stream') this.live.take(news.code);
    else if (this.kind === 'tabbed') this.prophesies.take(news);
  }

  private changeUser(): void {
    this.prophesies.forgetStakes();
    this.chat.changeUser();
    this.catchUp();
  }

  /** Asks for what the chat tells no more: how things stand, and what happened while it was cut off. */
  private catchUp(): void {
    void this.getRoom();
    void this.getBan();
    if (this.kind === 'tabbed') void this.prophesies.getProphesy();
  }

  private initPlatformState(): void {
    const address = (definition: number) => () =>
      streamAddress(this.anchorEntity, playableKind, definition, {
        deviceId: device.id(),
        userId: signedIn.id,
      });
    const [full, smaller] = [address(HIGH_DEFINITION), address(STANDARD_DEFINITION)];
    if (this.chosenLine === HIGH_DEFINITION) this.player.play(full);
    else this.player.play(full, smaller, this.chosenLine === STANDARD_DEFINITION);
  }

  /** Some hold for a while only, or for one broadcast. */
  private async renewAddress(failures = 0): Promise<void> {
    const room = await ask.get(ServiceUrl.GET_LIVE, { roomId: this.id }, AnchorEntity.fromJson);
    if (!room.ok) this.#isBehind = true;
    const address = room.ok && room.value[playableKind];
    if (address) runInAction(() => (this.anchorEntity[playableKind] = address));
    else if (this.isOpen() && this.lacksAddress) {
      const pause = growingPause(failures, ADDRESS_MAY_COME, ADDRESS_MAY_LACK);
      this.#life.after(pause, () => void this.renewAddress(failures + 1));
    }
  }

  private async getRoom(): Promise<void> {
    const userId = signedIn.id;
    const before = new Map(Object.entries(this.anchorEntity));
    const wasPaused = this.live.isPause;
    const room = await ask.get(ServiceUrl.GET_LIVE, { roomId: this.id }, AnchorEntity.fromJson);
    // What somebody else follows is of no interest any more.
    if (!this.isOpen() || userId !== signedIn.id) return;
    const wasBehind = this.#isBehind;
    this.#isBehind = !room.ok;
    if (!room.ok) {
      if (!wasBehind) ToastUtil.show(room.message);
      return;
    }
    if (this.kind === 'portrait' && isTabbedRoom(room.value)) {
      // Not over a page that the viewer has opened meanwhile.
      this.#life.add(
        when(
          () => !this.#page.isCovered,
          () => this.leave(room.value),
        ),
      );
      return;
    }
    // What the chat has reported or the viewer has done since is newer than the answer.
    const changes = Object.entries(this.anchorEntity).filter(([key, value]) => value !== before.get(key));
    runInAction(() => Object.assign(this.anchorEntity, room.value, Object.fromEntries(changes)));
    if (wasPaused) this.live.doubtPause(room.value.playState);
    if (!this.anchorEntity.playState) void this.getRecommendLiveroom();
  }

  private async getBan(): Promise<void> {
    const userId = signedIn.id;
    if (!userId) return;
    const wasBan = this.chat.isBan;
    const ban = await ask.get(ServiceUrl.GET_BAN, { roomId: this.id }, (json) => json !== '0');
    if (!this.isOpen() || userId !== signedIn.id) return;
    if (!ban.ok) ToastUtil.show(ban.message);
    // What the chat has told since is newer.
    else if (this.chat.isBan === wasBan) this.chat.mute(ban.value);
  }

  private async getRecommendLiveroom(): Promise<void> {
    const rooms = await ask.get(ServiceUrl.GET_RECOMMEND_UNLIVE, { roomId: this.id }, rowsOf(AnchorEntity));
    if (rooms.ok) runInAction(() => (this.recommendRooms = rooms.value));
  }
}
