// Writes a longer text: the notice of a live room or of a group, or an anchor's introduction.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshGroupEvent } from '../../eventbus/events';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { usePage } from '../../routers/page_context';
import { FunctionUtil, type PageEntry } from '../../routers/page_stack';
import { carryOut } from '../../utils/carry_out';
import { ToastUtil } from '../../utils/toast_util';
import { BigButton } from '../../widget/buttons/big_button';
import { IconButton } from '../../widget/buttons/icon_button';
import { ModifyValueDialog } from '../../widget/dialogs/modify_value_dialog';
import { LOSES_CHANGES, useLeaving } from '../../widget/dialogs/use_leaving';
import { TitleBar } from '../../widget/bars/title_bar';
import { useTypingLimit } from '../../widget/inputs/use_typing_limit';
import { fromNotice, toNotice } from './notice_markup';

export interface ModifyAnchorProps {
  kind: keyof typeof KINDS;
  /** An introduction begins with the stored one instead. */
  content?: string;
  /** Of the room or group. */
  id: string;
  /** Gets the text as it was stored. */
  callback?: (text: string) => void;
}

interface Kind {
  title: string;
  url: string;
  /** What is stored of what was written. */
  fields: (text: string) => { notice: string; noticeState?: boolean } | { intro: string };
  done: string;
}

const KINDS = {
  roomNotice: {
    title: '直播公告',
    url: ServiceUrl.DO_ROOM_NOTICE,
    fields: (text) => ({ notice: toNotice(text), noticeState: true }),
    done: '设置直播公告成功',
  },
  groupNotice: {
    title: '群公告',
    url: ServiceUrl.DO_GROUP_NOTICE,
    fields: (text) => ({ notice: text.trim() }),
    done: '群公告修改成功',
  },
  intro: {
    title: '主播简介',
    url: ServiceUrl.DO_USER_INTRO,
    fields: (text) => ({ intro: text.trim() }),
    done: '设置主播简介成功',
  },
} satisfies Record<string, Kind>;

const LONGEST = 200;

const MARKUP: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

export class ModifyAnchorState {
  text: string;
  private storedText: string;
  readonly #page: PageEntry;
  readonly #props: ModifyAnchorProps;

  constructor(page: PageEntry, props: ModifyAnchorProps) {
    this.#page = page;
    this.#props = props;
    const stored = (props.kind === 'intro' ? signedIn.user?.intro : props.content) ?? '';
    this.text = props.kind === 'roomNotice' ? fromNotice(stored) : stored;
    this.storedText = this.text;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get title(): string {
    return KINDS[this.#props.kind].title;
  }

  /** What leaving would cost, as a question. */
  get loss(): string {
    return this.text === this.storedText ? '' : LOSES_CHANGES;
  }

  type(text: string): void {
    this.text = text;
  }

  /** At the end, wherever the cursor is. */
  addLink(address: string): void {
    const safe = address.replace(/[&<>"]/g, (sign) => MARKUP[sign]);
    this.text += `<a href="${safe}" target="_self">${safe}</a>`;
  }

  async save(): Promise<void> {
    const { kind, id, callback } = this.#props;
    const { url, fields, done }: Kind = KINDS[kind];
    if (this.text === '') {
      ToastUtil.show(`请输入${this.title}...`);
      return;
    }
    const { text } = this;
    const stored = fields(text);
    const userId = signedIn.id;
    const isDone = await carryOut(ask.put(url, { id, ...stored }), () => {
      if ('intro' in stored) signedIn.refresh(userId, { ...signedIn.copy(), ...stored });
      if (kind === 'groupNotice') HotEventBusUtils.fire(new OnRefreshGroupEvent(id));
      callback?.('intro' in stored ? stored.intro : stored.notice);
      this.storedText = text;
      // Also to somebody who has stopped waiting, and may be writing on.
      if (!this.#page.isClosing) ToastUtil.show(done);
    });
    if (isDone) this.#page.close();
  }
}

export const ModifyAnchorPage = observer(function ModifyAnchorPage(props: ModifyAnchorProps) {
  const page = usePage();
  const [state] = useState(() => new ModifyAnchorState(page, props));
  const leave = useLeaving(() => state.loss);
  const { text, title } = state;
  const limit = useTypingLimit(LONGEST, text);
  const askForLink = () =>
    FunctionUtil.popDialog(ModifyValueDialog, { title: '添加链接', hint: '输入链接', value: state.addLink });
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={title} onBack={leave} />
      <div className="h-10 shrink-0 bg-paper" />
      <div className="flex flex-col gap-16 p-16">
        <label className="flex h-200 flex-col rounded-4 bg-[#f5f6f7] p-12">
          <textarea
            className="no-scrollbar min-h-0 grow resize-none bg-transparent text-14 outline-none placeholder:text-mist"
            placeholder={`请输入${title}...`}
            {...limit}
            value={text}
            onChange={(event) => state.type(event.target.value)}
          />
          <span className="text-right text-12 text-mist">
            {text.length}/{LONGEST}
          </span>
        </label>
        {props.kind === 'roomNotice' && (
          <IconButton icon="mobile_Live/icon_link" label="添加链接" size="size-28" onClick={askForLink} />
        )}
        <BigButton size="h-44 w-full text-18" onTap={() => void state.save()}>
          保存
        </BigButton>
      </div>
    </div>
  );
});
