// A list in memory with a field above it that filters it by name.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { VList } from 'virtua';
import { hideKeyboardOnEnter, hideKeyboardWhenEmpty, leaveFieldsWithKeyboard } from '../../platform/keyboard';
import { EmptyWidget } from './empty_widget';
import { SearchField } from '../inputs/search_field';

const LONGEST = 15;

interface Options<T> {
  rows: () => readonly T[];
  nameOf: (row: T) => string | null;
}

export class Search<T> {
  text = '';
  wasUsed = false;
  readonly #options: Options<T>;

  constructor(options: Options<T>) {
    this.#options = options;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get term(): string {
    return this.text.trim().toLowerCase();
  }

  get found(): readonly T[] {
    const { rows, nameOf } = this.#options;
    if (!this.term) return rows();
    return rows().filter((row) => nameOf(row)?.toLowerCase().includes(this.term));
  }

  type(text: string): void {
    this.text = text;
    this.wasUsed = true;
  }
}

interface Props<T> {
  search: Search<T>;
  hint: string;
  /** Said when there are no rows at all, and when none fits. */
  empty: string;
  /** Said in place of `empty` after a search. */
  cleared?: string;
  notFound: string;
  keyOf: (row: T) => string | null;
  children: (row: T) => ReactNode;
}

export const SearchedList = observer(function SearchedList<T>(props: Props<T>) {
  const { search, hint, notFound, keyOf, children } = props;
  useEffect(leaveFieldsWithKeyboard, []);
  const empty = (search.wasUsed && props.cleared) || props.empty;
  return (
    <div className="flex h-full flex-col bg-white">
      <SearchBox search={search} hint={hint} />
      {search.found.length > 0 ? (
        <VList className="no-scrollbar min-h-0 grow overscroll-contain">
          {search.found.map((row, index) => (
            <div key={keyOf(row) ?? index}>{children(row)}</div>
          ))}
        </VList>
      ) : (
        <div className="min-h-0 grow pb-60">
          <EmptyWidget image="video_message/blank_message" text={search.term ? notFound : empty} />
        </div>
      )}
    </div>
  );
}) as <T>(props: Props<T>) => ReactNode;

const SearchBox = observer(function SearchBox<T>({ search, hint }: Pick<Props<T>, 'search' | 'hint'>) {
  return (
    <div className="shrink-0 px-16 py-10">
      <SearchField
        placeholder={hint}
        aria-label={hint}
        enterKeyHint="done"
        maxLength={LONGEST}
        value={search.text}
        onType={search.type}
        onInput={hideKeyboardWhenEmpty}
        onKeyDown={hideKeyboardOnEnter}
      />
    </div>
  );
});
