// Which competitions of a sport the viewer wants to see: all at first, by letter, saved when confirmed.
import { makeAutoObservable, observable } from 'mobx';
import { Constant } from '../../constant/constant';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { BASKETBALL, FOOTBALL, type BallType } from '../../model/game_model';
import { GameScoreSelectModel, LetterModel } from '../../model/game_score';
import type { PageEntry } from '../../routers/page_stack';
import { Loaded } from '../../utils/loaded';
import { ToastUtil } from '../../utils/toast_util';
import { MOST_CHOSEN, readChoice, saveChoice } from './competition_choice';

export class GameScoreSelectController {
  readonly competitions = new Loaded(() => this.getData());
  /** The sport that was seen when the page opened. */
  readonly #ballType: BallType = Constant.ballType === BASKETBALL ? BASKETBALL : FOOTBALL;
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    void this.competitions.load();
  }

  get letters(): LetterModel[] {
    return this.competitions.value ?? [];
  }

  get all(): GameScoreSelectModel[] {
    return this.letters.flatMap(({ models }) => models ?? []);
  }

  get count(): number {
    return this.all.filter(({ status }) => status).length;
  }

  selectAll(): void {
    for (const competition of this.all) competition.status = true;
  }

  reverse(): void {
    for (const competition of this.all) this.toggle(competition);
  }

  toggle(competition: GameScoreSelectModel): void {
    competition.status = !competition.status;
  }

  /** The lists see for themselves that the choice has changed. */
  save(): void {
    if (this.count === 0) {
      ToastUtil.show('请至少选择一个赛事');
      return;
    }
    // All is no choice.
    const chosen = this.count < this.all.length ? this.all.filter(({ status }) => status) : [];
    if (chosen.length > MOST_CHOSEN) {
      ToastUtil.show(`请全选，或最多选择${MOST_CHOSEN}个赛事`);
      return;
    }
    saveChoice(this.#ballType, chosen);
    this.#page.close();
  }

  private async getData() {
    const answer = await ask.get(ServiceUrl.GET_GAME_COMPETITION, {}, rowsOf(GameScoreSelectModel));
    return answer.ok ? { ok: true as const, value: this.byLetter(answer.value) } : answer;
  }

  private byLetter(competitions: GameScoreSelectModel[]): LetterModel[] {
    const choice = readChoice(this.#ballType);
    const isChosen = ({ letter, type, id }: GameScoreSelectModel) =>
      !choice ||
      choice.some(
        (entry) => entry.letter === letter && entry.type === String(type) && entry.id === String(id),
      );
    const groups = new Map<string, GameScoreSelectModel[]>();
    for (const competition of competitions) {
      if (competition.type !== this.#ballType) continue;
      const { letter } = competition;
      const group = groups.get(letter) ?? [];
      groups.set(letter, group);
      group.push(observable({ ...competition, status: isChosen(competition) }));
    }
    return [...groups.keys()].sort().map((letter) => ({ letter, models: groups.get(letter)! }));
  }
}
