// A page that is seen on its side, in full screen.
import { reaction } from 'mobx';
import { lieDown } from '../platform/landscape';
import type { PageEntry } from '../routers/page_stack';
import { ForbidShotUtil } from './forbid_shot_util';

/** Until the answer is called. */
export function fillScreen(page: PageEntry): () => void {
  let standUp = () => {};
  // What opens over it, signing in for one, is made for an upright phone.
  const stopWatching = reaction(
    () => page.isCovered,
    (isCovered) => {
      if (isCovered) standUp();
      else standUp = lieDown(page.close);
    },
    { fireImmediately: true },
  );
  ForbidShotUtil.initForbid(page);
  return () => {
    stopWatching();
    standUp();
    ForbidShotUtil.disposeForbid(page);
  };
}
