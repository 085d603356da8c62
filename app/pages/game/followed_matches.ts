// Which matches the viewer has followed or left since the lists were loaded, so that every heart of a match
// agrees, whichever list it stands in.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import type { GameScoreList } from '../../model/game_score';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';

interface Change {
  isFollowed: boolean;
  /** When it was known, in milliseconds. */
  at: number;
}

type MatchRow = Pick<GameScoreList, 'rowType' | 'matchId' | 'collect'>;
const keyOf = ({ rowType, matchId }: MatchRow) => `${signedIn.id} ${rowType} ${matchId}`;

class FollowedMatches {
  private readonly changes = observable.map<string, Change>({}, { deep: false });
  /** Matches whose heart waits for an answer, with the end of the last request. */
  private readonly waiting = observable.map<string, Promise<void>>({}, { deep: false });

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  isFollowed(match: MatchRow): boolean {
    return this.changes.get(keyOf(match))?.isFollowed ?? match.collect === true;
  }

  isWaiting(match: MatchRow): boolean {
    return this.waiting.has(keyOf(match));
  }

  /** A request carries no direction, so each waits for the answer of the one before. */
  async toggle(match: MatchRow): Promise<void> {
    if (!UserInfoUtil.isLoginOrGotoLogin()) return;
    const key = keyOf(match);
    const turn = (this.waiting.get(key) ?? Promise.resolve()).then(() => this.ask(match, key));
    this.waiting.set(key, turn);
    await turn;
    runInAction(() => {
      if (this.waiting.get(key) === turn) this.waiting.delete(key);
    });
  }

  /** Resolves when every tap so far has been answered. */
  async settled(): Promise<void> {
    await Promise.all(this.waiting.values());
  }

  /** A list has been loaded anew: what it says counts, unless the viewer has changed it since it was asked for. */
  learn(matches: readonly MatchRow[], askedAt: number): void {
    for (const match of matches) {
      const change = this.changes.get(keyOf(match));
      if (!change || change.at > askedAt || match.collect === null) continue;
      this.changes.set(keyOf(match), { isFollowed: match.collect, at: askedAt });
    }
  }

  private async ask({ rowType, matchId }: MatchRow, key: string): Promise<void> {
    const outcome = await ask.put(ServiceUrl.PUT_GAME_BOOK, { type: rowType, matchId }, String);
    if (!outcome.ok || !key.startsWith(`${signedIn.id} `)) return;
    const isFollowed = { '1': true, '-1': false }[outcome.value];
    if (isFollowed === undefined) {
      ToastUtil.show('关注失败');
      return;
    }
    runInAction(() => this.changes.set(key, { isFollowed, at: Date.now() }));
    ToastUtil.show(isFollowed ? '关注成功' : '取消关注成功');
  }
}

export const followedMatches = new FollowedMatches();
