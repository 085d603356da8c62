// What a tab of a live room lists: all of it in one answer.
import { clsx } from 'clsx';
import { reaction } from 'mobx';
import type { ReactNode } from 'react';
import type { Answer } from '../../../http/ask';
import { usePageState } from '../../../routers/page_context';
import { PagedList } from '../../../utils/paged_list';
import { RefreshList } from '../../../widget/lists/refresh_list';
import type { RoomSession } from '../room_session';
import { EmptyTab } from './empty_tab';

const NEWS_AFTER = 3000;

interface Props<Row> {
  session: RoomSession;
  load: () => Promise<Answer<Row[]>>;
  id: (row: Row) => string | number | null;
  /** The list is loaded again, a moment later, whenever this changes. */
  news?: () => unknown;
  header?: ReactNode;
  empty?: ReactNode;
  ground?: string;
  children: (row: Row, index: number) => ReactNode;
}

export function RoomTabList<Row extends object>(props: Props<Row>) {
  const { session, load, id, news, header, empty = <EmptyTab session={session} />, children } = props;
  const { ground = 'bg-white' } = props;
  const { list } = usePageState(() => new RoomTabListState(load, id, news));
  return (
    <RefreshList
      list={list}
      header={header}
      empty={empty}
      className={clsx(ground, 'pb-(--list-end) text-ink night:bg-midnight night:text-white')}
    >
      {children}
    </RefreshList>
  );
}

class RoomTabListState<Row extends object> {
  readonly list: PagedList<Row>;

  private endNews = () => {};

  constructor(
    load: Props<Row>['load'],
    id: Props<Row>['id'],
    private readonly news: Props<Row>['news'],
  ) {
    this.list = new PagedList({ load, id, pageSize: Infinity });
  }

  initState(): void {
    void this.list.refresh();
    // Without a word where it fails: one may have gone on to another tab.
    if (this.news) this.endNews = reaction(this.news, () => void this.list.reload(), { delay: NEWS_AFTER });
  }

  dispose(): void {
    this.endNews();
  }
}
