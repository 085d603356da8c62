// The keypad on which amounts are typed in a live room, and what its keys do to the text of the amount.
import { clsx } from 'clsx';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';

const BACKSPACE = '回退';
const CONFIRM = '确认';
const KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', BACKSPACE, '0', CONFIRM];

const BORDERS: Readonly<Record<number, string>> = {
  0: 'border-r-[0.5px] border-b-[0.5px]',
  2: 'border-b-[0.5px] border-l-[0.5px]',
  9: 'border-t-[0.5px] border-r-[0.5px]',
  11: 'border-t-[0.5px] border-l-[0.5px]',
};

/** The lines around a key, by its place: a corner has only its inner two. */
function getBorder(index: number): string {
  return BORDERS[index] ?? 'border-[0.5px]';
}

/** The text after a key: digits past the longest amount change nothing, and an empty amount is "0". */
export function typeKey(text: string, key: string, longest: number): string {
  if (key === BACKSPACE) return text.length <= 1 ? '0' : text.slice(0, -1);
  if (text === '0') return key;
  return text.length < longest ? text + key : text;
}

interface Props {
  text: string;
  longest: number;
  onType: (text: string) => void;
  onConfirm: () => void;
}

export function NumberKeypad({ text, longest, onType, onConfirm }: Props) {
  // The first digit begins a new amount: what stood there was a preset, or an earlier wish.
  const [isTyping, setTyping] = useState(false);
  const press = (key: string) => {
    setTyping(true);
    onType(typeKey(isTyping || key === BACKSPACE ? text : '0', key, longest));
  };
  // Who has keys types on them.
  const pad = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const sheet = pad.current?.closest('section');
    pad.current?.focus({ preventScroll: true, focusVisible: false });
    return () => sheet?.focus({ preventScroll: true, focusVisible: false });
  }, []);
  const type = (event: KeyboardEvent) => {
    const key = { Backspace: BACKSPACE, Enter: CONFIRM }[event.key] ?? event.key;
    // On one of the buttons, Enter presses that.
    if (!KEYS.includes(key) || (key === CONFIRM && event.target !== pad.current)) return;
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    event.preventDefault();
    if (key === CONFIRM) onConfirm();
    else press(key);
  };
  return (
    <div
      ref={pad}
      tabIndex={-1}
      onKeyDown={type}
      // A click on one of its buttons leaves the keys where they are.
      onMouseDown={(event) => event.preventDefault()}
      role="group"
      aria-label="数字键盘"
      className="grid w-180 grid-cols-3 overflow-hidden rounded-4 bg-white text-14 text-slate shadow-[0_2px_12px_rgb(0_0_0/25%)]"
    >
      {KEYS.map((key, index) => (
        <button
          key={key}
          className={clsx(
            'flex aspect-[1.5] items-center justify-center border-paper active:bg-line',
            getBorder(index),
          )}
          onClick={() => (key === CONFIRM ? onConfirm() : press(key))}
        >
          {key}
        </button>
      ))}
    </div>
  );
}
