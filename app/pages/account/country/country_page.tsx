// Lets the user choose a dial code: `CustomRoute(CountryPage, { onChoose })`.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { memo, useEffect, useRef } from 'react';
import {
  hideKeyboardOnEnter,
  hideKeyboardWhenEmpty,
  leaveFieldsWithKeyboard,
} from '../../../platform/keyboard';
import { usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { Lifetime } from '../../../eventbus/lifetime';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { SearchField } from '../../../widget/inputs/search_field';
import { TitleBar } from '../../../widget/bars/title_bar';
import { type Country, LETTERS, datas, hotCountries } from './countries';
import { IndexBar } from './index_bar';

interface Props {
  onChoose: (code: string) => void;
}

interface Group {
  letter: string;
  countries: Country[];
}

const HEADER = 30;
const ROW = 54;
const GLIDE = 300;

const heightOf = ({ countries }: Group) => HEADER + countries.length * ROW;

function grouped(countries: readonly Country[]): Group[] {
  const letters = new Set(countries.map(({ letter }) => letter));
  return [...letters].map((letter) => ({
    letter,
    countries: countries.filter((country) => country.letter === letter),
  }));
}

const everything = grouped([...hotCountries, ...datas]);

/** Where each letter begins in the whole list; a search doesn't change that. */
export const groupOffsets: ReadonlyMap<string, number> = new Map(
  everything.map(({ letter }, index) => [
    letter,
    everything.slice(0, index).reduce((sum, group) => sum + heightOf(group), 0),
  ]),
);

export class CountryPageState {
  searched = '';
  readonly #life = new Lifetime();
  readonly #page: PageEntry;
  readonly #onChoose: (code: string) => void;

  constructor(page: PageEntry, onChoose: (code: string) => void) {
    this.#page = page;
    this.#onChoose = onChoose;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  initState(): void {
    this.#life.add(leaveFieldsWithKeyboard());
  }

  dispose(): void {
    this.#life.end();
  }

  get groups(): Group[] {
    if (this.searched.trim() === '') return everything;
    return grouped(datas.filter(({ name }) => name.includes(this.searched)));
  }

  search(text: string): void {
    this.searched = text;
  }

  choose(code: string): void {
    if (this.#page.isClosing) return;
    this.#onChoose(code);
    this.#page.close();
  }
}

export const CountryPage = observer(function CountryPage({ onChoose }: Props) {
  const state = usePageState((page) => new CountryPageState(page, onChoose));
  const list = useRef<HTMLDivElement>(null);
  const endGlide = useRef(() => {});
  useEffect(() => () => endGlide.current(), []);

  function moveToGroup(index: number) {
    const offset = groupOffsets.get(LETTERS[index]);
    if (offset === undefined || !list.current) return;
    endGlide.current();
    endGlide.current = glide(list.current, offset);
  }

  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title="选择国家/地区" />
      <div className="bg-white px-16 pt-4 pb-10">
        <SearchField
          className="h-38"
          placeholder="输入国家/地区"
          enterKeyHint="done"
          maxLength={15}
          value={state.searched}
          onType={state.search}
          onInput={hideKeyboardWhenEmpty}
          onKeyDown={hideKeyboardOnEnter}
        />
      </div>
      <div className="relative min-h-0 grow">
        <div ref={list} className="no-scrollbar h-full overflow-y-auto overscroll-contain pb-safe">
          {state.groups.map((group) => (
            <GroupSection key={group.letter} group={group} onChoose={state.choose} />
          ))}
          {state.groups.length === 0 && (
            <div className="h-300">
              <EmptyWidget text="没有找到相关国家/地区" />
            </div>
          )}
        </div>
        {state.groups.length > 0 && <IndexBar onSelect={moveToGroup} />}
      </div>
    </div>
  );
});

const GroupSection = memo(function GroupSection({ group, onChoose }: { group: Group } & Props) {
  return (
    // Laid out and painted only near the screen; its height is known before.
    <section style={{ contentVisibility: 'auto', containIntrinsicHeight: heightOf(group) }}>
      <h2
        className="flex h-30 items-center px-16 text-14 font-semibold"
        onClick={() => onChoose(group.countries[0].code)}
      >
        {group.letter === '☆' ? '热门地区' : group.letter}
      </h2>
      {group.countries.map(({ name, code }, index) => (
        <button
          key={index}
          className="flex h-54 w-full items-center border-b-[0.5px] border-line bg-white pr-44 pl-16 text-left text-15 text-ink active:bg-paper"
          onClick={() => onChoose(code)}
        >
          <span className="grow truncate">{name}</span>
          <span className="text-slate tabular-nums">+{code}</span>
        </button>
      ))}
    </section>
  );
});

/** Scrolls there, slowly at first. Returns what ends it. */
function glide(list: HTMLElement, target: number): () => void {
  const from = list.scrollTop;
  const start = performance.now();
  let frame = requestAnimationFrame(function move(now) {
    const done = Math.min(1, Math.max(0, now - start) / GLIDE);
    list.scrollTop = from + (target - from) * done ** 2;
    if (done < 1) frame = requestAnimationFrame(move);
  });
  return () => cancelAnimationFrame(frame);
}
