// The pages that only this feature and the user centre open; `routers/pages.ts` has those that others open too.
import type { Shop } from '../../model/shop';
import { type Page, lazyPage } from '../../routers/lazy_page';

export const ShopListPage: Page = lazyPage(async () => (await import('./shop_list_page')).ShopListPage);
export const ShopDetailPage: Page<{ shop: Shop; onExchange: () => void }> = lazyPage(
  async () => (await import('./shop_detail_page')).ShopDetailPage,
);
export const SilverRecordPage: Page = lazyPage(
  async () => (await import('./silver_record_page')).SilverRecordPage,
);
