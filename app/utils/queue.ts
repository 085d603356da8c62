// Does things one after another, in the order in which they were asked for.
export class Queue {
  #last: Promise<unknown> = Promise.resolve();
  #left = 0;

  get isIdle(): boolean {
    return this.#left === 0;
  }

  add<T>(work: () => Promise<T>): Promise<T> {
    this.#left += 1;
    const turn = this.#last.then(work).finally(() => (this.#left -= 1));
    this.#last = turn.catch(() => {});
    return turn;
  }
}
