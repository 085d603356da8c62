// Who gets a sideways swipe when parts that can be swiped lie in one another: the innermost.
import type { UseEmblaCarouselType } from 'embla-carousel-react';

/** For the `watchDrag` option: false when something further in will take the swipe. */
export function isOwnSwipe(carousel: NonNullable<UseEmblaCarouselType[1]>, event: Event): boolean {
  const root = carousel.rootNode();
  let element = event.target instanceof Element ? event.target : null;
  while (element && element !== root) {
    if (element.hasAttribute('data-swiped') || scrolls(element, 'x')) return false;
    element = element.parentElement;
  }
  return true;
}

export function scrolls(element: Element, axis: 'x' | 'y'): boolean {
  const rest =
    axis === 'x' ? element.scrollWidth - element.clientWidth : element.scrollHeight - element.clientHeight;
  if (rest <= 1) return false;
  const { overflowX, overflowY } = getComputedStyle(element);
  return /auto|scroll/.test(axis === 'x' ? overflowX : overflowY);
}
