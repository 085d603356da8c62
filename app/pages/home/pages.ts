// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import { type Page, publicPage } from '../../routers/lazy_page';

export const HomeLivingRoomRecommendPage: Page = publicPage(
  async () => (await import('./home_living_room_recommend_page')).HomeLivingRoomRecommendPage,
);

export const AnchorListPage: Page = publicPage(
  async () => (await import('./anchor_list_page')).AnchorListPage,
);

export const LivingRoomListPage: Page<{ roomTypeId: number }> = publicPage(
  async () => (await import('./living_room_list_page')).LivingRoomListPage,
);
