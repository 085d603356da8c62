// An element that disappears under a finger takes the rest of the touch with it: browsers tell that element alone.
// What follows the finger from further out, such as a carousel or a list that is drawn down, still has to learn of it.

export function handOnLostTouches(): void {
  const surroundings = new WeakMap<EventTarget, EventTarget[]>();
  const handOn = (event: Event) => {
    const { target } = event;
    if (!(event instanceof TouchEvent && target instanceof Element) || target.isConnected) return;
    const heir = surroundings.get(target)?.find((each) => each instanceof Element && each.isConnected);
    const { type, touches, targetTouches, changedTouches } = event;
    heir?.dispatchEvent(
      new TouchEvent(type, {
        bubbles: true,
        cancelable: true,
        touches: [...touches],
        targetTouches: [...targetTouches],
        changedTouches: [...changedTouches],
      }),
    );
  };
  const follow = (event: TouchEvent) => {
    if (!event.target) return;
    surroundings.set(event.target, event.composedPath());
    // However often an element is touched, it has this listener once.
    for (const type of ['touchmove', 'touchend', 'touchcancel'])
      event.target.addEventListener(type, handOn, { passive: true });
  };
  window.addEventListener('touchstart', follow, { capture: true, passive: true });
}
