// The one way to open a live room.
import type { AnchorEntity } from '../model/anchor_entity';
import { CustomRoute, type PageEntry, pageStack } from '../routers/page_stack';
import { LivingRoomVerticalPage, LivingRoomWithProphesyPage } from '../routers/pages';

/** Rooms of this layout have tabs and predictions; phone broadcasts and all others are portrait. */
const TABBED_LAYOUT = 1;

export function isTabbedRoom(room: AnchorEntity): boolean {
  return room.layout === TABBED_LAYOUT;
}

export const StartPage = {
  startLiveRoom(anchor: AnchorEntity): PageEntry {
    const room = isTabbedRoom(anchor) ? LivingRoomWithProphesyPage : LivingRoomVerticalPage;
    return pageStack.push(CustomRoute(room, { anchor }));
  },

  /** Fetches the rooms' code ahead, so that a tap shows a picture at once. */
  preload(): void {
    for (const room of [LivingRoomWithProphesyPage, LivingRoomVerticalPage]) void room.preload();
  },
};
