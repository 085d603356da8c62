// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { AnchorEntity } from '../../model/anchor_entity';
import { type Page, lazyPage } from '../../routers/lazy_page';

export const LiveFinishPage: Page<{ anchorEntity: AnchorEntity; wasOnAir: boolean }> = lazyPage(
  async () => (await import('./live_finish_page')).LiveFinishPage,
);

export const ApplySuccessPage: Page = lazyPage(
  async () => (await import('./apply_success_page')).ApplySuccessPage,
);
