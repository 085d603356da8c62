// What the share sheet does with a tap.
import { Constant } from '../../constant/constant';
import { ask } from '../../http/ask';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshShareEvent } from '../../eventbus/events';
import { ServiceUrl } from '../../http/service_url';
import { type SharedPage, sharing } from '../../platform/sharing';
import type { PageEntry } from '../../routers/page_stack';
import { ToastUtil } from '../../utils/toast_util';

export interface Shared {
  text: string;
  title: string;
  url: string;
  /** Path on the image host; '' for none. */
  cover: string;
  targetId: string;
  /** "live", "story", "news" or "competition". */
  type: string;
}

/** How the backend counts them. */
const MODES = { chat: 1, moments: 2, weibo: 5 };

export async function shareToWechat(sheet: PageEntry, shared: Shared, to: 'chat' | 'moments'): Promise<void> {
  const outcome = await sharing.toWechat(pageOf(shared), to);
  if (outcome === 'copied') ToastUtil.show('链接已复制，请到微信粘贴');
  if (outcome === 'failed') fail(sheet);
  // Counts at once: WeChat never says how it went.
  else await record(sheet, shared, MODES[to]);
}

export async function shareToWeibo(sheet: PageEntry, shared: Shared): Promise<void> {
  const outcome = await sharing.toWeibo(pageOf(shared));
  if (outcome === 'shared') ToastUtil.show('分享成功');
  if (outcome === 'failed') fail(sheet);
  else await record(sheet, shared, MODES.weibo);
}

function pageOf({ title, text, url, cover }: Shared): SharedPage {
  return { title, text, url, picture: cover && Constant.pictureUrl + cover.replace(/^\//, '') };
}

function fail(sheet: PageEntry): void {
  // Who has closed the sheet meanwhile has given it up.
  if (!sheet.isClosing) ToastUtil.show('分享失败');
  sheet.close();
}

async function record(sheet: PageEntry, { targetId, type }: Shared, mode: number): Promise<void> {
  const url = `${ServiceUrl.DO_STORY_SHARE}?type=${type}`;
  const answer = await ask.post(url, { targetId, mode }, String, { isQuiet: true });
  if (answer.ok && answer.value === '1') HotEventBusUtils.fire(new OnRefreshShareEvent(type, targetId));
  sheet.close();
}
