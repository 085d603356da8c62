// Whether an element lies within the screen, for observers: not beside it like a swiped tab, nor scrolled away.
// Under another page it stays as it was: that it is covered, its own page knows.
import { observable, reaction, runInAction } from 'mobx';
import { type RefObject, useEffect, useState } from 'react';
import { usePage } from '../../routers/page_context';

/** Lying against the edge of the screen isn't enough. */
const THRESHOLD = 0.01;

export function useInView(element: RefObject<HTMLElement | null>): () => boolean {
  const page = usePage();
  const [view] = useState(() => observable.box(false));
  useEffect(() => {
    const { current } = element;
    if (!current) return;
    const look = (entries: IntersectionObserverEntry[]) =>
      runInAction(() => view.set((entries.at(-1)?.intersectionRatio ?? 0) >= THRESHOLD));
    const observer = new IntersectionObserver(look, { threshold: THRESHOLD });
    const stopWatching = reaction(
      () => page.isCovered,
      (isCovered) => (isCovered ? observer.disconnect() : observer.observe(current)),
      { fireImmediately: true },
    );
    return () => {
      stopWatching();
      observer.disconnect();
    };
  }, [element, page, view]);
  const [isInView] = useState(() => () => view.get());
  return isInView;
}
