// The user's own lists of people: awaited rooms, the blacklist, whom one follows, and the fans.
import type { ReactNode } from 'react';
import { usePageState } from '../../routers/page_context';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';
import { TitleBar } from '../../widget/bars/title_bar';
import { ListKind } from './list_kind';
import { BlacklistItem, LivingRoomListItem, UserinfoItem } from './relation_rows';
import { BLACKLIST, FANS, FOLLOWS, type Kind, ListPageState, REMINDERS } from './list_page_state';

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
        <RefreshList
          list={rows}
          className="pb-safe"
          empty={<EmptyWidget image="home/img_blank" text="暂无数据~" />}
        >
          {children}
        </RefreshList>
      </div>
    </div>
  );
}
