// "官方助手": what the system had to say, with a way to what it is about.
import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../../eventbus/lifetime';
import type { PrivateMessage } from '../../../model/private_message';
import { usePageState } from '../../../routers/page_context';
import { SteadyScroll } from '../../../widget/lists/steady_scroll';
import { AboutTime } from '../../../widget/texts/about_time';
import { TitleBar } from '../../../widget/bars/title_bar';
import { isSystemType } from '../engine/message_types';
import { messaging } from '../messenger';
import { linkOf, readNotice } from './notice';

class SystemPageState {
  notices: readonly PrivateMessage[] = [];
  readonly #life = new Lifetime();

  constructor() {
    makeAutoObservable(this, { notices: observableRef });
  }

  initState(): void {
    this.#life.add(
      reaction(
        () => messaging.messenger?.conversations.systemNotice,
        () => void this.load(),
        { fireImmediately: true },
      ),
    );
  }

  dispose(): void {
    this.#life.end();
  }

  private async load(): Promise<void> {
    const notices = (await messaging.messenger?.store.systemNotices()) ?? [];
    runInAction(() => (this.notices = notices));
  }
}

export const SystemPage = observer(function SystemPage() {
  const { notices } = usePageState(() => new SystemPageState());
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="官方助手" className="border-b-[0.5px] border-line bg-white" />
      <SteadyScroll className="no-scrollbar min-h-0 grow px-12 pb-[calc(24px+var(--safe-bottom))]">
        <div>
          {notices.map((message) => (
            <article key={message.id} className="pt-12">
              <p className="mb-6 text-center text-12 text-mist">
                {message.time !== null && <AboutTime time={message.time} />}
              </p>
              <Notice message={message} />
            </article>
          ))}
        </div>
      </SteadyScroll>
    </div>
  );
});

function Notice({ message }: { message: PrivateMessage }) {
  const told = readNotice(message);
  const notice = told && isSystemType(told.type) ? told : null;
  const link = notice && linkOf(notice);
  return (
    <div className="min-h-44 rounded-8 bg-white p-12 text-14 leading-22 wrap-anywhere">
      {notice && (
        <>
          {notice.title}：{String(notice.body ?? '')}
          {link && ' '}
          {link && (
            <button className="pressable text-gold" onClick={() => link.open(notice.para)}>
              {link.label}&gt;&gt;
            </button>
          )}
        </>
      )}
    </div>
  );
}
