// One list of matches. It loads when it is first shown, every ten seconds while it is seen and its day isn't past, and
// at once when it comes into sight and would now ask for something else: another choice of competitions, another day,
// another user.
import { makeAutoObservable, reaction } from 'mobx';
import { Lifetime } from '../../eventbus/lifetime';
import type { Answer } from '../../http/ask';
import type { BallType, GameModel } from '../../model/game_model';
import type { GameScoreList } from '../../model/game_score';
import { network } from '../../platform/network';
import { serviceTime } from '../../platform/service_time';
import { keepFresh } from '../../utils/keep_fresh';
import { Loaded } from '../../utils/loaded';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { getCompetitionIds } from './competition_choice';
import { askForMatches } from './matches';
import { keepUnchanged } from './score_rows';

/** In seconds. What begins before midnight ends on the next day. */
const LONGEST_MATCH = 4 * 3600;

export interface ScoreListOptions {
  ballType: BallType;
  url: string;
  /** The stretch of time that the list covers, in unix seconds. */
  stretch?: () => { startTime: number; endTime: number };
  arrange: (games: GameModel[]) => GameScoreList[];
  /** The tab of the list is the one that the user sees. */
  isSeen: () => boolean;
  /** Loads at once whenever its tab is opened. */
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
  #rows: GameScoreList[] = [];
  readonly #life = new Lifetime();

  constructor(options: ScoreListOptions) {
    this.#options = options;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Follow the matches, whoever has brought the news of them. */
  get rows(): GameScoreList[] {
    return (this.#rows = keepUnchanged(this.#rows, this.#options.arrange(this.list.value ?? [])));
  }

  initState(): void {
    void this.list.load();
    const { isSeen, isAlwaysFresh } = this.#options;
    this.#life.add(keepFresh(() => isSeen() && !this.#isPast(), this.list.update));
    this.#life.add(
      reaction(
        () => isSeen() && JSON.stringify([signedIn.id, this.#question()]),
        (question) => {
          if (question === false) return;
          if (question !== this.#asked) void this.list.loadAnother();
          else if (isAlwaysFresh) void this.list.load();
        },
      ),
    );
    this.#life.add(network.onReturn(() => void (this.#trouble && this.list.load())));
  }

  dispose(): void {
    this.#life.end();
  }

  /** The user pulls: only then is a failure worth a word while there are matches to see. */
  async refresh(): Promise<void> {
    await this.list.load();
    if (this.#trouble && this.list.value && this.#options.isSeen()) ToastUtil.show(this.#trouble);
  }

  #isPast(): boolean {
    const { endTime = Infinity } = this.#options.stretch?.() ?? {};
    return endTime + LONGEST_MATCH < serviceTime.present() / 1000;
  }

  #question() {
    const { ballType, stretch } = this.#options;
    return { ...getCompetitionIds(ballType), ballType, ...stretch?.() };
  }

  private async ask(): Promise<Answer<GameModel[]>> {
    const { url, ready } = this.#options;
    const question = this.#question();
    this.#asked = JSON.stringify([signedIn.id, question]);
    if (ready) await ready();
    const games = await askForMatches(url, question);
    this.#trouble = games.ok ? '' : games.message || '加载失败';
    return games;
  }
}
