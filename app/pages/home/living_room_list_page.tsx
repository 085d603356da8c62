// The page of one room type among the home tabs.
import { usePageState } from '../../routers/page_context';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { controllerOf } from './home_living_room_list_controller';
import { RoomGrid } from './room_grid';

export function LivingRoomListPage({ roomTypeId }: { roomTypeId: number }) {
  const { liveList } = usePageState(() => controllerOf(roomTypeId));
  return <RoomGrid list={liveList} empty={<EmptyWidget image="home/img_blank" text="暂无内容~" />} />;
}
