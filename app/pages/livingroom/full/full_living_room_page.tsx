// The room in full screen, on its side. Picture, chat and record are those of the room below; this page is
// transparent and adds the flying lines and the controls.
import { makeAutoObservable, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { usePage, usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { fillScreen } from '../../../utils/full_screen';
import { Lifetime } from '../../../eventbus/lifetime';
import { signedIn } from '../../../http/signed_in';
import { Cover } from '../../../widget/video_controls/cover';
import { CoverButton } from '../../../widget/video_controls/cover_button';
import { IconButton } from '../../../widget/buttons/icon_button';
import { LockButton } from '../../../widget/buttons/lock_button';
import { Taps, isBesideControls } from '../../../widget/buttons/taps';
import { GiftDrawerState } from '../gifts/gift_drawer';
import type { RoomSession } from '../room_session';
import { AnchorPill } from '../room_title';
import { PlayButton, SoundButton } from '../room_video';
import { Barrage } from './barrage';
import { BarrageBand } from './barrage_band';
import { FullRoomBottom } from './full_room_bottom';

export class FullRoomState {
  readonly cover = new Cover(6000);
  readonly barrage = new Barrage();
  readonly gifts: GiftDrawerState;
  showBarrage = true;
  isLocked = false;
  readonly #life = new Lifetime();
  /** In the portrait room two taps pause the stream, or let it go on. */
  readonly #taps = new Taps(this.cover.hideCover, () => {
    if (!this.isLocked) this.session.player.togglePause();
  });
  readonly #page: PageEntry;

  constructor(
    page: PageEntry,
    readonly session: RoomSession,
  ) {
    this.#page = page;
    this.gifts = new GiftDrawerState(session);
    makeAutoObservable(
      this,
      { cover: false, barrage: false, gifts: false, session: false },
      { autoBind: true },
    );
  }

  initState(): void {
    const { session, barrage } = this;
    const page = this.#page;
    const life = this.#life;
    session.setFullScreen(page);
    life.add(() => session.setFullScreen(null));
    life.add(fillScreen(page));
    barrage.start(session.chat.mListMessages);
    life.add(
      reaction(
        () => session.chat.mListMessages,
        (lines) => barrage.follow(lines, signedIn.id),
      ),
    );
    // The room itself tells what comes after the end.
    life.add(
      reaction(
        () => session.live.isOff,
        (isOver) => isOver && page.close(),
        { fireImmediately: true },
      ),
    );
    this.cover.hideCover();
  }

  dispose(): void {
    this.#life.end();
    this.#taps.dispose();
    this.cover.dispose();
    this.barrage.dispose();
    this.gifts.dispose();
  }

  /** Beside the controls. */
  tap(): void {
    if (this.session.kind === 'tabbed') this.cover.hideCover();
    else this.#taps.tap();
  }

  toggleLock(): void {
    this.isLocked = !this.isLocked;
    this.cover.delayHideCover();
  }

  toggleBarrage(): void {
    this.showBarrage = !this.showBarrage;
  }
}

export const FullLivingRoomPage = observer(function FullLivingRoomPage(props: { session: RoomSession }) {
  const state = usePageState((page) => new FullRoomState(page, props.session));
  const { session, cover, isLocked } = state;
  return (
    <div
      className="h-full overflow-hidden px-safe text-white"
      data-look="night"
      {...cover.touch}
      onClick={(event) => isBesideControls(event) && state.tap()}
    >
      <div className="relative h-full">
        <CoverButton cover={cover} />
        {session.live.isPause && (
          <p className="absolute inset-x-0 top-100 text-center text-14 font-semibold">
            直播暂停中~主播正在赶来的路上
          </p>
        )}
        <PlayButton player={session.player} />
        <BarrageBand barrage={state.barrage} isShown={state.showBarrage} />
        <div className="absolute bottom-20 left-15">
          <SoundButton player={session.player} />
        </div>
        {cover.showCover && !isLocked && <Controls state={state} />}
        {cover.showCover && (
          <div className="absolute top-1/2 left-3 -translate-y-1/2 animate-[fade-in_.2s]">
            <LockButton isLocked={isLocked} onClick={state.toggleLock} />
          </div>
        )}
      </div>
    </div>
  );
});

const Controls = observer(function Controls({ state }: { state: FullRoomState }) {
  const page = usePage();
  return (
    <div className="pointer-events-none absolute inset-0 animate-[fade-in_.2s] bg-linear-to-b from-black/50 via-transparent via-30% to-black/40 *:pointer-events-auto *:absolute">
      <div className="top-0 left-3 flex h-68 items-center *:bg-black/50">
        <AnchorPill session={state.session} />
      </div>
      <div className="top-15 right-15">
        <IconButton icon="live/icon_return_to_screen" label="退出全屏" size="size-32" onClick={page.close} />
      </div>
      <div className="right-15 bottom-[max(15px,var(--safe-bottom))]">
        <FullRoomBottom state={state} />
      </div>
    </div>
  );
});
