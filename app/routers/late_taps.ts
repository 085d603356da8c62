// A slow phone handles a tap long after the finger was there. What it was meant for may have closed since, and then
// it must not reach what lies below.
import { pageStack } from './page_stack';

export function refuseLateTaps(): void {
  const weigh = (event: Event) => {
    if (event.isTrusted && pageStack.wasLeavingAt(event.timeStamp)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  window.addEventListener('click', weigh, { capture: true });
}
