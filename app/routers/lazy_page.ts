// Pages are fetched when they are first opened, or ahead of time when the phone is idle.
import { type ComponentType, createElement, use } from 'react';

export type Page<P extends object = object> = ComponentType<P> & {
  preload: () => Promise<unknown>;
  isPublic?: boolean;
};

const failures = new Set<() => void>();

/** Pages that couldn't be fetched are fetched again at the next try. */
export function forgetFailedPages(): void {
  for (const forget of failures) forget();
  failures.clear();
}

export function lazyPage<P extends object>(load: () => Promise<ComponentType<P>>): Page<P> {
  let loading: Promise<ComponentType<P>> | null = null;
  let isAwaited = false;

  function preload(): Promise<ComponentType<P>> {
    if (!loading) {
      const asked = load();
      loading = asked;
      asked.then(
        // So marked, `use` has the page at once and doesn't show a gap first.
        (page) => Object.assign(asked, { status: 'fulfilled', value: page }),
        () => {
          const forget = () => {
            loading = null;
            isAwaited = false;
          };
          // On screen the failure has to last until it is shown: React would ask without end.
          if (isAwaited) failures.add(forget);
          else forget();
        },
      );
    }
    return loading;
  }

  function LazyPage(props: P) {
    isAwaited = true;
    return createElement(use(preload()), props);
  }
  return Object.assign(LazyPage, { preload });
}

/**
 * One that stays open when its user has gone: it is the same for everybody, but for what it reads anew for the next one.
 * All others close.
 */
export function publicPage<P extends object>(load: () => Promise<ComponentType<P>>): Page<P> {
  return Object.assign(lazyPage(load), { isPublic: true });
}
