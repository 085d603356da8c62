// The head of a main tab: the tab's own titles, the search, and the way to the user's own page.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { MainTab, OnSwitchHomeTabEvent } from '../../eventbus/events';
import { signedIn } from '../../http/signed_in';
import { ownPicture } from '../../utils/pictures';
import { UserInfoUtil } from '../../utils/user_info_util';
import { IconButton } from '../buttons/icon_button';
import { FaceImage } from '../pictures/face_image';

interface Props {
  children: ReactNode;
  onSearch: () => void;
  className?: string;
}

export const TabHeader = observer(function TabHeader({ children, onSearch, className = '' }: Props) {
  return (
    <header
      className="shrink-0 bg-cover bg-bottom pt-safe"
      style={{ backgroundImage: `url(${ownPicture('home/BG2')})` }}
    >
      <div className={`flex h-50 items-center gap-12 pr-12 ${className}`}>
        <div className="min-w-0 grow">{children}</div>
        <IconButton icon="home/home_icon_search2" label="搜索" size="size-28" onClick={onSearch} />
        <button className="pressable size-28 shrink-0" aria-label="我的" onClick={openMine}>
          <FaceImage src={signedIn.user?.face ?? null} className="size-full rounded-full" />
        </button>
      </div>
    </header>
  );
});

/** The user's own page, or first the sign-in. */
function openMine(): void {
  if (UserInfoUtil.isLoginOrGotoLogin()) HotEventBusUtils.fire(new OnSwitchHomeTabEvent(MainTab.MINE));
}
