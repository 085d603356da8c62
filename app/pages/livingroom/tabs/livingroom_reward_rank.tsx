// The tab "排行": who has given the room's anchor most.
import { askList } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { RewardRank } from '../../../model/reward';
import { gold } from '../../../utils/gold';
import { NetImage } from '../../../widget/net_image';
import { UserLevel } from '../../../widget/user_level';
import type { RoomSession } from '../room_session';
import { RoomSheets } from '../sheets/room_sheets';
import { RoomTabList } from './room_tab_list';

export function LivingroomRewardRank({ session }: { session: RoomSession }) {
  return (
    <RoomTabList
      session={session}
      load={() => askList(ServiceUrl.GET_ROOM_RANK_REWARD, { roomId: session.id }, RewardRank)}
      id={({ userId }) => userId}
    >
      {(row, index) => <RankRow row={row} index={index} />}
    </RoomTabList>
  );
}

function RankRow({ row, index }: { row: RewardRank; index: number }) {
  const { userId: userid, username, userFace: face, userLevel: userGrade } = row;
  return (
    <button
      className="pressable flex h-48 w-full items-center gap-5 px-12 text-left text-14"
      onClick={() => RoomSheets.person({ userid, username, face, userGrade })}
    >
      <span className="flex w-45 shrink-0 justify-center">
        <Place index={index} />
      </span>
      <NetImage
        src={face}
        fallback="personal_center/origin_profile"
        className="size-24 shrink-0 rounded-full"
      />
      <span className="max-w-150 min-w-10 truncate text-ink night:text-white">{username}</span>
      <UserLevel grade={userGrade} />
      <span className="ml-auto text-slate tabular-nums night:text-white">{row.gold ?? 0}</span>
      <img src={gold('live_Horizontal/icon_diamond')} alt="钻石" className="-ml-2 size-12" />
    </button>
  );
}

const MEDALS = ['live/icon_first', 'live/icon_second', 'live/icon_third'];

function Place({ index }: { index: number }) {
  const medal = MEDALS[index];
  if (medal) return <img src={gold(medal)} alt={`第${index + 1}名`} className="h-24 w-31" />;
  return <span className="text-18 font-bold text-ink night:text-white">{index + 1}</span>;
}
