// The app's wide golden button.
import { buttonGround } from './button_ground';

interface Props {
  text: string;
  fontSize: number;
  /** Left out: as tall as the space allows. A number or a style sheet's length. */
  height?: number | string;
  minWidth?: number;
  onTap: () => void;
}

export function ButtonDefault({ text, fontSize, height = '100%', minWidth = 200, onTap }: Props) {
  return (
    <button
      className="pressable w-full rounded-8 font-bold text-white"
      style={{ height, minWidth, fontSize, ...buttonGround('common/button_default') }}
      onClick={onTap}
    >
      {text}
    </button>
  );
}
