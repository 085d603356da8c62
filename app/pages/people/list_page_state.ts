// The kinds of the user's own lists of people: where they come from, and what changes them.
import {
  OnRefreshBlackListEvent,
  OnRefreshFollowStatusEvent,
  OnRefreshListDataEvent,
  OnRefreshRemindListEvent,
} from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { BlackList, RoomUserInfo } from '../../model/user_info';
import { FollowUtil } from '../../utils/follow_util';
import { PagedList } from '../../utils/paged_list';

const PAGE_SIZE = 10;

export interface Kind<T> {
  title: string;
  load: (page: number) => Promise<Answer<T[]>>;
  /** Changes that are made in its rows, or elsewhere. */
  watch: (rows: PagedList<T & object>, life: Lifetime) => void;
}

/** Rows that take themselves away say so under the list's name. */
function watchRemovals(name: string, rows: PagedList<AnchorEntity> | PagedList<BlackList>, life: Lifetime) {
  life.on(OnRefreshListDataEvent, ({ type, id }) => {
    if (type === name) rows.remove(id);
  });
}

export const REMINDERS: Kind<AnchorEntity> = {
  title: '开播提醒',
  load: (page) => ask.get(ServiceUrl.GET_REMIND_LIST, { page, num: PAGE_SIZE }, rowsOf(AnchorEntity)),
  watch(rows, life) {
    watchRemovals('zqtx', rows, life);
    life.on(OnRefreshRemindListEvent, () => void rows.reload());
  },
};

export const BLACKLIST: Kind<BlackList> = {
  title: '黑名单',
  load: (page) => ask.get(ServiceUrl.GET_BLACK_LIST, { page, num: PAGE_SIZE }, rowsOf(BlackList)),
  watch(rows, life) {
    watchRemovals('hmd', rows, life);
    life.on(OnRefreshBlackListEvent, () => void rows.reload());
  },
};

export const FOLLOWS: Kind<RoomUserInfo> = {
  title: '我的关注',
  load: (page) => askPeople(ServiceUrl.GET_FOLLOW_LIST, page, () => true),
  watch(rows, life) {
    FollowUtil.hear(life, rows.find);
    // Whoever isn't followed any more stays in sight, to be followed again.
    life.on(OnRefreshFollowStatusEvent, ({ userId, isFollow }) => rows.outlive(userId, !isFollow));
  },
};

export const FANS: Kind<RoomUserInfo> = {
  title: '粉丝',
  // A fan whom one follows is a friend.
  load: (page) => askPeople(ServiceUrl.GET_FANS_LIST, page, ({ isFriend }) => isFriend),
  watch: (rows, life) => FollowUtil.hear(life, rows.find),
};

async function askPeople(url: string, page: number, isFollowed: (person: RoomUserInfo) => boolean) {
  const people = await ask.get(url, { page, num: PAGE_SIZE }, rowsOf(RoomUserInfo));
  if (!people.ok) return people;
  return { ...people, value: people.value.map((each) => ({ ...each, isFollow: isFollowed(each) })) };
}

export class ListPageState<T extends { id: string | null }> {
  readonly rows: PagedList<T>;
  readonly #kind: Kind<T>;
  readonly #life = new Lifetime();

  constructor(kind: Kind<T>) {
    this.#kind = kind;
    this.rows = new PagedList({ load: kind.load, id: ({ id }) => id });
  }

  initState(): void {
    void this.rows.refresh();
    this.#kind.watch(this.rows, this.#life);
    this.#life.add(signedIn.onChange(() => void this.rows.restart()));
  }

  dispose(): void {
    this.#life.end();
  }
}
