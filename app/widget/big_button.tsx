// The main button of a page: golden, over the page's width.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { gold } from '../utils/gold';

interface Props {
  children: ReactNode;
  onTap: () => void;
  isEnabled?: boolean;
  /** Another ground, by its name for `gold`. */
  picture?: string;
  /** Of the button and its text. */
  size?: string;
  className?: string;
}

export function BigButton({
  children,
  onTap,
  isEnabled = true,
  picture = 'common/bigbutton2',
  size = 'h-48 w-full text-17',
  className,
}: Props) {
  return (
    <button
      type="button"
      className={clsx(
        'shrink-0 bg-size-[100%_100%] font-semibold text-white',
        isEnabled && 'pressable',
        size,
        className,
      )}
      style={{ backgroundImage: `url(${gold(isEnabled ? picture : 'common/bigbutton2_forbid')})` }}
      aria-disabled={!isEnabled}
      onClick={onTap}
    >
      {children}
    </button>
  );
}
