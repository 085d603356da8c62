// The tab "好友": those who follow one another.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { PrivateMessage } from '../../../model/private_message';
import { ownPicture } from '../../../utils/pictures';
import { FaceImage } from '../../../widget/pictures/face_image';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { RetryNotice } from '../../../widget/lists/retry_notice';
import { Search, SearchedList } from '../../../widget/lists/searched_list';
import { openPersonCard } from '../../people/open_person_card';
import { type Messenger, messaging } from '../messenger';
import { openPartnerChat } from '../open_conversation';
import { UnreadBadge } from './unread_badge';

export const MyFriendPage = observer(function MyFriendPage({ messenger }: { messenger: Messenger }) {
  const { all, answer, isUnknown } = messenger.friends;
  const [search] = useState(
    () =>
      new Search<PrivateMessage>({
        rows: () => messaging.messenger?.friends.all ?? [],
        nameOf: ({ nickname }) => nickname,
      }),
  );
  if (isUnknown) return <LoadingWidget />;
  if (answer.failure && all.length === 0) {
    return (
      <div className="flex h-full flex-col justify-center">
        <RetryNotice text={answer.failure} onRetry={answer.load} />
      </div>
    );
  }
  return (
    <SearchedList
      search={search}
      hint="搜索好友"
      empty="赶紧去添加好友吧~"
      notFound="找不到该好友哦~"
      keyOf={({ userId }) => userId}
    >
      {(friend) => <FriendsItem friend={friend} />}
    </SearchedList>
  );
});

const FriendsItem = observer(function FriendsItem({ friend }: { friend: PrivateMessage }) {
  const { userId, nickname, face, count } = friend;
  return (
    <div className="flex h-60 items-center border-b-[0.5px] border-line">
      <button
        className="pressable h-full shrink-0 pl-16"
        aria-label={`${nickname}的名片`}
        onClick={() => openPersonCard(userId)}
      >
        <span className="relative block">
          <FaceImage src={face} className="size-40 rounded-full border border-paper" />
          <UnreadBadge count={Number(count)} />
        </span>
      </button>
      <button
        className="pressable flex h-full min-w-0 grow items-center gap-12 px-12 text-left"
        onClick={() => openPartnerChat(friend)}
      >
        <span className="min-w-0 grow truncate text-16">{nickname}</span>
        <img src={ownPicture('video_message/icon_comment')} alt="" className="size-28" />
      </button>
    </div>
  );
});
