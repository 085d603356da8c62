// Records of the signed-in user, a month at a time: what the pages with spending, recharges and stakes share.
import { reaction } from 'mobx';
import type { ReactNode } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { signedIn } from '../../http/signed_in';
import type { Reader } from '../../platform/host';
import { usePageState } from '../../routers/page_context';
import { PagedList } from '../../utils/paged_list';
import type { ChosenMonth } from '../../widget/dialogs/month_choice';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { RefreshList } from '../../widget/lists/refresh_list';

const PAGE_SIZE = 10;

/** What sets one kind of record apart. */
export interface RecordKind<T> {
  url: string;
  record: Reader<T>;
  /** Sent along with page and month. */
  fields?: Record<string, string | boolean>;
  empty: string;
}

export class MonthRecordsState<T extends { id: string }> {
  readonly list: PagedList<T>;
  readonly #month: ChosenMonth;
  readonly #life = new Lifetime();

  constructor({ url, record, fields }: RecordKind<T>, month: ChosenMonth) {
    this.#month = month;
    this.list = new PagedList({
      load: (page) => ask.get(url, { ...fields, page, num: PAGE_SIZE, ...month.range }, rowsOf(record)),
      id: ({ id }) => id,
    });
  }

  initState(): void {
    void this.list.refresh();
    this.#life.add(
      reaction(
        () => this.#month.date,
        () => void this.list.restart(),
      ),
    );
    this.#life.add(signedIn.onChange(() => void this.list.restart()));
  }

  dispose(): void {
    this.#life.end();
  }
}

interface Props<T> {
  kind: RecordKind<T>;
  month: ChosenMonth;
  children: (record: T) => ReactNode;
}

export function MonthRecords<T extends { id: string }>({ kind, month, children }: Props<T>) {
  const { list } = usePageState(() => new MonthRecordsState(kind, month));
  return (
    <RefreshList
      list={list}
      className="pb-safe"
      empty={<EmptyWidget image="home/img_blank" text={kind.empty} />}
    >
      {children}
    </RefreshList>
  );
}
