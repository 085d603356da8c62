// Sharing a link. A browser hands it to the phone's own menu, in which the user picks WeChat; Weibo has a web page.
import { AnsweringWindow } from './answering_window';
import { clipboard } from './clipboard';
import { randomId } from './random_id';
import { settings } from './settings';

export interface SharedPage {
  title: string;
  text: string;
  /** '' for a text alone. */
  url: string;
  /** Full address; '' for none. */
  picture: string;
}

const WEIBO = 'https://service.weibo.com/share/share.php';

/** To be called right in a tap, as browsers ask. */
export const sharing = {
  /** What becomes of it nobody tells. 'copied' when there is no way but to paste it oneself. */
  async toWechat(page: SharedPage, to: 'chat' | 'moments'): Promise<'opened' | 'copied' | 'failed'> {
    if (settings.sharingUrl) return window.open(simulated(page, to), 'wechat') ? 'opened' : 'failed';
    const { title, text, url } = page;
    if ('share' in navigator) {
      navigator.share(url ? { title, text, url } : { text }).catch(() => {});
      return 'opened';
    }
    return (await clipboard.write(url || text)) ? 'copied' : 'failed';
  },

  /** The real page doesn't tell whether anything was sent. */
  async toWeibo(page: SharedPage): Promise<'shared' | 'failed' | 'unknown'> {
    if (!settings.sharingUrl) {
      const { title, text, url, picture } = page;
      const pic = picture && { pic: picture };
      const query = new URLSearchParams({ title: `${title} ${text}`.trim(), url, ...pic });
      return window.open(`${WEIBO}?${query}`, 'weibo') ? 'unknown' : 'failed';
    }
    const id = randomId();
    const opened = new AnsweringWindow('weibo', simulated(page, 'weibo', id));
    if (!opened.isOpen) return 'failed';
    const answer = await opened.answer<{ id?: string; isShared?: boolean }>((data) => data.id === id);
    return answer && answer !== 'replaced' && answer.isShared ? 'shared' : 'failed';
  },
};

function simulated(page: SharedPage, to: string, id = ''): string {
  return `${settings.sharingUrl}?${new URLSearchParams({ ...page, to, id })}`;
}
