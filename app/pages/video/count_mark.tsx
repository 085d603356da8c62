// A number of a short video under its icon, or beside it where there is less room. Most can be tapped.
import { clsx } from 'clsx';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';

interface Props {
  icon: string;
  label: string;
  count: number;
  isSet?: boolean;
  isLarge?: boolean;
  /** Left out: only a count. */
  onClick?: () => void;
}

export function CountMark({ icon, label, count, isSet, isLarge, onClick }: Props) {
  const Box = onClick ? 'button' : 'span';
  return (
    <Box
      className={clsx(
        'flex flex-1 items-center',
        isLarge ? 'flex-col gap-4 text-12' : 'justify-center gap-6',
        onClick && 'pressable',
        isSet ? 'text-[#fe5467]' : 'text-ink',
      )}
      aria-label={label}
      aria-pressed={isSet}
      onClick={onClick}
    >
      <img src={ownPicture(icon)} alt="" className={isLarge ? 'size-36' : 'size-24'} />
      {SubStringUtil.formatSubString(count)}
    </Box>
  );
}
