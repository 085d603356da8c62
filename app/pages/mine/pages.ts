// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import { type Page, lazyPage } from '../../routers/lazy_page';

export const WatchHistoryPage: Page = lazyPage(
  async () => (await import('./watch_history_page')).WatchHistoryPage,
);
export const MyCollectionPage: Page = lazyPage(
  async () => (await import('./my_collection_page')).MyCollectionPage,
);
export const DistributionPage: Page = lazyPage(
  async () => (await import('./distribution_page')).DistributionPage,
);
export const MemberListPage: Page = lazyPage(async () => (await import('./member_list_page')).MemberListPage);
