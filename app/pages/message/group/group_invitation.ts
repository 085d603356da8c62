// The text that brings others into a group, to be sent to them in any way.
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import type { Group } from '../../../model/group';
import { clipboard } from '../../../platform/clipboard';
import { sharing } from '../../../platform/sharing';
import type { PageEntry } from '../../../routers/page_stack';
import { whileLoading } from '../../../routers/waiting';
import { Loaded } from '../../../utils/loaded';
import { ToastUtil } from '../../../utils/toast_util';
import { invitationTo } from './group_command';

export class GroupInvitation {
  /** An invitation without it is worth nothing. */
  readonly command = new Loaded<string>(() => {
    const { id } = this.#group;
    return ask.get(ServiceUrl.GET_GROUP_COMMAND, { id }, String);
  });

  readonly #page: PageEntry;
  readonly #group: Group;

  constructor(page: PageEntry, group: Group) {
    this.#page = page;
    this.#group = group;
  }

  initState(): void {
    void this.command.load().then(this.tellFailure);
  }

  get text(): string {
    return invitationTo(this.#group, this.command.value ?? '');
  }

  copy = async (): Promise<void> => {
    if (!(await this.isReady())) return;
    const isCopied = await clipboard.write(this.text);
    ToastUtil.show(isCopied ? '复制群口令成功，赶快去邀请好友吧~' : '复制失败');
  };

  shareToWechat = async (): Promise<void> => {
    if (!(await this.isReady())) return;
    const page = { title: '', text: this.text, url: '', picture: '' };
    const outcome = await sharing.toWechat(page, 'chat');
    if (outcome === 'copied') ToastUtil.show('口令已复制，去微信粘贴给好友吧~');
    if (outcome === 'failed') ToastUtil.show('分享失败');
  };

  private async isReady(): Promise<boolean> {
    const { command } = this;
    if (command.value !== null) return true;
    await whileLoading(command.load().then(() => ({ ok: true, value: null })));
    this.tellFailure();
    return command.value !== null;
  }

  private tellFailure = (): void => {
    if (!this.#page.isClosing) ToastUtil.show(this.command.failure);
  };
}
