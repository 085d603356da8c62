// A wheel of labels; the one in the middle is chosen. Turned by finger, mouse, wheel or keys.
import { clsx } from 'clsx';
import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef } from 'react';

const ROW = 36;
const ROWS_IN_SIGHT = 5;

interface Props {
  labels: readonly string[];
  index: number;
  onChange: (index: number) => void;
  name: string;
}

export function Wheel({ labels, index, onChange, name }: Props) {
  const scroller = useRef<HTMLDivElement>(null);
  const hold = useRef<{ y: number; top: number; hasMoved: boolean } | null>(null);
  const first = useRef(index);

  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = first.current * ROW;
  }, []);

  const turnTo = (row: number) => {
    const target = Math.min(labels.length - 1, Math.max(0, row));
    scroller.current?.scrollTo({ top: target * ROW, behavior: 'smooth' });
  };
  const readPosition = () => {
    const row = Math.round((scroller.current?.scrollTop ?? 0) / ROW);
    if (row !== index && row >= 0 && row < labels.length) onChange(row);
  };
  const pressKey = (event: KeyboardEvent) => {
    const steps = { ArrowUp: -1, ArrowDown: 1, PageUp: -5, PageDown: 5 }[event.key];
    if (!steps) return;
    event.preventDefault();
    // At once, so that held keys don't wait for one another.
    const target = Math.min(labels.length - 1, Math.max(0, index + steps));
    scroller.current?.scrollTo({ top: target * ROW });
    onChange(target);
  };

  // Fingers scroll by themselves; a mouse has to be followed.
  const grab = (event: PointerEvent<HTMLElement>) => {
    if (event.pointerType !== 'mouse' || event.button !== 0) return;
    hold.current = { y: event.clientY, top: event.currentTarget.scrollTop, hasMoved: false };
  };
  const drag = (event: PointerEvent<HTMLElement>) => {
    const { current } = hold;
    if (!current) return;
    const distance = current.y - event.clientY;
    if (!current.hasMoved && Math.abs(distance) < 4) return;
    if (!current.hasMoved) event.currentTarget.setPointerCapture(event.pointerId);
    current.hasMoved = true;
    event.currentTarget.style.scrollSnapType = 'none';
    event.currentTarget.scrollTop = current.top + distance;
  };
  const release = (event: PointerEvent<HTMLElement>) => {
    const wasDragged = hold.current?.hasMoved;
    hold.current = null;
    event.currentTarget.style.scrollSnapType = '';
    if (wasDragged) turnTo(index);
  };

  return (
    <div
      ref={scroller}
      className="no-scrollbar relative flex-1 snap-y snap-mandatory overflow-x-hidden overflow-y-auto overscroll-contain"
      style={{ height: ROW * ROWS_IN_SIGHT, paddingBlock: (ROW * (ROWS_IN_SIGHT - 1)) / 2 }}
      role="spinbutton"
      tabIndex={0}
      aria-label={name}
      aria-valuenow={index}
      aria-valuetext={labels[index]}
      onScroll={readPosition}
      onKeyDown={pressKey}
      onPointerDown={grab}
      onPointerMove={drag}
      onPointerUp={release}
      onPointerCancel={release}
    >
      {labels.map((label, row) => (
        <div
          key={label}
          className={clsx(
            'flex snap-center items-center justify-center text-18 text-[#000046] transition-[transform,opacity] duration-150',
            row === index ? 'scale-120' : 'opacity-40',
          )}
          style={{ height: ROW }}
          onClick={() => turnTo(row)}
        >
          {label}
        </div>
      ))}
    </div>
  );
}
