// A menu or keypad over a part of a sheet, which is no page of its own. A tap beside it closes it.
import { clsx } from 'clsx';
import { type CSSProperties, type MouseEvent, type ReactNode, useEffect, useState } from 'react';
import { SLOW_DOUBLE_TAP } from '../../routers/late_taps';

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
  const isOpen = Boolean(children);
  /** Where a tap has closed it, the second one of a double tap must press nothing that lies below. */
  const [tap, setTap] = useState<CSSProperties>();
  useEffect(() => {
    if (isOpen) return;
    const timer = setTimeout(() => setTap(undefined), SLOW_DOUBLE_TAP);
    return () => clearTimeout(timer);
  }, [isOpen]);
  const note = ({ currentTarget, clientX, clientY }: MouseEvent) => {
    const covered = currentTarget.parentElement?.getBoundingClientRect();
    if (covered) setTap({ left: clientX - covered.left, top: clientY - covered.top });
  };
  const closeBeside = () => {
    setTap(undefined);
    close();
  };
  if (!isOpen) {
    return (
      <div className={clsx('pointer-events-none absolute', className)}>
        {tap && (
          <i className="pointer-events-auto absolute size-40 -translate-1/2 rounded-full" style={tap} />
        )}
      </div>
    );
  }
  return (
    <div className={clsx('absolute', className)} onClick={closeBeside}>
      <div
        className={clsx('absolute animate-[fade-in_.12s]', place)}
        onClickCapture={note}
        onClick={(event) => event.stopPropagation()}
      >
        {children}
      </div>
    </div>
  );
}
