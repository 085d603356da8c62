// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import { type Page, lazyPage } from '../../routers/lazy_page';

export const HomeLivingRoomRecommendPage: Page = lazyPage(
  async () => (await import('./home_living_room_recommend_page')).HomeLivingRoomRecommendPage,
);

export const AnchorListPage: Page = lazyPage(async () => (await import('./anchor_list_page')).AnchorListPage);

export const LivingRoomListPage: Page<{ roomTypeId: number }> = lazyPage(
  async () => (await import('./living_room_list_page')).LivingRoomListPage,
);
