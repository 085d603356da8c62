// The sign of silver, the currency that users earn, behind or before an amount.
import { Constant } from '../constant/constant';
import { gold } from '../utils/gold';

export function Silver({ className = 'size-12' }: { className?: string }) {
  const icon = Constant.check ? 'point_icon' : 'sign_in/icon_coin';
  return <img src={gold(icon)} alt={Constant.check_str1} className={`shrink-0 ${className}`} />;
}
