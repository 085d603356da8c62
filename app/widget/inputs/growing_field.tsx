// A field for a few lines: it grows with them, then scrolls.
import { clsx } from 'clsx';
import { type TextareaHTMLAttributes, useLayoutEffect, useRef } from 'react';

interface Props extends TextareaHTMLAttributes<HTMLTextAreaElement> {
  value: string;
}

const PLACE =
  'col-start-1 row-start-1 max-h-100 min-w-0 py-8 text-14 leading-20 wrap-anywhere whitespace-pre-wrap';

/** Of `py-8`. */
const PADDING = 8;

/** A begun text goes on at its end. With the padding in sight, too, the first line would be cut. */
function showEnd(field: HTMLTextAreaElement | null): void {
  if (field) field.scrollTop = field.scrollHeight - field.clientHeight - PADDING;
}

export function GrowingField({ className, ...field }: Props) {
  const isNew = useRef(true);
  const area = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => showEnd(area.current), []);
  useLayoutEffect(() => {
    // Picked emoji go to the end, with the keyboard away or, on a laptop, the cursor behind them.
    const { current: element } = area;
    if (!element) return;
    const isCursorAtEnd = element.selectionEnd === element.value.length;
    if (isCursorAtEnd || element !== document.activeElement) showEnd(element);
  }, [field.value]);
  return (
    <span className="grid min-w-0 grow">
      {/* The same text gives the field its height. The blank makes an empty last line count. */}
      <i
        data-text={field.value}
        className={clsx(PLACE, 'invisible overflow-hidden not-italic after:content-[attr(data-text)_"_"]')}
      />
      <textarea
        rows={1}
        autoComplete="off"
        ref={area}
        // A new field's cursor stands before its text. Set any earlier, it would take the focus in WebKit.
        onFocus={({ target }) => {
          const { value, selectionEnd } = target;
          if (isNew.current && selectionEnd === 0) target.setSelectionRange(value.length, value.length);
          isNew.current = false;
        }}
        {...field}
        className={clsx(
          PLACE,
          'no-scrollbar h-0 min-h-full resize-none bg-transparent caret-gold placeholder:truncate',
          className,
        )}
      />
    </span>
  );
}
