// What the user has watched: a list that can be cleared row by row, or as a whole.
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { Video } from '../../model/video';
import { PagedList } from '../../utils/paged_list';
import { ToastUtil } from '../../utils/toast_util';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';
import { videos } from '../video/videos';
import { openRowMenu } from '../../widget/dialogs/row_menu';

export interface Watched<T> {
  id: string;
  thing: T;
  /** In unix seconds. */
  time: number;
}

interface HistoryKind<T> {
  load: (page: number) => Promise<Answer<Watched<T>[]>>;
  rowUrl: string;
  clearUrl: string;
  menuEntry: string;
}

/** Reads rows whose record says in one of its times when it was watched. */
async function watched<R extends { id: string }, T>(
  rows: Promise<Answer<R[]>>,
  read: (row: R) => { thing: T; time: number },
): Promise<Answer<Watched<T>[]>> {
  const answer = await rows;
  return answer.ok ? { ...answer, value: answer.value.map((row) => ({ id: row.id, ...read(row) })) } : answer;
}

export const ROOMS: HistoryKind<AnchorEntity> = {
  load: (page) =>
    watched(ask.get(ServiceUrl.GET_HISTORY_LIST_LVING, { page, num: 10 }, rowsOf(AnchorEntity)), (room) => ({
      thing: room,
      time: room.updateTime,
    })),
  rowUrl: ServiceUrl.GET_LIVE_LIST,
  clearUrl: ServiceUrl.DO_LIVE_HISTORY_CLEAR,
  menuEntry: '删除该条记录',
};

export const VIDEOS: HistoryKind<Video> = {
  load: (page) =>
    watched(
      ask.get(ServiceUrl.GET_HISTORY_LIST_STORY, { page, num: 10 }, rowsOf(Video)),
      // The other pages want to know when the video was made, which these rows don't tell.
      (row) => ({ thing: videos.take(Video.without(row, 'createTime')), time: row.createTime }),
    ),
  rowUrl: ServiceUrl.DO_STORY_HISTORY,
  clearUrl: ServiceUrl.DO_STORY_HISTORY_CLEAR,
  menuEntry: '删除该记录',
};

export class WatchHistory<T> {
  readonly list: PagedList<Watched<T>>;
  readonly #kind: HistoryKind<T>;
  readonly #life = new Lifetime();

  constructor(kind: HistoryKind<T>) {
    this.#kind = kind;
    this.list = new PagedList({ load: kind.load, id: ({ id }) => id });
  }

  initState(): void {
    void this.list.refresh();
    this.#life.add(signedIn.onChange(() => void this.list.restart()));
  }

  dispose(): void {
    this.#life.end();
  }

  openMenu({ id }: Watched<T>): void {
    openRowMenu(this.#kind.menuEntry, '您确认删除该播放记录？', () => void this.delete(id));
  }

  askToClear(): void {
    askFirst('您确认删除观看历史？', () => void this.clear());
  }

  async delete(id: string): Promise<void> {
    const done = await ask.delete(this.#kind.rowUrl, { selectId: id });
    if (done.ok) this.list.remove(id);
    else ToastUtil.show(done.message);
  }

  async clear(): Promise<void> {
    const done = await ask.delete(this.#kind.clearUrl, {});
    if (done.ok) await this.list.restart();
    else ToastUtil.show(done.message);
  }
}
