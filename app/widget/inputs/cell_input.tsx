// Cells for a verification code, one character each, over one field that nobody sees.
import { clsx } from 'clsx';
import { type SyntheticEvent, useEffect, useRef, useState } from 'react';

interface Props {
  cellCount?: number;
  /** Gets the code each time a change completes it. */
  inputCompleteCallback?: (code: string) => void;
  /** Something has been typed; comes before the code. */
  onType?: () => void;
  autofocus?: boolean;
}

export function CellInputWidget(props: Props) {
  const { cellCount = 4, inputCompleteCallback, onType, autofocus = true } = props;
  const field = useRef<HTMLInputElement>(null);
  const [code, setCode] = useState('');

  useEffect(() => {
    // Scrolling there would tear at a page that is still sliding in.
    if (autofocus) field.current?.focus({ preventScroll: true });
  }, [autofocus]);

  // Cut here and not by the field, which would count the blanks around a pasted code.
  const type = (text: string) => {
    const typed = text.replace(/\s/g, '').slice(0, cellCount);
    if (typed === code) return;
    setCode(typed);
    onType?.();
    if (typed.length === cellCount) inputCompleteCallback?.(typed);
  };
  /** Nobody sees the cursor, so it stays behind the last character. */
  const keepCursorAtEnd = ({ currentTarget: input }: SyntheticEvent<HTMLInputElement>) => {
    const end = input.value.length;
    if (input.selectionStart === input.selectionEnd && input.selectionEnd !== end) {
      input.setSelectionRange(end, end);
    }
  };

  return (
    <div className="relative h-48">
      <input
        ref={field}
        className="peer absolute inset-0 bg-transparent bg-clip-text text-16 text-transparent caret-transparent selection:bg-transparent"
        type="text"
        inputMode="numeric"
        autoComplete="one-time-code"
        aria-label="验证码"
        value={code}
        onChange={(event) => type(event.target.value)}
        onSelect={keepCursorAtEnd}
      />
      <div className="pointer-events-none relative flex h-full" aria-hidden>
        {Array.from({ length: cellCount }, (_, index) => (
          <span key={index} className="flex flex-1 justify-center">
            <span
              className={clsx(
                'mx-4 flex size-48 shrink-0 items-center justify-center rounded-4 border border-[#bbc3cb] bg-[#f5f6f7] text-14 font-semibold text-[#1d2023]',
                index === code.length && 'in-[.peer:focus~*]:border-gold',
              )}
            >
              {code[index]}
            </span>
          </span>
        ))}
      </div>
    </div>
  );
}
