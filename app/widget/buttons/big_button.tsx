// The main button of a page: golden, over the page's width.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { buttonGround } from './button_ground';

interface Props {
  children: ReactNode;
  onTap: () => void;
  /** `submit`: the keyboard's Enter taps it too. */
  type?: 'button' | 'submit';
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
  type = 'button',
  isEnabled = true,
  picture = 'common/bigbutton2',
  size = 'h-48 w-full text-17',
  className,
}: Props) {
  return (
    <button
      type={type}
      className={clsx(
        'shrink-0 rounded-8 font-semibold text-white',
        isEnabled && 'pressable',
        size,
        className,
      )}
      style={buttonGround(isEnabled ? picture : 'common/bigbutton2_forbid')}
      aria-disabled={!isEnabled}
      onClick={onTap}
    >
      {children}
    </button>
  );
}
