// Where the rows of the user centre lead, and whether the user has signed in today.
import { makeAutoObservable, reaction } from 'mobx';
import type { ComponentType } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { AnchorEntity } from '../../model/anchor_entity';
import { readApplyInfo } from '../../model/broadcast';
import { Camera, cameraHelp } from '../../platform/camera';
import { device } from '../../platform/device';
import { CustomRoute, FunctionUtil, pageStack } from '../../routers/page_stack';
import {
  AnchorInfoEditPage,
  ApplyPlayPage,
  ListPage,
  LiveBroadcastPage,
  LiveBroadcastPage2,
  LoginPage,
} from '../../routers/pages';
import { whileLoading } from '../../routers/waiting';
import { openAnchor } from '../../utils/open_anchor';
import { today } from '../../utils/passing_time';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import type { ListKind } from '../people/list_kind';

const APPROVED = 1;

export class MinePageState {
  readonly #life = new Lifetime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Days signed in one after the other, up to today; 0 when today's sign-in is still to come. */
  get signedInDays(): number {
    const { signIn = 0, signInTimes = 0 } = signedIn.user ?? {};
    return signIn >= today.startInChina ? signInTimes : 0;
  }

  initState(): void {
    if (!signedIn.user) void LoginPage.preload();
    // Another day has other tasks.
    this.#life.add(
      reaction(
        () => today.startInChina,
        () => void UserInfoUtil.refreshUser(),
      ),
    );
  }

  dispose(): void {
    this.#life.end();
  }

  /** Opens a page that is for the signed-in only. */
  openOwn(page: ComponentType): void {
    UserInfoUtil.openOwn(page, {});
  }

  openList(listKind: ListKind): void {
    UserInfoUtil.openOwn(ListPage, { listKind });
  }

  openHome(): void {
    openAnchor(signedIn.id);
  }

  async openAnchorCentre(): Promise<void> {
    const room = await this.ownRoom();
    if (room) pageStack.push(CustomRoute(AnchorInfoEditPage, { anchorEntity: room }));
  }

  async goLive(): Promise<void> {
    const room = await this.ownRoom();
    if (!room) return;
    if (room.playState) {
      FunctionUtil.popDialog(ShowConfirmDialog, {
        content: '您正在其它设备上直播，请关闭后重新开播',
        items: ['取消', '确认'],
        onTap: () => {},
      });
      return;
    }
    const problem = await whileLoading(askForCamera());
    if (problem.ok) pageStack.push(CustomRoute(device.isIOS ? LiveBroadcastPage2 : LiveBroadcastPage, {}));
    else ToastUtil.show(problem.message);
  }

  /** The anchor's room. Who isn't an anchor yet gets to the application instead. */
  private async ownRoom(): Promise<AnchorEntity | null> {
    if (!UserInfoUtil.isLoginOrGotoLogin()) return null;
    const { id } = signedIn;
    const application = await whileLoading(ask.get(ServiceUrl.GET_ANCHOR, {}, readApplyInfo));
    if (signedIn.id !== id) return null;
    if (application.ok && application.value?.state !== APPROVED) {
      pageStack.push(CustomRoute(ApplyPlayPage, {}));
      return null;
    }
    const room = application.ok
      ? await whileLoading(ask.get(ServiceUrl.GET_ROOM, { roomId: id }, AnchorEntity.fromJson))
      : application;
    if (signedIn.id !== id) return null;
    if (room.ok) return room.value;
    ToastUtil.show(room.message);
    return null;
  }
}

async function askForCamera() {
  const camera = new Camera();
  const isOpen = await camera.open();
  camera.close();
  if (isOpen) return { ok: true as const, value: null };
  const { problem } = camera;
  const message =
    problem === 'refused' || !problem ? '您拒绝了必要权限,请先同意才可使用~' : cameraHelp[problem];
  return { ok: false as const, message };
}
