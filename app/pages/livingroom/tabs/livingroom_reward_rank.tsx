// The tab "排行": who has given the room's anchor most.
import { openPersonCard } from '../../people/open_person_card';
import { giverOf, loadRewardRank } from '../gifts/reward_rank';
import { PersonRow } from '../person_row';
import type { RoomSession } from '../room_session';
import { RoomTabList } from './room_tab_list';

export function LivingroomRewardRank({ session }: { session: RoomSession }) {
  return (
    <RoomTabList
      session={session}
      load={() => loadRewardRank(session.id)}
      id={({ userId }) => userId}
      news={() => session.chat.latestGift}
    >
      {(row, index) => (
        <PersonRow
          person={giverOf(row)}
          rank={{ index, gold: row.gold }}
          onTap={() => openPersonCard(row.userId)}
        />
      )}
    </RoomTabList>
  );
}
