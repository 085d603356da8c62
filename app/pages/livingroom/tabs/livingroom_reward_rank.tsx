// The tab "排行": who has given the room's anchor most.
import { giverOf, loadRewardRank } from '../gifts/reward_rank';
import { PersonRow } from '../person_row';
import type { RoomSession } from '../room_session';
import { RoomSheets } from '../sheets/room_sheets';
import { RoomTabList } from './room_tab_list';

export function LivingroomRewardRank({ session }: { session: RoomSession }) {
  return (
    <RoomTabList
      session={session}
      load={() => loadRewardRank(session.id)}
      id={({ userId }) => userId}
      news={() => session.chat.mListGiftMessages.at(-1)?.id}
    >
      {(row, index) => {
        const giver = giverOf(row);
        return (
          <PersonRow person={giver} rank={{ index, gold: row.gold }} onTap={() => RoomSheets.person(giver)} />
        );
      }}
    </RoomTabList>
  );
}
