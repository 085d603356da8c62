// Closes full-screen players while the screen is recorded. In a browser it never acts, since browsers don't
// tell; a shell around the app that does can hand in its own `ScreenCapture`.
import { type ScreenCapture, screenCapture } from '../platform/screen_capture';
import type { PageEntry } from '../routers/page_stack';

const guards = new Map<PageEntry, () => void>();

export const ForbidShotUtil = {
  initForbid(page: PageEntry, capture: ScreenCapture = screenCapture): void {
    ForbidShotUtil.disposeForbid(page);
    guards.set(
      page,
      capture.watch((isCaptured) => {
        if (isCaptured) page.close();
      }),
    );
  },

  disposeForbid(page: PageEntry): void {
    guards.get(page)?.();
    guards.delete(page);
  },
};
