// The sign of diamonds, the currency that users buy, behind or before an amount.
import { ownPicture } from '../../utils/pictures';

export function Diamond({ className = 'size-12' }: { className?: string }) {
  return (
    <img src={ownPicture('live_Horizontal/icon_diamond')} alt="钻石" className={`shrink-0 ${className}`} />
  );
}
