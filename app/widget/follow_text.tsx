// The looks of a follow button. The row that shows it takes the tap.
import { clsx } from 'clsx';
import { buttonGround } from './button_ground';

interface Props {
  isFollow: boolean | null;
  width: number;
  height: number;
}

export function FollowText({ isFollow, width, height }: Props) {
  return (
    <span
      className={clsx(
        'inline-flex shrink-0 items-center justify-center rounded-4 text-12',
        isFollow ? 'text-gold' : 'text-white',
      )}
      style={{
        width,
        height,
        ...buttonGround(isFollow ? 'common/button_selected' : 'common/button_default'),
      }}
    >
      {isFollow ? '已关注' : '关注'}
    </span>
  );
}
