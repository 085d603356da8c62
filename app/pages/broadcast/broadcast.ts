// A broadcast from the phone, from the look into the camera to its end. What it promises the anchor: while it says
// that nobody can see, nothing leaves the phone, and after it is closed neither.
import { makeAutoObservable, runInAction, when } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import { OnChooseLineEvent } from '../../eventbus/events';
import type { Answer } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import type { AnchorEntity } from '../../model/anchor_entity';
import { cameraHelp } from '../../platform/camera';
import { network } from '../../platform/network';
import { type Source, pickPicture } from '../../platform/picture_picker';
import { HIDDEN_FOR } from '../../platform/publish_protocol';
import { HIGH_BITRATE, PhonePublisher, type Publisher } from '../../platform/publisher';
import { serviceTime } from '../../platform/service_time';
import { keepAwake } from '../../platform/wake_lock';
import { CustomRoute, type PageEntry, TRANSITION, pageStack, showLightSheet } from '../../routers/page_stack';
import { AnchorInfoEditPage, PersonPage2Widget } from '../../routers/pages';
import { DateUtil } from '../../utils/date_util';
import { ToastUtil } from '../../utils/toast_util';
import { RoomChat, type RoomNews } from '../livingroom/chat/room_chat';
import type { TalkingRoom } from '../livingroom/chat/talking_room';
import { RoomCode } from '../livingroom/chat/room_protocol';
import { RoomGifts } from '../livingroom/gifts/room_gifts';
import { HIGH_DEFINITION } from '../livingroom/stream_address';
import { openPersonCard } from '../people/open_person_card';
import { Announcements, isRefusal } from './announcements';
import { OwnRoom } from './own_room';
import { LiveFinishPage } from './pages';

const STANDARD_BITRATE = 3;
const ANNOUNCE_AGAIN_AFTER = 1000;

export class Broadcast implements TalkingRoom {
  readonly room = new OwnRoom();
  readonly chat: RoomChat;
  readonly gifts = new RoomGifts(() => !this.isClosed);

  phase: 'preparing' | 'counting' | 'live' = 'preparing';
  /** Seconds until it goes on the air. */
  count = 3;
  isPaused = false;
  hasSound = true;
  definition = HIGH_DEFINITION;
  /** Seconds since it went on the air. */
  seconds = 0;
  hasNetwork = true;
  /** A chat line that the anchor has begun and not sent. */
  draft = '';
  private isClosed = false;

  readonly #life = new Lifetime();
  /** How often it was to go on the air: answers from before the last time don't count. */
  #starts = 0;
  /** The backend couldn't take it in at first, and the anchor knows. */
  #isTroubled = false;
  /** Before it began or while it paused, the room went live all the same, and is so: perhaps with another phone. */
  #isElsewhere = false;
  #hiddenSince = Infinity;
  /** When it was to go on the air: unix seconds by the service's clock. */
  #startTime = 0;
  #endBackground = () => {};
  readonly #announcements: Announcements;
  readonly #page: PageEntry;

  constructor(
    page: PageEntry,
    readonly publisher: Publisher = new PhonePublisher(),
  ) {
    this.#page = page;
    this.#announcements = new Announcements(this.id, publisher);
    this.chat = new RoomChat(this.anchorEntity, {
      tell: (news) => this.hear(news),
      onLost: (text) => this.giveBack(text),
      isAnchor: true,
    });
    makeAutoObservable(
      this,
      { room: false, chat: false, gifts: false, publisher: false },
      { autoBind: true },
    );
  }

  get anchorEntity(): AnchorEntity {
    return this.room.anchorEntity;
  }

  get id(): string {
    return this.anchorEntity.id;
  }

  /** Viewers should see it now. */
  private get isWanted(): boolean {
    return this.phase === 'live' && !this.isPaused && !this.isClosed;
  }

  /** Another phone of the anchor may have taken over. */
  private get isReplaced(): boolean {
    return this.#isElsewhere && !this.publisher.isOnAir;
  }

  get timeText(): string {
    return DateUtil.durationTransform2(this.seconds);
  }

  get networkText(): string {
    if (!this.hasNetwork) return '无网络';
    if (this.isWanted && !this.publisher.isOnAir) return '连接中…';
    const { isLate, isLowered } = this.publisher;
    return this.isWanted && (isLate || isLowered) ? '网络较慢' : '网络良好';
  }

