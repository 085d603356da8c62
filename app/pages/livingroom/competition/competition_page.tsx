// The match that a live room shows, beside the room's own tabs.
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnCompetitionToLiveEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { BASKETBALL, FOOTBALL } from '../../../model/game_model';
import { BasketballMatchModel, FootballMatchModel } from '../../../model/match_data';
import { network } from '../../../platform/network';
import { usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { ownPicture } from '../../../utils/pictures';
import { Loaded } from '../../../utils/loaded';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { LoadedScroll } from '../../../widget/lists/loaded_scroll';
import { useInView } from '../../../widget/lists/use_in_view';
import { learnMatch } from '../../game/matches';
import { RoomTabBar } from '../tabs/room_tab_bar';
import { MatchData, tabLabels } from './match_data';
import { MatchDataPages } from './match_data_pages';

interface Props {
  matchId: number;
  ballType: number;
}

class CompetitionPageState {
  readonly match: MatchData;
  readonly header = new Loaded(() =>
    this.match.isBasketball
      ? learnMatch(this.ask(ServiceUrl.GET_INFO_BASKETBALL, BasketballMatchModel.fromJson), (match) => match)
      : learnMatch(
          this.ask(ServiceUrl.GET_TEAMS_INFO_FOOTBALL, FootballMatchModel.fromJson),
          (match) => match,
        ),
  );
  private readonly life = new Lifetime();

  constructor(page: PageEntry, { matchId, ballType }: Props) {
    this.match = new MatchData(ballType === BASKETBALL ? BASKETBALL : FOOTBALL, matchId, page);
  }

  initState(): void {
    this.life.add(
      when(
        () => this.header.value !== null,
        () => this.match.initState(),
      ),
    );
    this.life.add(network.onReturn(() => void this.header.retry()));
    void this.header.load();
  }

  private ask<T>(url: string, read: (json: unknown) => T) {
    return ask.get(url, { id: this.match.matchId }, read);
  }

  dispose(): void {
    this.life.end();
    this.match.dispose();
  }
}

/** Begins anew each time it comes into sight: beside the room's own tabs nobody would miss it. */
export const CompetitionPage = observer(function CompetitionPage(props: Props) {
  const place = useRef<HTMLDivElement>(null);
  const isInView = useInView(place);
  return (
    <div ref={place} className="h-full">
      {props.matchId === 0 ? (
        <EmptyWidget image="home/img_blank" text="暂无数据~" />
      ) : (
        isInView() && <MatchOfRoom {...props} />
      )}
    </div>
  );
});

const backToLive = () => HotEventBusUtils.fire(new OnCompetitionToLiveEvent());

const MatchOfRoom = observer(function MatchOfRoom(props: Props) {
  const { match, header } = usePageState((page) => new CompetitionPageState(page, props));
  return (
    <div className="relative flex h-full flex-col bg-paper [--tab-bottom:2.9rem] night:bg-midnight">
      <RoomTabBar titles={tabLabels} index={match.tab} onSelect={match.showTab} />
      {header.value ? (
        <MatchDataPages match={match} onPastStart={backToLive} />
      ) : (
        <div className="min-h-0 grow">
          <LoadedScroll loaded={header}>{() => null}</LoadedScroll>
        </div>
      )}
      <button
        className="pressable absolute bottom-[0.5rem] left-0"
        aria-label="返回直播"
        onClick={backToLive}
      >
        <img src={ownPicture('competition/button_back')} alt="" className="h-[2.15rem] w-[0.56rem]" />
      </button>
    </div>
  );
});
