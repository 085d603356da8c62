// Who gets a sideways swipe when parts that can be swiped lie in one another: the innermost.
import type { UseEmblaCarouselType } from 'embla-carousel-react';

/** For the `watchDrag` option: false when something further in will take the swipe. */
export function isOwnSwipe(carousel: NonNullable<UseEmblaCarouselType[1]>, event: Event): boolean {
  const root = carousel.rootNode();
  let element = event.target instanceof Element ? event.target : null;
  while (element && element !== root) {
    if (element.hasAttribute('data-swiped') || scrollsSideways(element)) return false;
    element = element.parentElement;
  }
  return true;
}

function scrollsSideways(element: Element): boolean {
  return (
    element.scrollWidth > element.clientWidth + 1 && /auto|scroll/.test(getComputedStyle(element).overflowX)
  );
}
