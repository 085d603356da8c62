// One list of matches. It loads when it is first shown, and again when it comes into sight and would now ask for
// something else: another choice of competitions, another day, another user.
import { makeAutoObservable, reaction } from 'mobx';
import { Constant } from '../../constant/constant';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { type BallType, GameModel } from '../../model/game_model';
import type { GameScoreList } from '../../model/game_score';
import { Loaded } from '../../utils/loaded';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { getCompetitionIds } from './competition_choice';
import { followedMatches } from './followed_matches';
import { keepUnchanged } from './score_rows';

const NO_NETWORK = 2;
/** Who comes back later than this wants to see how the matches stand now. */
const FRESH_FOR = 20_000;

export interface ScoreListOptions {
  ballType: BallType;
  url: string;
  /** The stretch of time that the list covers, in unix seconds. */
  stretch?: () => { startTime: number; endTime: number };
  arrange: (games: GameModel[]) => GameScoreList[];
  /** The tab of the list is the one that the user sees. */
  isSeen: () => boolean;
  /** Loads whenever its tab is opened. */
  isAlwaysFresh?: boolean;
  /** What the backend must know before it is asked. */
  ready?: () => Promise<void>;
}

export class ScoreListState {
  readonly list = new Loaded(() => this.ask());
  readonly #options: ScoreListOptions;
  /** Why the latest request brought nothing. */
  #trouble = '';
  #asked = '';
  #askedAt = 0;
  readonly #life = new Lifetime();

  constructor(options: ScoreListOptions) {
    this.#options = options;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    void this.list.load();
    const { isSeen, isAlwaysFresh } = this.#options;
    this.#life.add(
      reaction(
        () => isSeen() && JSON.stringify([signedIn.id, this.#question()]),
        (question) => {
          if (question === false) return;
          if (question !== this.#asked) void this.list.loadAnother();
          else if (isAlwaysFresh || Date.now() - this.#askedAt > FRESH_FOR) void this.list.load();
        },
      ),
    );
    this.#life.add(
      reaction(
        () => Constant.networkType !== NO_NETWORK,
        (isOnline) => {
          if (isOnline && this.#trouble) void this.list.load();
        },
      ),
    );
  }

  dispose(): void {
    this.#life.end();
  }

  /** The user pulls: only then is a failure worth a word while there are matches to see. */
  async refresh(): Promise<void> {
    await this.list.load();
    if (this.#trouble && this.list.value && this.#options.isSeen()) ToastUtil.show(this.#trouble);
  }

  #question() {
    const { ballType, stretch } = this.#options;
    return { ...getCompetitionIds(ballType), ballType, ...stretch?.() };
  }

  private async ask(): Promise<Answer<GameScoreList[]>> {
    const { url, ready } = this.#options;
    const question = this.#question();
    this.#asked = JSON.stringify([signedIn.id, question]);
    if (ready) await ready();
    const askedAt = (this.#askedAt = Date.now());
    const games = await ask.get(url, question, rowsOf(GameModel));
    this.#trouble = games.ok ? '' : games.message || '加载失败';
    if (!games.ok) return games;
    const rows = this.#options.arrange(games.value);
    followedMatches.learn(rows, askedAt);
    return { ok: true, value: keepUnchanged(this.list.value ?? [], rows) };
  }
}
