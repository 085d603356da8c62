// A list that a tab of a live room loads once.
import { makeAutoObservable } from 'mobx';
import type { Answer } from '../../../http/ask';
import { ToastUtil } from '../../../utils/toast_util';

export class RoomList<Row> {
  /** Null until the answer is there. */
  rows: Row[] | null = null;

  constructor(private readonly ask: () => Promise<Answer<Row[]>>) {
    makeAutoObservable<this, 'ask'>(this, { ask: false }, { autoBind: true });
  }

  initState(): void {
    void this.ask().then(this.take);
  }

  private take(answer: Answer<Row[]>): void {
    this.rows = answer.ok ? answer.value : [];
    if (!answer.ok) ToastUtil.show(answer.message);
  }
}
