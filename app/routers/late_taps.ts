// A slow phone handles a tap long after the finger was there. What it was meant for may have closed since, and then
// it must not reach what lies below.
import { pageStack } from './page_stack';

export function refuseLateTaps(stack: Pick<typeof pageStack, 'wasLeavingAt'> = pageStack): void {
  const weigh = (event: Event) => {
    if (event.isTrusted && stack.wasLeavingAt(event.timeStamp)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  window.addEventListener('click', weigh, { capture: true });
}
