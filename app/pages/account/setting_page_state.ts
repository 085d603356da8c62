// The settings that are kept elsewhere: with the user, on the phone, in the backend's configuration.
import { makeAutoObservable, runInAction } from 'mobx';
import { OnSendPrivateMessageEvent } from '../../eventbus/events';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { one, record } from '../../model/codec';
import { VerisonInfo, isNewerRelease } from '../../model/config';
import { device } from '../../platform/device';
import { temporaryFiles } from '../../platform/temporary_files';
import { FunctionUtil, type PageEntry } from '../../routers/page_stack';
import { ListPage, UpdateDialog } from '../../routers/pages';
import { whileLoading } from '../../routers/waiting';
import { carryOut } from '../../utils/carry_out';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';
import { removeLeftoverFiles } from '../message/leftover_files';
import { ListKind } from '../people/list_kind';

const NOTHING = '0.00M';

const ConfigRelease = record('ConfigRelease', { version: one(() => VerisonInfo) });

export class SettingPageState {
  cacheSize = NOTHING;
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    void this.measureCache();
  }

  get takesMessages(): boolean {
    return signedIn.user?.isChat !== 0;
  }

  async toggleMessages(): Promise<void> {
    if (!UserInfoUtil.isLoginOrGotoLogin()) return;
    const askedFor = signedIn.id;
    const isChat = this.takesMessages ? 0 : 1;
    await carryOut(ask.put(ServiceUrl.DO_USER_CHAT, { isChat }), () => {
      const isTaken = signedIn.refresh(askedFor, { ...signedIn.copy(), isChat });
      if (isTaken && isChat === 1) {
        HotEventBusUtils.fire(new OnSendPrivateMessageEvent('{"id":"im.unread.single"}'));
      }
    });
  }

  openBlacklist(): void {
    UserInfoUtil.openOwn(ListPage, { listKind: ListKind.BLACKLIST });
  }

  private async measureCache(): Promise<void> {
    const size = await temporaryFiles.size().catch(() => null);
    if (size !== null) runInAction(() => (this.cacheSize = formatSize(size)));
  }

  async clearCache(): Promise<void> {
    const leftovers = removeLeftoverFiles().catch((fault: unknown) => console.warn(fault));
    const isClear = await temporaryFiles.clear().catch(() => false);
    await leftovers;
    ToastUtil.show(isClear ? '清除缓存成功' : '清除缓存失败');
    if (isClear) runInAction(() => (this.cacheSize = NOTHING));
    else await this.measureCache();
  }

  async checkVersion(): Promise<void> {
    const config = await whileLoading(ask.get(ServiceUrl.GET_CONFIG, {}, ConfigRelease.fromJson));
    if (!config.ok) {
      ToastUtil.show(config.message);
      return;
    }
    const release = config.value.version;
    if (release && isNewerRelease(release, device.buildNumber)) {
      FunctionUtil.popDialog(UpdateDialog, { release });
    } else {
      ToastUtil.show('当前已是最新版本~');
    }
  }

  askToSignOut(): void {
    askFirst('您确认退出当前账号？', this.signOut);
  }

  private signOut(): void {
    UserInfoUtil.exitLogin(false);
    this.#page.close();
  }
}

export function formatSize(bytes: number): string {
  const units = ['B', 'K', 'M', 'G'];
  let size = bytes;
  while (size > 1024 && units.length > 1) {
    size /= 1024;
    units.shift();
  }
  return `${size.toFixed(2)}${units[0]}`;
}
