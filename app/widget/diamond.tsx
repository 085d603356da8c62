// The sign of diamonds, the currency that users buy, behind or before an amount.
import { gold } from '../utils/gold';

export function Diamond({ className = 'size-12' }: { className?: string }) {
  return <img src={gold('live_Horizontal/icon_diamond')} alt="钻石" className={`shrink-0 ${className}`} />;
}
