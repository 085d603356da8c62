// Pages are fetched when they are first opened, or ahead of time when the phone is idle.
import { type ComponentType, createElement, use } from 'react';

export type Page<P extends object = object> = ComponentType<P> & { preload: () => Promise<unknown> };

const failures = new Set<() => void>();

/** Pages that couldn't be fetched are fetched again at the next try. */
export function forgetFailedPages(): void {
  for (const forget of failures) forget();
  failures.clear();
}

export function lazyPage<P extends object>(load: () => Promise<ComponentType<P>>): Page<P> {
  let loading: Promise<ComponentType<P>> | null = null;

  function preload(): Promise<ComponentType<P>> {
    if (!loading) {
      const asked = load();
      loading = asked;
      asked.then(
        // So marked, `use` has the page at once and doesn't show a gap first.
        (page) => Object.assign(asked, { status: 'fulfilled', value: page }),
        () => failures.add(() => (loading = null)),
      );
    }
    return loading;
  }

  function LazyPage(props: P) {
    return createElement(use(preload()), props);
  }
  return Object.assign(LazyPage, { preload });
}
