// A menu or keypad over a part of a sheet, which is no page of its own. A tap beside it closes it.
import { clsx } from 'clsx';
import { type ReactNode, useEffect, useRef } from 'react';
import { usePage } from '../../routers/page_context';

interface Props {
  /** Without any it is closed. */
  children: ReactNode;
  close: () => void;
  /** What it covers. */
  className: string;
  /** Where it stands there. */
  place: string;
}

export function PanelPopup({ children, close, className, place }: Props) {
  const page = usePage();
  const isOpen = Boolean(children);
  /** Who taps beside it knows what lies there. */
  const isBeside = useRef(false);
  useEffect(() => {
    if (!isOpen) return;
    isBeside.current = false;
    page.cameAt = performance.now();
    return () => {
      if (!isBeside.current) page.cameAt = performance.now();
    };
  }, [isOpen, page]);
  if (!isOpen) return null;
  return (
    <div
      className={clsx('absolute', className)}
      onClick={() => {
        isBeside.current = true;
        close();
      }}
    >
      <div
        className={clsx('absolute animate-[fade-in_.12s]', place)}
        onClick={(event) => event.stopPropagation()}
      >
        {children}
      </div>
    </div>
  );
}
