// Lists of live rooms, 20 a page: of one type, or of all.
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { PagedList } from '../../utils/paged_list';
import { lastVisit } from './last_visit';

const PAGE_SIZE = 20;
/** Older ones would offer rooms that have ended. */
export const ROOMS_LAST = 10 * 60_000;

export function liveRooms(roomTypeId?: number): PagedList<AnchorEntity> {
  return new PagedList({
    async load(page) {
      const { id: userId } = signedIn;
      const fields = { page, num: PAGE_SIZE, roomTypeId, timeStamp: Date.now() };
      const rooms = await ask.get(ServiceUrl.GET_CLASSIFY, fields, rowsOf(AnchorEntity));
      const isHome = page === 1 && roomTypeId === undefined;
      if (isHome && rooms.ok) lastVisit.keep('lastRooms', AnchorEntity, rooms.value, userId);
      return rooms;
    },
    id: (room) => room.id,
    pageSize: PAGE_SIZE,
    keepsPlace: ({ playState }) => playState,
  });
}
