// What the pages on which short videos are made ask before they begin.
import { Constant } from '../../constant/constant';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import type { VideoConfig } from '../../model/config';
import { whileLoading } from '../../routers/waiting';
import { ToastUtil } from '../../utils/toast_util';
import { signedIn } from '../../http/signed_in';

/** Whether the user may publish one more video, and how many wait unpublished; null when that isn't known. */
export async function compareNum(
  config: VideoConfig,
  callback: (isAllowed: boolean, count: number | null) => void,
): Promise<void> {
  const fields = { type: '1', verify: 'all', state: false, userId: signedIn.id };
  const unpublished = await whileLoading(ask.get(ServiceUrl.STORY_TOTAL, fields, readCount));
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

function readCount(json: unknown): number {
  const count = String(json);
  if (!/^\d+$/.test(count)) throw new TypeError('not a count');
  return Number(count);
}
