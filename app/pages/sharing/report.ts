// What both report sheets send.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import type { PageEntry } from '../../routers/page_stack';
import { ToastUtil } from '../../utils/toast_util';

export const REASONS = ['广告欺诈', '淫秽色情', '骚扰谩骂', '反动政治', '其他内容'];

export interface Reported {
  /** "live", "story", "news", "newsComment", "storyComment", "newsReply" or "storyReply". */
  type: string;
  selectId: string;
  /** The second id that each kind brings: mostly whose it is, or what it belongs to. */
  anchorId: string;
}

/** Closes the sheet once the backend has it. Who has left it isn't told. */
export async function sendReport(sheet: PageEntry, reason: string, reported: Reported): Promise<void> {
  const { type, selectId, anchorId } = reported;
  const sent = await ask.post(`${ServiceUrl.DO_REPORT}?type=${type}`, {
    reason,
    remark: 'app端提交',
    selectId,
    anchorId,
  });
  if (sheet.isClosing) return;
  ToastUtil.show(sent.ok ? '举报成功' : sent.message);
  if (sent.ok) sheet.close();
}
