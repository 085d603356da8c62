// Helpers of pages that wait for the backend, and of those on which short videos are made.
import { when } from 'mobx';
import { Constant } from '../constant/constant';
import { type Answer, answer } from '../http/ask';
import { DioManager } from '../http/dio_manager';
import { ServiceUrl } from '../http/service_url';
import type { VideoConfig } from '../model/config';
import { FunctionUtil, type PageEntry } from '../routers/page_stack';
import { Spinner } from './loading_dots';
import { ToastUtil } from '../utils/toast_util';
import { UserInfoUtil } from '../utils/user_info_util';

export const CommonFunc = {
  /** Whether the user may publish one more video, and how many wait unpublished; null when that isn't known. */
  async compareNum(
    config: VideoConfig,
    callback: (isAllowed: boolean, count: number | null) => void,
  ): Promise<void> {
    const fields = { type: '1', verify: 'all', state: false, userId: UserInfoUtil.getUserId() };
    const unpublished = await CommonFunc.whileLoading(
      answer(DioManager.getInstance().get(ServiceUrl.STORY_TOTAL, fields), readCount),
    );
    if (unpublished.ok) {
      callback(unpublished.value < (config.shortNumber ?? Infinity), unpublished.value);
    } else {
      ToastUtil.show(unpublished.message);
      callback(false, null);
    }
  },

  /** Covers the page until the caller closes it, or Back ends the wait. */
  showLoading(): PageEntry {
    return FunctionUtil.popDialog2(LoadingDialog, {});
  },

  /** Covers the page until the answer is there. After Back a late one is dropped, and the user told nothing. */
  async whileLoading<T>(work: Promise<Answer<T>>): Promise<Answer<T>> {
    const loading = CommonFunc.showLoading();
    const givenUp = when(() => loading.isClosing).then((): Answer<T> => ({ ok: false, message: '' }));
    try {
      return await Promise.race([work, givenUp]);
    } finally {
      loading.close();
    }
  },

  /** The name of a short-video category, or the empty text. */
  getClassifyTitle(id: number | null): string {
    return Constant.videoType?.find((type) => type.id === id)?.name ?? '';
  },
};

function readCount(json: unknown): number {
  const count = String(json);
  if (!/^\d+$/.test(count)) throw new TypeError('not a count');
  return Number(count);
}

function LoadingDialog() {
  return (
    <div
      className="flex size-100 items-center justify-center rounded-8 bg-white"
      role="progressbar"
      aria-label="加载中"
    >
      <Spinner />
    </div>
  );
}
