// A single answer of the backend's: on its way, there, or not to be had. It can be asked for again at any
// time; an answer that comes after a newer one is dropped.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { Answer } from '../http/ask';

export class Loaded<T> {
  /** Stays when it can't be loaded anew, unless it is an empty list. */
  value: T | null = null;
  isLoading = false;
  /** Why there is nothing to show; empty while it is asked for again. */
  failure = '';
  /** The question has changed since `value` came. */
  isOutdated = false;
  #asked = 0;
  #taken = 0;
  readonly #ask: () => Promise<Answer<T>>;

  constructor(ask: () => Promise<Answer<T>>) {
    this.#ask = ask;
    makeAutoObservable(this, { value: observableRef }, { autoBind: true });
  }

  /** Not yet asked for, or on its way. */
  get isPending(): boolean {
    return this.value === null && !this.failure;
  }

  /** The answer is why it failed, if it did: where the value stays, nothing else tells. */
  async load(): Promise<string> {
    this.failure = '';
    return this.update();
  }

  /** Asks again without a word: what there is to see stays until the answer comes, be it a failure. */
  async update(): Promise<string> {
    const turn = ++this.#asked;
    this.isLoading = true;
    const answer = await this.#ask();
    runInAction(() => {
      if (turn === this.#asked) this.isLoading = false;
      if (turn < this.#taken) return;
      if (answer.ok) this.take(answer.value, turn);
      else if (turn === this.#asked) this.fail(answer.message);
    });
    return answer.ok ? '' : answer.message;
  }

  /** Of several who ask for it when the network is back, only the first has it loaded. */
  async retry(): Promise<void> {
    if (this.failure) await this.load();
  }

  /** After a change of what `ask` asks for: no answer from before counts. */
  async loadAnother(): Promise<void> {
    this.#taken = this.#asked + 1;
    this.isOutdated = this.value !== null;
    await this.load();
  }

  private take(value: T, turn: number): void {
    this.value = value;
    this.#taken = turn;
    this.isOutdated = false;
    this.failure = '';
  }

  private fail(message: string): void {
    // That there is nothing in a list was true once.
    const isEmpty = Array.isArray(this.value) && this.value.length === 0;
    if (this.isOutdated || isEmpty) this.value = null;
    this.isOutdated = false;
    if (this.value === null) this.failure = message || '加载失败';
  }
}
