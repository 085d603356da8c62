// The head of the portrait room: the anchor, the members, the way out.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { VList } from 'virtua';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { FaceImage } from '../../widget/pictures/face_image';
import type { TalkingRoom } from './chat/talking_room';
import type { RoomSession } from './room_session';
import { RoomSheets } from './sheets/room_sheets';

export const RoomTitle = observer(function RoomTitle({ session }: { session: RoomSession }) {
  return (
    <div className="flex h-68 shrink-0 items-center gap-5 px-8">
      <AnchorPill session={session} />
      <MemberCount session={session} />
      <MemberFaces session={session} />
      <IconButton icon="live/icon_close" label="关闭" size="size-32" onClick={() => session.leave()} />
    </div>
  );
});

/** How many there are; a tap tells who, and who gave most. */
export const MemberCount = observer(function MemberCount({ session }: { session: TalkingRoom }) {
  return (
    <button
      className="pressable shrink-0 rounded-4 bg-black/19 px-6 py-4 text-10 text-white"
      aria-label="观众"
      onClick={() => RoomSheets.ranking(session)}
    >
      {session.chat.mListUsers.length}
    </button>
  );
});

export const MemberFaces = observer(function MemberFaces(props: {
  session: TalkingRoom;
  /** The first stands at the right end. */
  isFromRight?: boolean;
}) {
  const { session, isFromRight = false } = props;
  return (
    <VList
      horizontal
      dir={isFromRight ? 'rtl' : undefined}
      className={clsx(
        'no-scrollbar h-28! min-w-0 grow',
        isFromRight
          ? 'mask-[linear-gradient(to_right,transparent,black_20px)]'
          : 'mask-[linear-gradient(to_left,transparent,black_20px)]',
      )}
      data={session.chat.mListDistinctUsers}
    >
      {(user) => (
        <button
          key={user.userid}
          className="pressable pr-4"
          aria-label={user.username}
          onClick={() => session.openPerson(user.userid)}
        >
          <FaceImage src={user.face} className="size-28 rounded-full" />
        </button>
      )}
    </VList>
  );
});

/** Who broadcasts; full screen has it too. */
export const AnchorPill = observer(function AnchorPill({ session }: { session: RoomSession }) {
  const { anchorEntity } = session;
  return (
    <div className="flex h-40 w-160 shrink-0 items-center rounded-full bg-black/20 pr-4 pl-5 text-white">
      <button className="pressable shrink-0" aria-label="主播" onClick={() => RoomSheets.anchor(session)}>
        <FaceImage src={anchorEntity.face} className="size-28 rounded-full" />
      </button>
      <div className="mx-6 min-w-0 grow">
        <p className="truncate text-12 leading-tight">{anchorEntity.username}</p>
        <p className="flex items-center gap-3 text-10 leading-tight">
          <img src={ownPicture('live/icon_hot2')} alt="" className="size-8" />
          <span className="truncate">{anchorEntity.fans}</span>
        </p>
      </div>
      <IconButton
        icon={anchorEntity.isFollow ? 'live/button_followed' : 'live/buttom_follow'}
        label={anchorEntity.isFollow ? '已关注' : '关注'}
        isPressed={anchorEntity.isFollow}
        size="h-30 w-48"
        onClick={session.doFollowOrDelete}
      />
    </div>
  );
});
