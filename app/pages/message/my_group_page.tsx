// The tab "群组": the groups that the user is in.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { Group } from '../../model/group';
import { usePageState } from '../../routers/page_context';
import { gold } from '../../utils/gold';
import { Search, SearchedList } from '../../widget/searched_list';
import { type GroupCache, membersOf } from './group_cache';
import { GroupPicture } from './group_picture';
import type { Messenger } from './messenger';
import { openGroupChat } from './open_conversation';

class MyGroupPageState {
  readonly search = new Search<Group>({ rows: () => this.groups, nameOf: ({ name }) => name });

  constructor(private readonly cache: GroupCache) {
    makeAutoObservable<this, 'cache'>(this, { search: false, cache: false });
  }

  get groups(): readonly Group[] {
    return this.cache.groups.toSorted((one, other) => ((one.name ?? '') < (other.name ?? '') ? -1 : 1));
  }
}

export function MyGroupPage({ messenger }: { messenger: Messenger }) {
  const { search } = usePageState(() => new MyGroupPageState(messenger.groups));
  return (
    <SearchedList
      search={search}
      hint="搜索群聊"
      empty="赶紧加入群聊吧~"
      notFound="找不到该群聊哦~"
      keyOf={({ id }) => id}
    >
      {(group) => <GroupsItem group={group} />}
    </SearchedList>
  );
}

const GroupsItem = observer(function GroupsItem({ group }: { group: Group }) {
  return (
    <button
      className="pressable flex h-60 w-full items-center gap-12 border-b-[0.5px] border-line pr-12 pl-16 text-left"
      onClick={() => openGroupChat(group)}
    >
      <GroupPicture members={membersOf(group).filter(({ face }) => face)} />
      <span className="min-w-0 grow truncate text-16">{group.name}</span>
      <img src={gold('video_message/icon_comment')} alt="" className="size-28" />
    </button>
  );
});
