// What a component knows about the stack entry that it stands in, and how it gets its state.
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import type { PageEntry } from './page_stack';

export const PageContext = createContext<PageEntry | null>(null);

/** The page, sheet or dialog around this component: to close it, or to know whether it is covered. */
export function usePage(): PageEntry {
  const page = useContext(PageContext);
  if (!page) throw new Error('not on the page stack');
  return page;
}

/** Lets `take` have the presses of Back for as long as this component is there; false leaves them to the page. */
export function useBack(take: () => boolean): void {
  const page = usePage();
  useEffect(() => {
    page.onBack = take;
    return () => void (page.onBack = null);
  }, [page, take]);
}

interface PageState {
  /** Starts requests, timers and subscriptions. */
  initState?(): void;
  /** Ends every one of them. */
  dispose?(): void;
}

/** Makes a screen's state, and starts and ends it exactly once a showing. */
export function usePageState<S extends PageState>(make: (page: PageEntry) => S): S {
  const page = usePage();
  const [state] = useState(() => make(page));
  const life = useRef({ isStarted: false, isMounted: false });
  useEffect(() => {
    const { current } = life;
    current.isMounted = true;
    if (!current.isStarted) {
      current.isStarted = true;
      state.initState?.();
    }
    return () => {
      current.isMounted = false;
      // While developing, React takes every component away once and puts it back at once.
      queueMicrotask(() => {
        if (current.isMounted || !current.isStarted) return;
        current.isStarted = false;
        state.dispose?.();
      });
    };
  }, [state]);
  return state;
}
