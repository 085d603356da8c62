// Another nickname.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ServiceUrl } from '../../http/service_url';
import { hideKeyboard } from '../../platform/keyboard';
import { usePage, usePageState } from '../../routers/page_context';
import type { PageEntry } from '../../routers/page_stack';
import { carryOut } from '../../utils/carry_out';
import { ToastUtil } from '../../utils/toast_util';
import { BigButton } from '../../widget/buttons/big_button';
import { TitleBar } from '../../widget/bars/title_bar';
import { Account } from './account_requests';
import { signedIn } from '../../http/signed_in';

export class ModifyUsernamePageState {
  username = '';
  #before = '';
  readonly #page: PageEntry;

  constructor(page: PageEntry) {
    this.#page = page;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    this.#before = signedIn.copy().username;
    this.username = this.#before;
  }

  type(username: string): void {
    this.username = username;
  }

  async save(): Promise<void> {
    const { username } = this;
    if (username.length < 2 || username.length > 16) {
      ToastUtil.show('昵称长度为2-16个字符');
      return;
    }
    if (username === this.#before) {
      this.#page.close();
      return;
    }
    hideKeyboard();
    await carryOut(Account.changeProfile(ServiceUrl.DO_USER_NICKNAME, { username }), () => {
      // Also to somebody who has stopped waiting, but not left.
      if (!this.#page.isClosing) ToastUtil.show('修改成功');
      this.#before = username;
      // They may be writing on.
      if (this.username === username) this.#page.close();
    });
  }
}

export const ModifyUsernamePage = observer(function ModifyUsernamePage() {
  const page = usePage();
  const state = usePageState(() => new ModifyUsernamePageState(page));
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="修改昵称" />
      <div className="px-16 pt-16">
        <input
          className="h-50 w-full rounded-8 border border-line bg-white px-14 text-16 transition-colors placeholder:text-[#bbc3cb] focus:border-gold"
          placeholder="请输入2-16字符昵称"
          aria-label="昵称"
          value={state.username}
          onChange={(event) => state.type(event.target.value)}
        />
        <p className="mt-12 mb-24 text-12 text-slate">(提示：每月仅允许修改一次昵称，请谨慎修改)</p>
        <BigButton onTap={state.save}>保存修改</BigButton>
      </div>
    </div>
  );
});
