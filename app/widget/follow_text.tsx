// The looks of a follow button. The row that shows it takes the tap.
import { clsx } from 'clsx';
import { gold } from '../utils/gold';

interface Props {
  isFollow: boolean | null;
  width: number;
  height: number;
}

export function FollowText({ isFollow, width, height }: Props) {
  return (
    <span
      className={clsx(
        'inline-flex shrink-0 items-center justify-center rounded-4 bg-size-[100%_100%] text-12',
        isFollow ? 'text-gold' : 'text-white',
      )}
      style={{
        width,
        height,
        backgroundImage: `url(${gold(isFollow ? 'common/button_selected' : 'common/button_default')})`,
      }}
    >
      {isFollow ? '已关注' : '关注'}
    </span>
  );
}
