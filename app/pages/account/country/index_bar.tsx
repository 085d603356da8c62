// The letters at the edge of a long list: a finger on one, or drawn over them, takes the list there.
import { clsx } from 'clsx';
import { type PointerEvent, useRef, useState } from 'react';
import { LETTERS } from './countries';

const NONE = -1;

export function IndexBar({ onSelect }: { onSelect: (index: number) => void }) {
  const letters = useRef<HTMLDivElement>(null);
  const [current, setCurrent] = useState(NONE);

  function select({ clientY }: PointerEvent) {
    if (!letters.current) return;
    const { top, height } = letters.current.getBoundingClientRect();
    const index = Math.floor(((clientY - top) / height) * LETTERS.length);
    const touched = Math.min(Math.max(index, 0), LETTERS.length - 1);
    if (touched === current) return;
    setCurrent(touched);
    onSelect(touched);
  }

  return (
    <div
      aria-hidden
      className="pointer-events-none absolute right-0 flex h-[min(480px,100%)]"
      style={{ top: 'clamp(0px, (100dvh - 480px) / 4, 100% - 480px)' }}
    >
      <div className="relative my-10 w-70">
        {current !== NONE && (
          <span
            className="absolute right-16 flex size-50 -translate-y-1/2 items-center justify-center rounded-full bg-[#c9ced6] text-24 font-semibold text-white"
            style={{ top: `${((current + 0.5) / LETTERS.length) * 100}%` }}
          >
            {LETTERS[current]}
          </span>
        )}
      </div>
      <div
        className={clsx(
          'pointer-events-auto flex w-28 touch-none flex-col rounded-l-8 py-10 text-11 text-slate',
          current === NONE ? 'bg-[#f2f4f7]' : 'bg-[#e3e6eb]',
        )}
        onPointerDown={(event) => {
          event.currentTarget.setPointerCapture(event.pointerId);
          select(event);
        }}
        onPointerMove={(event) => current !== NONE && select(event)}
        onPointerUp={() => setCurrent(NONE)}
        onPointerCancel={() => setCurrent(NONE)}
      >
        <div ref={letters} className="flex min-h-0 grow flex-col">
          {LETTERS.map((letter) => (
            <span key={letter} className="flex min-h-0 flex-1 items-center justify-center leading-none">
              {letter}
            </span>
          ))}
        </div>
      </div>
    </div>
  );
}
