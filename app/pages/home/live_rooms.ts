// Lists of live rooms, 20 a page: of one type, or of all.
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { AnchorEntity } from '../../model/anchor_entity';
import { PagedList } from '../../utils/paged_list';

const PAGE_SIZE = 20;

export function liveRooms(roomTypeId?: number): PagedList<AnchorEntity> {
  return new PagedList({
    load: (page) =>
      ask.get(
        ServiceUrl.GET_CLASSIFY,
        { page, num: PAGE_SIZE, roomTypeId, timeStamp: Date.now() },
        rowsOf(AnchorEntity),
      ),
    id: (room) => room.id,
    pageSize: PAGE_SIZE,
  });
}
