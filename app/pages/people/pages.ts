// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { PersonProps } from './person_page_widget';
import { type Page, lazyPage } from '../../routers/lazy_page';

export const PersonPageWidget: Page<PersonProps> = lazyPage(
  async () => (await import('./person_page_widget')).PersonPageWidget,
);
