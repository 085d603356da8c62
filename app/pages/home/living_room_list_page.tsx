// The page of one home tab: the rooms of a type, or the column of recommendations.
import { observer } from 'mobx-react-lite';
import { usePageState } from '../../routers/page_context';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RECOMMENDED, controllerOf } from './home_living_room_list_controller';
import { RecommendColumn } from './recommend_column';
import { RoomGrid } from './room_grid';

export const LivingRoomListPage = observer(function LivingRoomListPage(props: { roomTypeId: number }) {
  const state = usePageState(() => controllerOf(props.roomTypeId));
  if (props.roomTypeId === RECOMMENDED) return <RecommendColumn state={state} />;
  return <RoomGrid list={state.liveList} empty={<EmptyWidget image="home/img_blank" text="暂无内容~" />} />;
});
