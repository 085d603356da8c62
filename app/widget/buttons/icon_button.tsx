// A picture to tap on.
import { ownPicture } from '../../utils/pictures';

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
      <img src={ownPicture(icon)} alt="" className={size} />
    </button>
  );
}
