// Live rooms, two in a row, page after page.
import { type ReactNode, useRef } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import type { PagedList } from '../../utils/paged_list';
import { RefreshList } from '../../widget/lists/refresh_list';
import { useFresh } from '../../widget/lists/use_fresh';
import { ROOMS_LAST } from './live_rooms';
import { VideoItem } from './room_card';

interface Props {
  list: PagedList<AnchorEntity>;
  empty: ReactNode;
  className?: string;
}

export function RoomGrid(props: Props) {
  const place = useRef<HTMLDivElement>(null);
  useFresh(place, props.list.reload, ROOMS_LAST);
  return (
    <RefreshList {...props} columns={2} lineClassName="px-6" scrollRef={place}>
      {(room) => <VideoItem room={room} />}
    </RefreshList>
  );
}
