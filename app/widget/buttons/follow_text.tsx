// The looks of a follow button. The row that shows it takes the tap.
import { clsx } from 'clsx';
import { buttonGround } from './button_ground';

interface Props {
  isFollow: boolean | null;
  width: number;
  height: number;
  /** While the person isn't followed, and while followed. */
  labels?: readonly [string, string];
}

export function FollowText({ isFollow, width, height, labels = ['关注', '已关注'] }: Props) {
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
      {labels[isFollow ? 1 : 0]}
    </span>
  );
}
