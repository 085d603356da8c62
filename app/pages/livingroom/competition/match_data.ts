// The data of one match: what its five tabs show, each loaded when it is first looked at. Until the match is over,
// its score and the tab in sight load themselves again. Every page that shows a match has a MatchData of its own.
import { makeAutoObservable } from 'mobx';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { BASKETBALL, FOOTBALL, type BallType, type Match, isOver } from '../../../model/game_model';
import {
  BasketballAnalysisModel,
  BasketballCastModel,
  BasketballDataModel,
  BasketballInformationModel,
  BasketballSituationModel,
  FootballCastModel,
  FootballSituationModel,
} from '../../../model/match_data';
import { isAppHidden } from '../../../platform/app_visibility';
import { network } from '../../../platform/network';
import type { PageEntry } from '../../../routers/page_stack';
import { Lifetime } from '../../../eventbus/lifetime';
import { keepFresh } from '../../../utils/keep_fresh';
import { Loaded } from '../../../utils/loaded';
import { type MatchDetail, learnMatch, matchRecord } from '../../game/matches';
import { ASIA, EUROPE, GOALS, type OddsTable } from './odds_tables';

export const tabLabels = ['赛况', '阵容', '分析', '情报', '指数'] as const;
const SITUATION = 0;
/** Earlier matches and news don't change by the minute. */
const RESTING_TABS = [2, 3];

const addresses = {
  [BASKETBALL]: {
    situation: ServiceUrl.GET_SITUATION_BASKETBALL,
    cast: ServiceUrl.GET_CAST_BASKETBALL,
    analysis: ServiceUrl.GET_ANALYSIS_BASKETBALL,
    information: ServiceUrl.GET_INFORMATION_BASKETBALL,
    odds: ServiceUrl.GET_DATA_BASKETBALL,
  },
  [FOOTBALL]: {
    situation: ServiceUrl.GET_SITUATION_FOOTBALL,
    cast: ServiceUrl.GET_CAST_FOOTBALL,
    analysis: ServiceUrl.GET_ANALYSIS_FOOTBALL,
    information: ServiceUrl.GET_INFORMATION_FOOTBALL,
    odds: ServiceUrl.GET_DATA_FOOTBALL,
  },
};
type Part = keyof (typeof addresses)[BallType];

export class MatchData {
  tab = SITUATION;
  /** Whose news are shown: 0 home, 1 away. */
  informationSide = 0;
  oddsTable: OddsTable = ASIA;
  readonly basketballSituation = this.#situation(BasketballSituationModel);
  readonly footballSituation = this.#situation(FootballSituationModel);
  readonly basketballCast = this.#part('cast', BasketballCastModel);
  readonly footballCast = this.#part('cast', FootballCastModel);
  readonly analysis = this.#part('analysis', BasketballAnalysisModel);
  readonly information = this.#part('information', BasketballInformationModel);
  readonly odds = this.#part('odds', BasketballDataModel);
  /** The app's record of it: names, score, clock. */
  readonly game: Match;
  readonly #page: Pick<PageEntry, 'isCovered'>;
  readonly #life = new Lifetime();

  constructor(
    readonly ballType: BallType,
    readonly matchId: number,
    page: Pick<PageEntry, 'isCovered'>,
  ) {
    this.#page = page;
    this.game = matchRecord(ballType, matchId);
    makeAutoObservable(this, { ballType: false, matchId: false, game: false }, { autoBind: true });
  }

  #part<T>(name: Part, record: { fromJson(json: unknown): T }) {
    return new Loaded(() => this.#ask(name, record));
  }

  /** What it tells of the match itself belongs to the match's record. */
  #situation<T extends { detail: MatchDetail | null }>(record: { fromJson(json: unknown): T }) {
    return new Loaded(async () => {
      const request = this.#ask('situation', record);
      await learnMatch(request, ({ detail }) => detail && { ...detail, id: this.matchId });
      return request;
    });
  }

  #ask<T>(name: Part, record: { fromJson(json: unknown): T }) {
    return ask.get(addresses[this.ballType][name], { id: this.matchId }, record.fromJson);
  }

  get isBasketball(): boolean {
    return this.ballType === BASKETBALL;
  }

  /** It tells the score as well. */
  private get situation(): Loaded<unknown> {
    return this.isBasketball ? this.basketballSituation : this.footballSituation;
  }

  private get parts(): Loaded<unknown>[] {
    const cast = this.isBasketball ? this.basketballCast : this.footballCast;
    return [this.situation, cast, this.analysis, this.information, this.odds];
  }

  private get partInSight(): Loaded<unknown> {
    return this.parts[this.tab]!;
  }

  private get isOver(): boolean {
    return isOver(this.ballType, this.game.statusId);
  }

  initState(): void {
    void this.situation.load();
    this.followWhile(
      this.#life,
      () => !this.#page.isCovered,
      () => (RESTING_TABS.includes(this.tab) ? null : this.partInSight),
    );
    this.#life.add(network.onReturn(() => void this.partInSight.retry()));
  }

  dispose(): void {
    this.#life.end();
  }

  showTab(tab: number): void {
    this.tab = tab;
    const { value, isLoading, load } = this.partInSight;
    const isOld = !RESTING_TABS.includes(tab) && !this.isOver;
    if ((value === null || isOld) && !isLoading) void load();
  }

  showInformationOf(side: number): void {
    this.informationSide = side;
  }

  showOddsTable(table: number): void {
    this.oddsTable = table === EUROPE || table === GOALS ? table : ASIA;
  }

  /** Keeps the score fresh, whatever tab is shown, and what else is in sight then. All of it rests once the match is over. */
  followWhile(life: Lifetime, isSeen: () => boolean, inSight: () => Loaded<unknown> | null): void {
    const load = () => Promise.all([...new Set([this.situation, inSight()])].map((part) => part?.update()));
    life.add(keepFresh(() => isSeen() && !isAppHidden() && !this.isOver, load));
  }
}
