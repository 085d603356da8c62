// Where the keyboard goes on: sheets and dialogs take the focus as soon as their content is there, and what they
// covered gets it back where it was.
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { hasOwnKeys, hideKeyboard, isTextField } from '../platform/keyboard';
import type { PageEntry } from './page_stack';

/** Of the frame around an entry: keeps what had the focus in it while something else lies on top. */
export function useKeptFocus(frame: RefObject<HTMLElement | null>, { isTop }: PageEntry): void {
  const left = useRef<{ element: HTMLElement; focusVisible: boolean }>(null);
  // Later effects would find the focus in what has come on top.
  useLayoutEffect(() => {
    const { activeElement: element } = document;
    const isInside = element instanceof HTMLElement && frame.current?.contains(element);
    if (!isTop) {
      left.current = isInside ? { element, focusVisible: element.matches(':focus-visible') } : null;
      if (isInside) hideKeyboard();
    } else if (!isInside && left.current) {
      const { element: before, focusVisible } = left.current;
      // That would bring up a phone's keyboard again.
      if (hasOwnKeys() || !isTextField(before)) before.focus({ preventScroll: true, focusVisible });
    }
  }, [frame, isTop]);
}

/** Stands beside the content of a sheet or dialog, which may have focused a field of its own by then. */
export function TakeFocus({ entry, place }: { entry: PageEntry; place: RefObject<HTMLElement | null> }) {
  // In an earlier one the place, which stands around this, isn't known yet.
  useEffect(() => {
    const content = place.current?.firstElementChild;
    if (!(content instanceof HTMLElement) || content.contains(document.activeElement) || !entry.isTop) return;
    content.tabIndex = -1;
    content.focus({ preventScroll: true });
  }, [entry, place]);
  return null;
}
