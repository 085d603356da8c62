// What the pages on which short videos are made ask before they begin.
import { Constant } from '../../constant/constant';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { readNumber } from '../../model/codec';
import type { VideoConfig } from '../../model/config';
import { whileLoading } from '../../routers/waiting';
import { NETWORK_ERROR } from '../../platform/transport';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';
import { Camera } from '../../platform/camera';
import { CustomDownToTopRoute, FunctionUtil, pageStack } from '../../routers/page_stack';
import { UserInfoUtil } from '../../utils/user_info_util';
import { SyTipWidget } from '../../widget/dialogs/sy_tip_widget';
import { MyCreatePage } from './pages';
import { loadVideoSettings, videoConfig } from './video_settings';

/** Opens the recorder for those who may publish one more video. To be called in a tap. */
export async function startCreating(): Promise<void> {
  if (!UserInfoUtil.isLoginOrGotoLogin()) return;
  void MyCreatePage.preload();
  if (!(Constant.videoConfig && Constant.videoType) && !(await hasSettings())) return;
  await compareNum(videoConfig(), (isAllowed, count) => {
    if (isAllowed) void openRecorder();
    else if (count !== null) tell(tooMany(count));
  });
}

async function hasSettings(): Promise<boolean> {
  const loaded = await whileLoading(
    loadVideoSettings().then((ok) => (ok ? { ok, value: ok } : { ok, message: NETWORK_ERROR })),
  );
  if (!loaded.ok) ToastUtil.show(loaded.message);
  return loaded.ok;
}

/** Without a camera, or the right to use it, one can still upload a video that the phone has: the recorder says so. */
async function openRecorder(): Promise<void> {
  const camera = new Camera();
  const opened = await whileLoading(camera.open().then((value) => ({ ok: true, value })));
  // Also where the page's code doesn't come, and nothing in it ends what it was given.
  if (opened.ok) await pageStack.push(CustomDownToTopRoute(MyCreatePage, { camera })).closed;
  camera.close();
}

const tell = (text: string) => FunctionUtil.popDialog(SyTipWidget, { text });

const tooMany = (count: number) =>
  `未发布成功的视频数量已超过${count}个，请前往“我的创作”删除未审核通过记录或等待审核通过后再继续上传新视频。`;

/** Whether the user may publish one more video, and how many wait unpublished; null when that isn't known. */
export async function compareNum(
  config: VideoConfig,
  callback: (isAllowed: boolean, count: number | null) => void,
): Promise<void> {
  const fields = { type: '1', verify: 'all', state: false, userId: signedIn.id };
  const unpublished = await whileLoading(ask.get(ServiceUrl.STORY_TOTAL, fields, readNumber));
  if (unpublished.ok) {
    callback(unpublished.value < (config.shortNumber ?? Infinity), unpublished.value);
  } else {
    ToastUtil.show(unpublished.message);
    callback(false, null);
  }
}

/** The name of a short-video category, or the empty text. */
export function getClassifyTitle(id: number | null): string {
  return Constant.videoType?.find((type) => type.id === id)?.name ?? '';
}
