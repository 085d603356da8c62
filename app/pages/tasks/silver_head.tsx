// The head of the pages about silver: how much the user has, the way to its records, and what else can be done.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Constant } from '../../constant/constant';
import { signedIn } from '../../http/signed_in';
import { ownPicture } from '../../utils/pictures';
import { UserInfoUtil } from '../../utils/user_info_util';
import { RoundBackButton } from '../../widget/buttons/round_back_button';
import { SilverRecordPage } from './pages';

/** More digits are drawn smaller: a number that is cut short says something else. */
const MOST_LARGE_DIGITS = 7;

export const SilverHead = observer(function SilverHead({ children }: { children: ReactNode }) {
  const silver = String(signedIn.user?.silver ?? 0);
  return (
    // Without a box of its own, so that the way back stays in sight while the page scrolls.
    <header className="contents text-white">
      <div className="pointer-events-none sticky top-0 z-10 shrink-0 pt-safe">
        <div className="flex h-45 items-center pl-8">
          <RoundBackButton />
        </div>
      </div>
      <div className="flex h-76 shrink-0 items-center justify-between gap-12 px-20 pb-12">
        <div className="min-w-0">
          <b
            className={`block truncate leading-38 font-bold tabular-nums ${silver.length > MOST_LARGE_DIGITS ? 'text-22' : 'text-[32px]'}`}
          >
            {silver}
          </b>
          <button
            className="pressable -mb-8 flex items-center gap-4 py-8 text-12"
            onClick={() => UserInfoUtil.openOwn(SilverRecordPage, {})}
          >
            <img
              src={ownPicture(Constant.check ? 'point_icon' : 'task/icon_coin2')}
              alt=""
              className="size-14"
            />
            我的{Constant.check_str1}&gt;
          </button>
        </div>
        {children}
      </div>
    </header>
  );
});
