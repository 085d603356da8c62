// The tabbed room: the stream on top, and under it the tabs and the data of the room's match.
import { clsx } from 'clsx';
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { OnCompetitionToLiveEvent } from '../../eventbus/events';
import type { AnchorEntity } from '../../model/anchor_entity';
import { useBack, usePageState } from '../../routers/page_context';
import { PageLoader } from '../../routers/page_loader';
import type { PageEntry } from '../../routers/page_stack';
import {
  CompetitionPage,
  LivingroomAnchorIntro,
  LivingroomProgramme,
  LivingroomProphesy,
  LivingroomRewardRank,
} from './pages';
import { ownPicture } from '../../utils/pictures';
import { Lifetime } from '../../eventbus/lifetime';
import { TabPager } from '../../widget/bars/tabs';
import { Cover } from '../../widget/video_controls/cover';
import { IconButton } from '../../widget/buttons/icon_button';
import { LivingroomChatroom } from './chat/livingroom_chatroom';
import { RoomSession } from './room_session';
import { RoomTabBar } from './tabs/room_tab_bar';
import { TabbedRoomVideo } from './tabbed_room_video';

const TITLES = ['聊天', '主播', '排行', '预言', '节目单'];
/** Beside the chat. */
const OTHER_TABS = [LivingroomAnchorIntro, LivingroomRewardRank, LivingroomProphesy, LivingroomProgramme];
const PROPHESY = 3;
const ROOM = 0;
const MATCH = 1;

const NO_SPACE = { '--list-end': 'var(--safe-bottom)', '--chat-side': '12px' } as CSSProperties;
const MATCH_SPACE = { '--list-end': 'calc(2.19rem + 70px)', '--chat-side': '78px' } as CSSProperties;

class TabbedRoomState {
  tab = 0;
  /** The tabs, or the match beside them. */
  page = ROOM;
  isScrolling = false;
  readonly session: RoomSession;
  readonly cover = new Cover(6000);
  readonly #life = new Lifetime();
  #endScrolling = () => {};

  constructor(page: PageEntry, anchor: AnchorEntity) {
    this.session = new RoomSession(page, anchor, 'tabbed');
    makeAutoObservable(this, { session: false, cover: false }, { autoBind: true });
  }

  initState(): void {
    this.session.initState();
    this.cover.hideCover();
    this.#life.on(OnCompetitionToLiveEvent, () => {
      if (this.session.isMeant()) this.showPage(ROOM);
    });
  }

  dispose(): void {
    this.#life.end();
    this.cover.dispose();
    this.session.dispose();
  }

  /** Long enough without a movement, the reader has found the place. */
  takeScroll(): void {
    this.isScrolling = true;
    this.#endScrolling();
    this.#endScrolling = this.#life.after(600, this.stopScrolling);
  }

  private stopScrolling(): void {
    this.isScrolling = false;
  }

  showTab(tab: number): void {
    this.tab = tab;
  }

  showProphesy(): void {
    this.tab = PROPHESY;
  }

  showPage(page: number): void {
    this.page = page;
  }

  /** A press of Back leaves the match before it leaves the room. */
  leaveMatch(): boolean {
    const isAtMatch = this.page === MATCH;
    if (isAtMatch) this.showPage(ROOM);
    return isAtMatch;
  }
}

export const LivingRoomWithProphesyPage = observer(function LivingRoomWithProphesyPage(props: {
  anchor: AnchorEntity;
}) {
  const state = usePageState((page) => new TabbedRoomState(page, props.anchor));
  useBack(state.leaveMatch);
  const { session } = state;
  const { matchId, ballType } = session.anchorEntity;
  return (
    <div
      className="flex h-full flex-col bg-paper night:bg-midnight"
      data-look={session.isBlack ? 'night' : 'day'}
    >
      <div className="shrink-0 bg-night pt-safe" />
      <TabbedRoomVideo session={session} cover={state.cover} />
      <div className="h-[0.5px] shrink-0 bg-paper night:bg-night" />
      <TabPager index={state.page} onSettle={state.showPage}>
        <RoomTabs state={state} />
        <PageLoader>
          <CompetitionPage matchId={matchId} ballType={ballType} />
        </PageLoader>
      </TabPager>
    </div>
  );
});

const RoomTabs = observer(function RoomTabs({ state }: { state: TabbedRoomState }) {
  const { session, tab } = state;
  const { anchorEntity } = session;
  const hasMatch = anchorEntity.playState && Boolean(anchorEntity.ballType);
  return (
    <div
      className="relative flex h-full flex-col"
      // Lists end above the button, and chat lines beside it.
      style={hasMatch ? MATCH_SPACE : NO_SPACE}
    >
      <RoomTabBar titles={TITLES} index={tab} onSelect={state.showTab}>
        <IconButton
          icon={anchorEntity.isFollow ? 'live_Horizontal/icon_focused' : 'live_Horizontal/button_focus'}
          label={anchorEntity.isFollow ? '已关注' : '关注'}
          isPressed={anchorEntity.isFollow}
          size="h-40 w-70"
          onClick={session.doFollowOrDelete}
        />
      </RoomTabBar>
      <TabPager index={tab} onSettle={state.showTab} onPastEnd={() => state.showPage(MATCH)}>
        <LivingroomChatroom session={session} showProphesy={state.showProphesy} />
        {OTHER_TABS.map((Tab, index) => (
          <PageLoader key={index}>
            {/* The chat's own following of its newest line isn't the reader's. */}
            <div className="h-full" onScrollCapture={state.takeScroll}>
              <Tab session={session} />
            </div>
          </PageLoader>
        ))}
      </TabPager>
      {hasMatch && (
        <button
          className={clsx(
            'absolute right-0 bottom-[2.19rem] transition-transform duration-300 active:opacity-60',
            state.isScrolling && 'translate-x-full',
          )}
          aria-label="比赛数据"
          onClick={() => state.showPage(MATCH)}
        >
          <img src={ownPicture('competition/button_data')} alt="" className="h-80 w-85" />
        </button>
      )}
    </div>
  );
});
