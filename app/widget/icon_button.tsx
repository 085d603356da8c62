// A picture to tap on.
import { gold } from '../utils/gold';

interface Props {
  /** Of the app's pictures. */
  icon: string;
  /** What a screen reader calls it. */
  label: string;
  size: string;
  onClick?: () => void;
  isPressed?: boolean;
}

export function IconButton({ icon, label, size, onClick, isPressed }: Props) {
  return (
    <button className="pressable shrink-0" aria-label={label} aria-pressed={isPressed} onClick={onClick}>
      <img src={gold(icon)} alt="" className={size} />
    </button>
  );
}
