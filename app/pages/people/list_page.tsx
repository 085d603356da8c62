// The user's own lists of people: awaited rooms, the blacklist, whom one follows, and the fans.
import type { ReactNode } from 'react';
import {
  OnRefreshBlackListEvent,
  OnRefreshFollowStatusEvent,
  OnRefreshListDataEvent,
} from '../../eventbus/events';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { BlackList, RoomUserInfo } from '../../model/user_info';
import { usePageState } from '../../routers/page_context';
import { FollowUtil } from '../../utils/follow_util';
import { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { TitleBar } from '../../widget/bars/title_bar';
import { ListKind } from './list_kind';
import { BlacklistItem, LivingRoomListItem, UserinfoItem } from './relation_rows';

const PAGE_SIZE = 10;

interface Kind<T> {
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
  watch: (rows, life) => watchRemovals('zqtx', rows, life),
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

export function ListPage({ listKind }: { listKind: ListKind }) {
  switch (listKind) {
    case ListKind.REMINDERS:
      return <People kind={REMINDERS}>{(room) => <LivingRoomListItem room={room} />}</People>;
    case ListKind.BLACKLIST:
      return <People kind={BLACKLIST}>{(user) => <BlacklistItem user={user} />}</People>;
    case ListKind.FOLLOWS:
      return <People kind={FOLLOWS}>{(user) => <UserinfoItem user={user} isFan={false} />}</People>;
    case ListKind.FANS:
      return <People kind={FANS}>{(user) => <UserinfoItem user={user} isFan />}</People>;
  }
}

interface PeopleProps<T> {
  kind: Kind<T>;
  children: (row: T) => ReactNode;
}

function People<T extends { id: string | null }>({ kind, children }: PeopleProps<T>) {
  const { rows } = usePageState(() => new ListPageState(kind));
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={kind.title} />
      <div className="min-h-0 grow">
        <RefreshList list={rows} empty={<EmptyWidget image="home/img_blank" text="暂无数据~" />}>
          {children}
        </RefreshList>
      </div>
    </div>
  );
}
