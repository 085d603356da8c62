// The tab "群组": the groups that the user is in.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Group } from '../../../model/group';
import { ownPicture } from '../../../utils/pictures';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { RetryNotice } from '../../../widget/lists/retry_notice';
import { Search, SearchedList } from '../../../widget/lists/searched_list';
import { type GroupCache, membersOf } from '../engine/group_cache';
import { GroupPicture } from '../group/group_picture';
import type { Messenger } from '../messenger';
import { openGroupChat } from '../open_conversation';

const nameOf = ({ name }: Group) => name ?? '';

function searchIn({ groups }: GroupCache): Search<Group> {
  const byName = (one: Group, other: Group) => (nameOf(one) < nameOf(other) ? -1 : 1);
  return new Search({ rows: () => groups.toSorted(byName), nameOf });
}

export const MyGroupPage = observer(function MyGroupPage({
  messenger: { groups },
}: {
  messenger: Messenger;
}) {
  const [search] = useState(() => searchIn(groups));
  if (groups.groups.length === 0 && !groups.isComplete) {
    return groups.failure ? (
      <div className="flex h-full flex-col justify-center">
        <RetryNotice text={groups.failure} onRetry={groups.refresh} />
      </div>
    ) : (
      <LoadingWidget />
    );
  }
  return (
    <SearchedList
      search={search}
      hint="搜索群聊"
      empty="赶紧加入群聊吧~"
      cleared="赶紧去加入群聊吧~"
      notFound="找不到该群聊哦~"
      keyOf={({ id }) => id}
    >
      {(group) => <GroupsItem group={group} />}
    </SearchedList>
  );
});

const GroupsItem = observer(function GroupsItem({ group }: { group: Group }) {
  return (
    <button
      className="pressable flex h-60 w-full items-center gap-12 border-b-[0.5px] border-line pr-12 pl-16 text-left"
      onClick={() => openGroupChat(group)}
    >
      <GroupPicture members={membersOf(group).filter(({ face }) => face)} />
      <span className="min-w-0 grow truncate text-16">{group.name}</span>
      <img src={ownPicture('video_message/icon_comment')} alt="" className="size-28" />
    </button>
  );
});
