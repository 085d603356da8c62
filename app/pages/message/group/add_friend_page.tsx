// Picks people: for a new group, to bring them into one, or to put them out.
import { observer } from 'mobx-react-lite';
import type { Group } from '../../../model/group';
import type { PrivateMessage } from '../../../model/private_message';
import { usePageState } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { BigButton } from '../../../widget/buttons/big_button';
import { LoadingWidget } from '../../../widget/lists/loading_widget';
import { FaceImage } from '../../../widget/pictures/face_image';
import { RetryNotice } from '../../../widget/lists/retry_notice';
import { SearchedList } from '../../../widget/lists/searched_list';
import { TitleBar } from '../../../widget/bars/title_bar';
import { type Messenger, messaging } from '../messenger';
import { UnreadBadge } from '../lists/unread_badge';
import { AddFriendState, type PickPurpose } from './add_friend_state';

const TITLES: Record<PickPurpose, string> = { found: '创建群聊', add: '添加群成员', remove: '移除粉丝' };

interface Props {
  purpose: PickPurpose;
  group?: Group;
}

export const AddFriendPage = observer(function AddFriendPage(props: Props) {
  const { messenger } = messaging;
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={TITLES[props.purpose]} />
      {messenger ? <People key={messenger.userId} messenger={messenger} {...props} /> : <LoadingWidget />}
    </div>
  );
});

const People = observer(function People({ messenger, purpose, group }: Props & { messenger: Messenger }) {
  const state = usePageState((page) => new AddFriendState(page, messenger, purpose, group));
  const { search, failure, count, isLoading } = state;
  if (isLoading) return <LoadingWidget />;
  return (
    <>
      <div className="min-h-0 grow">
        {failure ? (
          <RetryNotice text={failure} onRetry={state.retry} />
        ) : (
          <SearchedList
            search={search}
            hint="搜索群成员"
            empty="赶紧去添加好友吧~"
            notFound="找不到该好友哦~"
            keyOf={({ userId }) => userId}
          >
            {(person) => <Person state={state} person={person} />}
          </SearchedList>
        )}
      </div>
      <div className="shrink-0 border-t-[0.5px] border-line px-16 py-8">
        <BigButton
          isEnabled={state.chosen.length > 0}
          size="h-44 w-full text-16"
          className="mb-(--safe-bottom)"
          onTap={() => void state.act()}
        >
          {TITLES[purpose]}（{count}）
        </BigButton>
      </div>
    </>
  );
});

const Person = observer(function Person(props: { state: AddFriendState; person: PrivateMessage }) {
  const { state, person } = props;
  const isPicked = state.isPicked(person);
  return (
    <button
      role="checkbox"
      aria-checked={isPicked}
      aria-disabled={state.isLocked(person)}
      className="flex h-60 w-full items-center gap-12 border-b-[0.5px] border-line px-16 text-left active:bg-paper aria-disabled:opacity-50"
      onClick={() => state.toggle(person)}
    >
      <span className="relative shrink-0">
        <FaceImage src={person.face} className="size-40 rounded-full border border-paper" />
        <UnreadBadge count={Number(person.count)} />
      </span>
      <span className="min-w-0 grow truncate text-16">{person.nickname}</span>
      <img
        src={ownPicture(isPicked ? 'video_message/icon_selected' : 'video_message/icon_select')}
        alt=""
        className="size-24 shrink-0"
      />
    </button>
  );
});
