// All live rooms, whatever their type.
import { usePageState } from '../../routers/page_context';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { TitleBar } from '../../widget/bars/title_bar';
import { liveRooms } from './live_rooms';
import { RoomGrid } from './room_grid';

export function HomeLivingRoomRecommendPage() {
  const { rooms } = usePageState(() => {
    const rooms = liveRooms();
    return { rooms, initState: rooms.refresh };
  });
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="热门推荐" className="relative z-10 bg-white shadow-[0_1px_4px_rgb(0_0_0/6%)]" />
      <div className="min-h-0 grow">
        <RoomGrid
          list={rooms}
          className="pb-safe"
          empty={<EmptyWidget image="video_message/blank_message" text="暂无数据~" />}
        />
      </div>
    </div>
  );
}
