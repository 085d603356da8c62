// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { Anchor } from '../../model/game_model';
import { type Page, lazyPage } from '../../routers/lazy_page';

export const AnchorsSheet: Page<{ anchors: readonly Anchor[] }> = lazyPage(
  async () => (await import('./game_anchors_dialog')).AnchorsSheet,
);
