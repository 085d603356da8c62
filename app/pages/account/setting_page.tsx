// Settings: private messages, blacklist, temporary files, version, signing out.
import { observer } from 'mobx-react-lite';
import { device } from '../../platform/device';
import { usePageState } from '../../routers/page_context';
import { signedIn } from '../../http/signed_in';
import { TitleBar } from '../../widget/bars/title_bar';
import { Toggle } from '../../widget/buttons/toggle';
import { MenuRow } from '../../widget/bars/menu_row';
import { SettingPageState } from './setting_page_state';

export const SettingPage = observer(function SettingPage() {
  const state = usePageState((page) => new SettingPageState(page));
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="设置" />
      <div className="no-scrollbar grow overflow-y-auto pb-safe">
        <div className="my-10">
          <MenuRow label="允许私信">
            <Toggle label="允许私信" isOn={state.takesMessages} onTap={state.toggleMessages} />
          </MenuRow>
          <MenuRow label="黑名单" onTap={state.openBlacklist} />
          <MenuRow label="清除缓存" onTap={state.clearCache}>
            {state.cacheSize}
          </MenuRow>
          <MenuRow label="版本检测" onTap={state.checkVersion}>
            当前版本：v{device.versionName}
          </MenuRow>
        </div>
        {signedIn.user && (
          <button
            className="h-54 w-full bg-white text-15 font-semibold text-gold active:bg-paper"
            onClick={state.askToSignOut}
          >
            退出登录
          </button>
        )}
      </div>
    </div>
  );
});
