// The data of one match: what its five tabs show, each loaded when it is first looked at. While the match
// runs, the tab in sight loads itself again. Every page that shows a match has a MatchData of its own.
import { makeAutoObservable, reaction } from 'mobx';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { BASKETBALL, FOOTBALL, type BallType, matchPhase } from '../../../model/game_model';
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
import { Loaded } from '../../../utils/loaded';
import { ASIA, EUROPE, GOALS, type OddsTable } from './odds_tables';

export const tabLabels = ['赛况', '阵容', '分析', '情报', '指数'] as const;
const SITUATION = 0;
const ODDS = 4;
/** Line-ups, earlier matches and news don't change by the minute. */
const LIVE_TABS = [SITUATION, ODDS];

const RELOAD_INTERVAL = 10_000;

/** What the tabs have to know of the match before they load anything. */
export interface MatchHeader {
  homeName: string | null;
  awayName: string | null;
  homeLogo: string | null;
  awayLogo: string | null;
}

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

export class MatchData {
  tab = SITUATION;
  /** Whose news are shown: 0 home, 1 away. */
  informationSide = 0;
  oddsTable: OddsTable = ASIA;
  readonly basketballSituation = this.#part('situation', BasketballSituationModel);
  readonly footballSituation = this.#part('situation', FootballSituationModel);
  readonly basketballCast = this.#part('cast', BasketballCastModel);
  readonly footballCast = this.#part('cast', FootballCastModel);
  readonly analysis = this.#part('analysis', BasketballAnalysisModel);
  readonly information = this.#part('information', BasketballInformationModel);
  readonly odds = this.#part('odds', BasketballDataModel);
  readonly #page: Pick<PageEntry, 'isCovered'>;
  readonly #life = new Lifetime();

  constructor(
    readonly ballType: BallType,
    readonly matchId: number,
    page: Pick<PageEntry, 'isCovered'>,
    /** Rooms learn it later. */
    public header: MatchHeader = { homeName: null, awayName: null, homeLogo: null, awayLogo: null },
  ) {
    this.#page = page;
    makeAutoObservable(this, { ballType: false, matchId: false }, { autoBind: true });
  }

  #part<T>(name: keyof (typeof addresses)[BallType], record: { fromJson(json: unknown): T }) {
    return new Loaded(() => ask.get(addresses[this.ballType][name], { id: this.matchId }, record.fromJson));
  }

  get isBasketball(): boolean {
    return this.ballType === BASKETBALL;
  }

  private get parts(): Loaded<unknown>[] {
    const [situation, cast] = this.isBasketball
      ? [this.basketballSituation, this.basketballCast]
      : [this.footballSituation, this.footballCast];
    return [situation, cast, this.analysis, this.information, this.odds];
  }

  private get partInSight(): Loaded<unknown> {
    return this.parts[this.tab]!;
  }

  /** The match as the situation last told it: its score and its clock. */
  get latest() {
    return (this.basketballSituation.value ?? this.footballSituation.value)?.detail ?? null;
  }

  private get statusId(): number | null {
    return this.latest?.statusId ?? null;
  }

  private get isRunning(): boolean {
    return matchPhase(this.ballType, this.statusId) === 'running';
  }

  initState(): void {
    this.showTab(this.tab);
    this.reloadWhileRunning(this.#life, () =>
      !this.#page.isCovered && LIVE_TABS.includes(this.tab) ? this.partInSight : null,
    );
    this.#life.add(network.onReturn(() => void this.partInSight.retry()));
  }

  dispose(): void {
    this.#life.end();
  }

  setHeader({ homeName, awayName, homeLogo, awayLogo }: MatchHeader): void {
    this.header = { homeName, awayName, homeLogo, awayLogo };
  }

  showTab(tab: number): void {
    this.tab = tab;
    const { value, isLoading, load } = this.partInSight;
    const isOld = LIVE_TABS.includes(tab) && this.isRunning;
    if ((value === null || isOld) && !isLoading) void load();
  }

  showInformationOf(side: number): void {
    this.informationSide = side;
  }

  showOddsTable(table: number): void {
    this.oddsTable = table === EUROPE || table === GOALS ? table : ASIA;
  }

  /**
   * Loads again, every ten seconds and when the user comes back to the app, what is in sight then. It ends for
   * good when the match doesn't run: one that hasn't begun is followed by the lists.
   */
  reloadWhileRunning(life: Lifetime, inSight: () => Loaded<unknown> | null): void {
    const reload = () => {
      if (this.statusId === null) return;
      if (!this.isRunning) return end();
      const part = inSight();
      if (part && !part.isLoading && !isAppHidden()) void part.load();
    };
    const ends = [life.every(RELOAD_INTERVAL, reload), life.add(reaction(isAppHidden, reload))];
    const end = () => ends.forEach((each) => each());
  }
}
