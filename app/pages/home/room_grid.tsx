// Live rooms, two in a row, page after page.
import type { ReactNode } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import type { PagedList } from '../../utils/paged_list';
import { RefreshList } from '../../widget/lists/refresh_list';
import { VideoItem } from './room_card';

interface Props {
  list: PagedList<AnchorEntity>;
  empty: ReactNode;
  className?: string;
}

export function RoomGrid(props: Props) {
  return (
    <RefreshList {...props} columns={2} lineClassName="px-6">
      {(room) => <VideoItem room={room} />}
    </RefreshList>
  );
}
