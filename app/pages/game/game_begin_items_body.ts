// The current matches of the strip.
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { ServiceUrl } from '../../http/service_url';
import type { GameModel } from '../../model/game_model';
import { ToastUtil } from '../../utils/toast_util';
import { askForMatches } from './matches';

export class GameBeginItemsBody {
  /** Null until the first answer. */
  gameList: GameModel[] | null = null;
  private latestUpdate = 0;

  constructor() {
    makeAutoObservable(this, { gameList: observableRef }, { autoBind: true });
  }

  /** For somebody who waits for it, and hears when it fails. */
  async update(): Promise<void> {
    const failure = await this.reload();
    // Before the first answer the page around it says why nothing came.
    if (failure && this.gameList) ToastUtil.show(failure);
  }

  /** The answer is why it failed, if it did. */
  async reload(): Promise<string> {
    const update = ++this.latestUpdate;
    const games = await askForMatches(ServiceUrl.GET_GAME_CURRENT, {});
    if (games.ok && update === this.latestUpdate) runInAction(() => (this.gameList = games.value));
    return games.ok ? '' : games.message;
  }
}
