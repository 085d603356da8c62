// The sign of silver, the currency that users earn, behind or before an amount.
import { Constant } from '../../constant/constant';
import { ownPicture } from '../../utils/pictures';

export function Silver({ className = 'size-12' }: { className?: string }) {
  const icon = Constant.check ? 'point_icon' : 'sign_in/icon_coin';
  return <img src={ownPicture(icon)} alt={Constant.check_str1} className={`shrink-0 ${className}`} />;
}
