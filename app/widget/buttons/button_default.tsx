// The app's wide golden button.
import { buttonGround } from './button_ground';

interface Props {
  text: string;
  fontSize: number;
  /** Left out: as tall as the space allows. A number or a style sheet's length. */
  height?: number | string;
  minWidth?: number;
  isDisabled?: boolean;
  onTap: () => void;
}

export function ButtonDefault({
  text,
  fontSize,
  height = '100%',
  minWidth = 200,
  isDisabled = false,
  onTap,
}: Props) {
  return (
    <button
      className="pressable w-full rounded-8 font-bold text-white disabled:opacity-50"
      disabled={isDisabled}
      style={{ height, minWidth, fontSize, ...buttonGround('common/button_default') }}
      onClick={onTap}
    >
      {text}
    </button>
  );
}
