// A text field that was left leaves its cursor in the page. Unseen as it is, browsers look for its place again before
// every picture they draw, which takes a slow phone 10 ms each time.
import { isTextField } from './keyboard';

export function removeLeftCaret(): void {
  document.addEventListener('focusout', () =>
    // By then the next field has the focus.
    setTimeout(() => {
      const selection = getSelection();
      if (selection?.type === 'Caret' && !isTextField(document.activeElement)) selection.removeAllRanges();
    }),
  );
}
