// Somebody in a room, or among its givers: face, name, level, and for givers their place and their diamonds.
import type { RoomUserInfo } from '../../model/user_info';
import { ownPicture } from '../../utils/pictures';
import { Diamond } from '../../widget/texts/diamond';
import { FaceImage } from '../../widget/pictures/face_image';
import { UserLevel } from '../../widget/texts/user_level';

interface Props {
  person: Pick<RoomUserInfo, 'username' | 'face' | 'userGrade'>;
  /** From 0, with what was given. */
  rank?: { index: number; gold: number | null };
  onTap: () => void;
}

export function PersonRow({ person: { username, face, userGrade }, rank, onTap }: Props) {
  return (
    <button
      className="pressable flex h-48 w-full items-center gap-5 px-12 text-left text-14 text-ink night:text-white"
      onClick={onTap}
    >
      {rank && (
        <span className="flex w-45 shrink-0 justify-center">
          <Place index={rank.index} />
        </span>
      )}
      <FaceImage src={face} className="size-24 shrink-0 rounded-full" />
      <span className="max-w-150 min-w-10 truncate">{username}</span>
      <UserLevel grade={userGrade} />
      {rank && (
        <span className="ml-auto flex items-center gap-3 text-slate tabular-nums night:text-white">
          {rank.gold ?? 0}
          <Diamond />
        </span>
      )}
    </button>
  );
}

const MEDALS = ['live/icon_first', 'live/icon_second', 'live/icon_third'];

function Place({ index }: { index: number }) {
  const medal = MEDALS[index];
  if (medal) return <img src={ownPicture(medal)} alt={`第${index + 1}名`} className="h-24 w-31" />;
  return <span className="text-18 font-bold">{index + 1}</span>;
}
