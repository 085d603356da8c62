// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import { type Page, lazyPage } from '../../routers/lazy_page';
import type { Finished } from './live_finish_page';

export const LiveFinishPage: Page<Finished> = lazyPage(
  async () => (await import('./live_finish_page')).LiveFinishPage,
);

export const ApplySuccessPage: Page = lazyPage(
  async () => (await import('./apply_success_page')).ApplySuccessPage,
);
