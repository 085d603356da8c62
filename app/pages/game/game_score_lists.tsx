// The score lists without days of their own: now, in play, followed.
import { observer } from 'mobx-react-lite';
import { OnGameScoreTabChangeEvent } from '../../eventbus/events';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { ServiceUrl } from '../../http/service_url';
import type { BallType } from '../../model/game_model';
import { usePageState } from '../../routers/page_context';
import { signedIn } from '../../http/signed_in';
import { today } from '../../utils/passing_time';
import { ButtonDefault } from '../../widget/buttons/button_default';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { followedMatches } from './followed_matches';
import { ScoreList } from './score_list';
import { ScoreListState } from './score_list_state';
import { matchRow, rowsOfFollowed, rowsOfNow } from './score_rows';

export interface ScorePageProps {
  ballType: BallType;
  /** The user looks at this tab. */
  isSeen: () => boolean;
  /** A swipe within the tab went past its end: -1 back, 1 on. */
  onPast: (step: -1 | 1) => void;
}

/** From midnight on, in unix seconds. */
function todayAndTomorrow() {
  return { startTime: today.start, endTime: today.start + 2 * 86_400 };
}

export function GameScoreNow(props: ScorePageProps) {
  const url = ServiceUrl.GET_GAME_CURRENT;
  const state = usePageState(
    () => new ScoreListState({ ...props, url, stretch: todayAndTomorrow, arrange: rowsOfNow }),
  );
  return <ScoreList state={state} />;
}

export function GameScoreRunning(props: ScorePageProps) {
  const url = ServiceUrl.GET_GAME_MATCHING;
  const state = usePageState(
    () => new ScoreListState({ ...props, url, isAlwaysFresh: true, arrange: (games) => games.map(matchRow) }),
  );
  return <ScoreList state={state} />;
}

export const GameScoreFollow = observer(function GameScoreFollow(props: ScorePageProps) {
  // Another user's matches have no business here, not even until the new ones come.
  const { id } = signedIn;
  // The list of one who has just signed out must not ask for more.
  const isSeen = () => signedIn.id === id && props.isSeen();
  return id ? <Followed key={id} {...props} isSeen={isSeen} /> : <NothingFollowed />;
});

function Followed(props: ScorePageProps) {
  const url = ServiceUrl.PUT_GAME_BOOK;
  const state = usePageState(
    () =>
      new ScoreListState({
        ...props,
        url,
        isAlwaysFresh: true,
        ready: () => followedMatches.settled(),
        arrange: rowsOfFollowed,
      }),
  );
  return <ScoreList state={state} empty={<NothingFollowed />} />;
}

function NothingFollowed() {
  return (
    <div className="flex h-full flex-col items-center justify-center gap-20">
      <div>
        <EmptyWidget />
      </div>
      <div>
        <ButtonDefault
          text="去关注"
          fontSize={13}
          height={30}
          minWidth={110}
          onTap={() => HotEventBusUtils.fire(new OnGameScoreTabChangeEvent())}
        />
      </div>
    </div>
  );
}
