// The app's wide golden button.
import { gold } from '../utils/gold';

interface Props {
  text: string;
  fontSize: number;
  /** Left out: as tall as the space allows. A number or a style sheet's length. */
  height?: number | string;
  onTap: () => void;
}

export function ButtonDefault({ text, fontSize, height = '100%', onTap }: Props) {
  return (
    <button
      className="pressable w-full min-w-200 bg-size-[100%_100%] font-bold text-white"
      style={{ height, fontSize, backgroundImage: `url(${gold('common/button_default')})` }}
      onClick={onTap}
    >
      {text}
    </button>
  );
}
