// The one way to open a live room.
import { when } from 'mobx';
import { Constant } from '../constant/constant';
import { type Answer, ask } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { AnchorEntity } from '../model/anchor_entity';
import { CustomRoute, type PageEntry, pageStack } from '../routers/page_stack';
import { LivingRoomVerticalPage, LivingRoomWithProphesyPage } from '../routers/pages';
import { showLoading } from '../routers/waiting';
import { ToastUtil } from './toast_util';

/** Rooms of this layout have tabs and predictions; phone broadcasts and all others are portrait. */
const TABBED_LAYOUT = 1;

export function isTabbedRoom(room: AnchorEntity): boolean {
  return room.layout === TABBED_LAYOUT;
}

/** Which room each of them shows. */
const rooms = new WeakMap<PageEntry, string>();

export const StartPage = {
  startLiveRoom(anchor: AnchorEntity): PageEntry {
    const room = isTabbedRoom(anchor) ? LivingRoomWithProphesyPage : LivingRoomVerticalPage;
    const page = pageStack.push(CustomRoute(room, { anchor }));
    rooms.set(page, anchor.id);
    return page;
  },

  /**
   * Of a room of which only the id is known. The sheet that asked for it closes as the room opens. Whoever is in that
   * room already stays there.
   */
  async openRoom(roomId: string, sheet?: PageEntry): Promise<void> {
    const { topPage } = pageStack;
    if (topPage && rooms.get(topPage) === roomId) {
      sheet?.close();
      return;
    }
    await openFetched(
      () => ask.get(ServiceUrl.GET_LIVE, { roomId }, AnchorEntity.fromJson),
      (room) => {
        sheet?.close();
        StartPage.startLiveRoom(room);
      },
    );
  },

  /** Fetches the rooms' code ahead, so that a tap shows a picture at once. */
  preload(): void {
    for (const room of [LivingRoomWithProphesyPage, LivingRoomVerticalPage]) void room.preload();
  },
};

let loading: PageEntry | null = null;

/**
 * Shows that a page's record is on its way, then opens the page, unless the user has gone elsewhere. Whoever is asked to
 * sign in meanwhile hasn't; these pages are for everybody, so it doesn't matter who does, or whether.
 */
export async function openFetched<T>(ask: () => Promise<Answer<T>>, open: (value: T) => void): Promise<void> {
  if (loading?.isTop) return;
  const own = (loading = showLoading());
  own.owner = '';
  const answer = await ask();
  await when(() => own.isTop || !Constant.openLogin);
  const isAwaited = own.isTop;
  own.close();
  if (!isAwaited) return;
  if (answer.ok) open(answer.value);
  else ToastUtil.show(answer.message);
}
