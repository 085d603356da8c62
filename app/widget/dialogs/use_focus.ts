// Dialogs and sheets take the focus when they open, so that the keyboard goes on inside them,
// and give it back when they close.
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { isTextField } from '../../platform/keyboard';

export function useFocus<E extends HTMLElement>(): RefObject<E | null> {
  const element = useRef<E>(null);
  // Later effects would find the page below without its focus.
  useLayoutEffect(() => {
    const before = document.activeElement;
    element.current?.focus({ preventScroll: true });
    return () => {
      if (!(before instanceof HTMLElement) || !before.isConnected) return;
      // What was opened from here has the focus by now.
      if (!before.closest('[data-top]')) return;
      // That would bring up the phone's keyboard again.
      if (!isTextField(before)) before.focus({ preventScroll: true });
    };
  }, []);
  return element;
}
