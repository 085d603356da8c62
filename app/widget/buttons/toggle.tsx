// The switch at the end of a row.
import { clsx } from 'clsx';

interface Props {
  /** What a screen reader calls it. */
  label: string;
  isOn: boolean;
  onTap: () => void;
}

export function Toggle({ label, isOn, onTap }: Props) {
  return (
    <button
      role="switch"
      aria-checked={isOn}
      aria-label={label}
      className="-my-8 -mr-16 py-8 pr-16 pl-24"
      onClick={onTap}
    >
      <span
        className={clsx(
          'block h-26 w-46 rounded-full p-2 transition-colors duration-200',
          isOn ? 'bg-gold' : 'bg-[#cdd2d8]',
        )}
      >
        <i
          className={clsx(
            'block size-22 rounded-full bg-white shadow-[0_1px_3px_rgb(0_0_0/25%)] transition-transform duration-200',
            isOn && 'translate-x-20',
          )}
        />
      </span>
    </button>
  );
}
