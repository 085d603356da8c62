// The pages that only this feature and the user centre open; `routers/pages.ts` has those that others open too.
import { type Page, lazyPage } from '../../routers/lazy_page';

export const RechargePage: Page = lazyPage(async () => (await import('./recharge_page')).RechargePage);
export const MyConsumeHistoryPage: Page = lazyPage(
  async () => (await import('./my_consume_history_page')).MyConsumeHistoryPage,
);
export const ConsumeDetailPage: Page<{ id: string }> = lazyPage(
  async () => (await import('./consume_detail_page')).ConsumeDetailPage,
);
export const MyProphesyPage: Page = lazyPage(async () => (await import('./my_prophesy_page')).MyProphesyPage);
