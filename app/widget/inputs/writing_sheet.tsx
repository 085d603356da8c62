// A row to write in that comes up over the page, with the keyboard or the emoji; a tap beside it closes it.
import { useEffect, useRef, useState } from 'react';
import { NO_KEYBOARD, hasOwnKeys, isTextField, riseOver, watchKeyboard } from '../../platform/keyboard';
import { isTurned } from '../../platform/landscape';
import { usePage } from '../../routers/page_context';
import { WritingBar, type WritingBarProps } from './writing_bar';

interface Props extends Omit<WritingBarProps, 'hasEmoji' | 'onEmoji'> {
  /** Opens with the emoji instead of the keyboard. */
  startsWithEmoji?: boolean;
  isBlack?: boolean;
}

export function WritingSheet({ startsWithEmoji = false, isBlack = false, ...bar }: Props) {
  const page = usePage();
  const sheet = useRef<HTMLDivElement>(null);
  const isBeside = useRef(false);
  const [hasEmoji, setEmoji] = useState(startsWithEmoji);
  const [keyboard, setKeyboard] = useState(NO_KEYBOARD);
  // On an app that is drawn turned the keyboard comes from the right.
  const edge = isTurned() ? 'right' : 'bottom';

  useEffect(() => watchKeyboard(setKeyboard), []);
  useEffect(() => {
    const field = sheet.current?.querySelector('textarea');
    if (hasEmoji && !hasOwnKeys()) field?.blur();
    else field?.focus({ preventScroll: true });
  }, [hasEmoji]);

  return (
    <div
      className="relative h-full"
      data-look={isBlack ? 'night' : 'day'}
      onMouseDown={(event) => {
        // The second tap of a double tap that has opened it may come down anywhere.
        if (!isTextField(event.target)) event.preventDefault();
        // Text is selected with a mouse that may be let go beside the row.
        isBeside.current = event.target === event.currentTarget;
      }}
      onClick={() => isBeside.current && page.dismiss()}
    >
      <div
        ref={sheet}
        className="absolute inset-x-0 bottom-0 animate-[slide-in-up_.2s_var(--ease-page)] bg-white pb-safe sideways:px-safe night:bg-night"
        style={hasEmoji && !hasOwnKeys() ? undefined : { [edge]: riseOver(keyboard, edge) }}
        onClick={(event) => event.stopPropagation()}
      >
        <WritingBar {...bar} hasEmoji={hasEmoji} onEmoji={setEmoji} />
      </div>
    </div>
  );
}
