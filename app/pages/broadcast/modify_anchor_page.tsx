// Writes a longer text: the notice of a live room or of a group, or an anchor's introduction.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshGroupEvent } from '../../eventbus/events';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { usePage } from '../../routers/page_context';
import { FunctionUtil, type PageEntry } from '../../routers/page_stack';
import { carryOut } from '../../utils/carry_out';
import { ToastUtil } from '../../utils/toast_util';
import { BigButton } from '../../widget/buttons/big_button';
import { IconButton } from '../../widget/buttons/icon_button';
import { ModifyValueDialog } from '../../widget/dialogs/modify_value_dialog';
import { TitleBar } from '../../widget/bars/title_bar';
import { ask, type Answer } from '../../http/ask';
import { UserInfoUtil } from '../../utils/user_info_util';

interface Props {
  /** "直播公告", "群公告" or "主播简介". */
  title: string;
  content: string;
  /** Of the room or group. */
  id: string;
  /** Gets the text as it was stored. */
  callback: (text: string) => void;
}

const LONGEST = 200;

export class ModifyAnchorState {
  text: string;
  readonly #page: PageEntry;
  readonly #props: Props;

  constructor(page: PageEntry, props: Props) {
    this.#page = page;
    this.#props = props;
    this.text = props.title === '主播简介' ? (signedIn.user?.intro ?? '') : props.content;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  type(text: string): void {
    this.text = text;
  }

  /** At the end, wherever the cursor is. */
  addLink(address: string): void {
    this.text += `<a href="${address}" target="_self">${address}</a>`;
  }

  async save(): Promise<void> {
    const { title } = this.#props;
    if (this.text === '') ToastUtil.show(`请输入${title}...`);
    else if (title === '群公告') await this.doGroupNotice();
    else if (title === '主播简介') await this.doUserIntro();
    else await this.doUserNotice();
  }

  private async doUserNotice(): Promise<void> {
    // Stored again and again, it stays one paragraph.
    const notice = `<p>${this.text.replace(/<\/?p>/g, '')}</p>`;
    const fields = { id: this.#props.id, notice, noticeState: true };
    await this.store(ask.put(ServiceUrl.DO_ROOM_NOTICE, fields), notice);
  }

  private async doGroupNotice(): Promise<void> {
    const { id } = this.#props;
    const notice = this.text.trim();
    const request = ask.put(ServiceUrl.DO_GROUP_NOTICE, { id, notice });
    if (await this.store(request, notice, '群公告修改成功')) {
      HotEventBusUtils.fire(new OnRefreshGroupEvent(id));
    }
  }

  private async doUserIntro(): Promise<void> {
    const intro = this.text.trim();
    const fields = { id: this.#props.id, intro };
    const request = ask.put(ServiceUrl.DO_USER_INTRO, fields);
    if (await this.store(request, intro)) void UserInfoUtil.refreshUser();
  }

  private async store(
    request: Promise<Answer<unknown>>,
    text: string,
    toast = `设置${this.#props.title}成功`,
  ) {
    const isDone = await carryOut(request, () => this.#props.callback(text));
    if (isDone) {
      ToastUtil.show(toast);
      this.#page.close();
    }
    return isDone;
  }
}

export const ModifyAnchorPage = observer(function ModifyAnchorPage(props: Props) {
  const { title } = props;
  const page = usePage();
  const [state] = useState(() => new ModifyAnchorState(page, props));
  const { text } = state;
  const askForLink = () =>
    FunctionUtil.popDialog(ModifyValueDialog, { title: '添加链接', hint: '输入链接', value: state.addLink });
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={title} />
      <div className="h-10 shrink-0 bg-paper" />
      <div className="flex flex-col gap-16 p-16">
        <label className="flex h-200 flex-col rounded-4 bg-[#f5f6f7] p-12">
          <textarea
            className="no-scrollbar min-h-0 grow resize-none bg-transparent text-14 outline-none placeholder:text-mist"
            placeholder={`请输入${title}...`}
            // A link may take the text past the limit; typing may not.
            maxLength={Math.max(LONGEST, text.length)}
            value={text}
            onChange={(event) => state.type(event.target.value)}
          />
          <span className="text-right text-12 text-mist">
            {text.length}/{LONGEST}
          </span>
        </label>
        {title === '直播公告' && (
          <IconButton icon="mobile_Live/icon_link" label="添加链接" size="size-28" onClick={askForLink} />
        )}
        <BigButton size="h-44 w-full text-18" onTap={() => void state.save()}>
          保存
        </BigButton>
      </div>
    </div>
  );
});
