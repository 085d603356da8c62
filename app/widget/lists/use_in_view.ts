// Whether an element lies within the screen, for observers: not beside it like a swiped tab, nor scrolled away.
// What covers it doesn't count; that the page knows.
import { observable, runInAction } from 'mobx';
import { type RefObject, useEffect, useState } from 'react';

/** Lying against the edge of the screen isn't enough. */
const THRESHOLD = 0.01;

export function useInView(element: RefObject<HTMLElement | null>): () => boolean {
  const [view] = useState(() => observable.box(false));
  useEffect(() => {
    if (!element.current) return;
    const look = (entries: IntersectionObserverEntry[]) =>
      runInAction(() => view.set((entries.at(-1)?.intersectionRatio ?? 0) >= THRESHOLD));
    const observer = new IntersectionObserver(look, { threshold: THRESHOLD });
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element, view]);
  const [isInView] = useState(() => () => view.get());
  return isInView;
}
