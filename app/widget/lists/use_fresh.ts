// Asks again for what changes all the time, while `place` is in sight: on no tab beside, under no page, in no hidden app.
import { type RefObject, useEffect } from 'react';
import { isAppHidden } from '../../platform/app_visibility';
import { usePage } from '../../routers/page_context';
import { keepFresh } from '../../utils/keep_fresh';
import { useInView } from './use_in_view';

export function useFresh(
  place: RefObject<HTMLElement | null>,
  load: () => Promise<unknown>,
  interval?: number,
): void {
  const isInView = useInView(place);
  const page = usePage();
  useEffect(
    () => keepFresh(() => isInView() && !page.isCovered && !isAppHidden(), load, interval),
    [isInView, page, load, interval],
  );
}