  initState(): void {
    this.#life.add(keepAwake());
    this.#life.add(signedIn.onChange(this.leave));
    this.#life.add(network.onChange((isOffline) => this.takeNetwork(!isOffline)));
    this.#life.listen(document, 'visibilitychange', this.takeVisibility);
    this.#life.on(OnChooseLineEvent, ({ line, roomId }) => {
      if (roomId === this.id) this.chooseLine(line);
    });
    this.#life.add(network.onReturn(() => void this.room.load(true)));
    void this.openCamera();
    void this.room.load();
    void this.gifts.load();
  }

  dispose(): void {
    this.isClosed = true;
    this.#life.end();
    this.publisher.dispose();
    this.chat.close();
  }

  /** False when there is no picture; the user is then told why. */
  async openCamera(): Promise<boolean> {
    // Sheets and a photographed cover may outlast the page.
    if (this.isClosed) return false;
    const isOpen = await this.publisher.openCamera();
    const { problem } = this.publisher.camera;
    if (!isOpen && problem && !this.isClosed) {
      ToastUtil.show(problem === 'missing' ? '您的设备不支持直播' : cameraHelp[problem]);
    }
    return isOpen;
  }

  async flip(): Promise<void> {
    const { camera } = this.publisher;
    if (!camera.stream) await this.findCamera();
    else if (camera.canFlip) await this.publisher.switchCameraFace();
  }

  /** Phones lend the camera to one at a time: this one rests while a photo is taken. */
  async pickPicture(source: Source): Promise<Blob | null> {
    if (source === 'camera') this.publisher.releaseCamera();
    const picked = await pickPicture(source);
    if (source === 'camera') void this.openCamera();
    return this.isClosed ? null : picked;
  }

  /** Without the room's record, a tag added there would take the place of those that are stored. */
  async openSettings(): Promise<void> {
    const { room, anchorEntity } = this;
    const isLoaded = room.isLoaded || (await room.load());
    if (isLoaded && this.#page.isTop) pageStack.push(CustomRoute(AnchorInfoEditPage, { anchorEntity }));
  }

  /** "立即开播" */
  async start(): Promise<void> {
    if (!(await this.room.prepare())) return;
    const { camera } = this.publisher;
    if (this.room.lacks('name')) ToastUtil.show('直播间标题不能为空');
    else if (this.room.lacks('cover')) ToastUtil.show('直播间封面不能为空');
    else if (camera.stream || (await this.openCamera())) this.countDown();
  }

  pause(): void {
    if (this.isPaused) return;
    this.isPaused = true;
    if (this.isReplaced) {
      this.publisher.stopPublish();
      return;
    }
    // The stream may end only when the backend knows why; otherwise viewers are told that the broadcast is over.
    const isTrue = () => this.isPaused && !this.isClosed;
    const told = this.#announcements.pause(isTrue);
    this.publisher.stopPublish(told.then((answer) => isTrue() && this.complain(answer)));
  }

  /** Goes on after a pause. */
  async resume(): Promise<void> {
    if (!(await this.findCamera())) return;
    runInAction(() => (this.isPaused = false));
    this.goOnAir();
  }

  setSound(isOn: boolean): void {
    this.hasSound = isOn;
    this.publisher.setSendVideoOnly(!isOn);
    void this.findCamera();
  }

  openAnchor(): void {
    const { typeIndex, typeNames } = this.room;
    const { anchorEntity } = this;
    showLightSheet(PersonPage2Widget, { anchorEntity, roomType: typeIndex, list_type: typeNames });
  }

  /** The anchor may mute whom it shows. */
  openPerson(userid: string | null): void {
    openPersonCard(userid, true);
  }

  keepDraft(text: string): void {
    this.draft = text;
  }

  /** To be sent again, unless something else has been begun. */
  private giveBack(text: string): void {
    this.draft ||= text;
  }

  /** Ends the broadcast for good, and shows what came of it. */
  finish(): void {
    if (this.#page.isClosing) return;
    const wasLive = this.phase === 'live';
    const { wasOnAir } = this.publisher;
    this.#announcements.end(this.isReplaced);
    this.publisher.stopPublish();
    this.isClosed = true;
    this.#page.closeSheets();
    this.#page.close();
    if (!wasLive) return;
    const summary = { anchorEntity: this.anchorEntity, wasOnAir, startTime: this.#startTime };
    setTimeout(() => pageStack.push(CustomRoute(LiveFinishPage, summary)), TRANSITION);
  }

  /** At once, also where its user is only asked to sign in again: nothing may leave the phone meanwhile. */
  private leave(): void {
    this.#page.closeSheets();
    this.#page.close();
  }

  /** Looks again where there was none. */
  private async findCamera(): Promise<boolean> {
    if (this.isClosed) return false;
    const isFound = this.publisher.camera.stream !== null || (await this.publisher.openCamera());
    if (!isFound && !this.isClosed) ToastUtil.show('未检测到摄像信息，请重试~');
    return isFound;
  }

  private countDown(): void {
    if (this.phase !== 'preparing' || this.isClosed) return;
    this.phase = 'counting';
    this.chat.open();
    this.#announcements.lookAhead();
    const end = this.#life.every(1000, () => {
      if (this.countOne()) end();
    });
  }

  /** True at the end. */
  private countOne(): boolean {
    if (this.count > 1) {
      this.count -= 1;
      return false;
    }
    this.phase = 'live';
    const startedAt = Date.now();
    this.#startTime = Math.floor(serviceTime.at(startedAt) / 1000);
    this.#life.every(1000, () => this.tick(startedAt));
    this.goOnAir();
    return true;
  }

  private tick(startedAt: number): void {
    this.seconds = Math.floor((Date.now() - startedAt) / 1000);
  }

  private goOnAir(): void {
    if (!this.isWanted) return;
    this.#starts += 1;
    this.#isTroubled = false;
    this.publisher.startPublish({
      token: signedIn.token,
      mayBegin: this.announce,
      onRefused: this.takeRefusal,
    });
  }

  /** Tells the backend that a stream comes. False when none can come now. */
  private async announce(): Promise<boolean> {
    const start = this.#starts;
    const isTrue = () => this.isWanted && start === this.#starts;
    // Some backends have it on the air from here on, whatever is recorded.
    await when(() => this.publisher.camera.stream !== null || !isTrue());
    const answer = await this.#announcements.begin(isTrue);
    if (!isTrue()) return false;
    if (answer.ok) return true;
    const isRefused = isRefusal(answer);
    if (isRefused || !this.#isTroubled) this.complain(answer);
    if (isRefused) this.stop();
    this.#isTroubled = true;
    return false;
  }

  /** The stream goes on where the backend took it for over: no other connection would tell. */
  private async announceAgain(): Promise<void> {
    if (this.isWanted && !(await this.announce())) this.#life.after(ANNOUNCE_AGAIN_AFTER, this.announceAgain);
  }

  /** Not to somebody who has left. */
  private complain(answer: Answer<unknown>): void {
    if (!answer.ok && !this.isClosed) ToastUtil.show(answer.message);
  }

  /** Nobody can see it any more, and the backend knows or can't be told. */
  private stop(): void {
    this.isPaused = true;
    this.publisher.stopPublish();
  }

  private takeRefusal(): void {
    this.stop();
    ToastUtil.show('直播连接失败');
  }

  private takeNetwork(hasNetwork: boolean): void {
    this.hasNetwork = hasNetwork;
    if (hasNetwork || this.phase === 'preparing' || this.isPaused) return;
    ToastUtil.show('当前无网络');
    this.pause();
  }

  /** Phones put hidden pages to sleep, with their timers: the host counts as well, and so does the return. */
  private takeVisibility(): void {
    this.#endBackground();
    if (document.hidden) {
      this.#hiddenSince = Date.now();
      this.#endBackground = this.#life.after(HIDDEN_FOR, this.pauseHidden);
    } else if (Date.now() - this.#hiddenSince >= HIDDEN_FOR) {
      this.pauseHidden();
      void this.openCamera();
    }
  }

  /** Nobody is watched or listened to either, by an app that was put away. */
  private pauseHidden(): void {
    if (this.phase !== 'preparing') this.pause();
    this.publisher.releaseCamera();
  }

  private chooseLine(definition: number): void {
    this.definition = definition;
    this.publisher.setBitrate(definition === HIGH_DEFINITION ? HIGH_BITRATE : STANDARD_BITRATE);
  }

  private hear(news: RoomNews): void {
    if (news.kind !== 'stream') return;
    if (news.code === RoomCode.ENDED) void this.announceAgain();
    this.#isElsewhere = news.code === RoomCode.LIVE && (!this.isWanted || this.#isElsewhere);
  }
}
