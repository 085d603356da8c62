// The search page: hot keywords and earlier searches, or what was found in three tabs.
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { usePage, usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { SearchField } from '../../widget/inputs/search_field';
import { useRetry } from '../../widget/lists/use_retry';
import { Tabs } from '../../widget/bars/tabs';
import { HomeSearchPageState } from './home_search_page_state';
import { SearchAnchorResult, SearchResult, SearchVideoResult } from './search_result';

export const HomeSearchPage = observer(function HomeSearchPage({ hint }: { hint?: string }) {
  const state = usePageState(() => new HomeSearchPageState(hint));
  useRetry(state.fillGaps);
  return (
    <div className="flex h-full flex-col bg-white pt-safe">
      <SearchBar state={state} />
      <div className="min-h-0 grow">
        {state.term ? (
          <Tabs titles={state.tabTitles} index={state.tab} onSelect={state.showTab} className="h-45">
            <SearchResult found={state.rooms} />
            <SearchVideoResult found={state.videos} />
            <SearchAnchorResult found={state.users} />
          </Tabs>
        ) : (
          <Suggestions state={state} />
        )}
      </div>
    </div>
  );
});

interface Props {
  state: HomeSearchPageState;
}

const SearchBar = observer(function SearchBar({ state }: Props) {
  const page = usePage();
  const field = useRef<HTMLInputElement>(null);
  // Scrolling there would tear at a page that is still sliding in.
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  return (
    <form
      role="search"
      className="flex h-50 shrink-0 items-center border-b border-line pl-16"
      onSubmit={(event) => {
        event.preventDefault();
        field.current?.blur();
        state.submit();
      }}
    >
      <SearchField
        ref={field}
        className="h-34 min-w-0 grow"
        enterKeyHint="search"
        aria-label="搜索"
        autoComplete="off"
        placeholder={state.hint}
        value={state.text}
        onType={state.type}
      />
      <button
        type="button"
        className="pressable h-full shrink-0 px-16 text-14 text-slate"
        onClick={page.close}
      >
        取消
      </button>
    </form>
  );
});

const Suggestions = observer(function Suggestions({ state }: Props) {
  return (
    <div className="flex h-full flex-col">
      <section className="shrink-0 px-16 pt-16">
        <Heading icon="search_result/icon_hot" title="热门搜索" />
        <div className="mt-12 flex flex-wrap gap-x-6 gap-y-10">
          {state.hotKeywords.map((keyword) => (
            <button
              key={keyword}
              className="pressable h-30 max-w-full truncate rounded-full bg-[#f5f6f7] px-14 text-13"
              onClick={() => state.search(keyword)}
            >
              {keyword}
            </button>
          ))}
        </div>
      </section>
      {state.newestFirst.length > 0 && <History state={state} />}
    </div>
  );
});

const History = observer(function History({ state }: Props) {
  return (
    <section className="mt-20 flex min-h-0 grow flex-col">
      <div className="flex items-center justify-between px-16">
        <Heading icon="search_result/icon_history" title="搜索记录" />
        <button
          className="pressable -m-10 shrink-0 p-10"
          aria-label="清空搜索记录"
          onClick={state.clearHistory}
        >
          <img src={ownPicture('home/icon_delete2')} alt="" className="size-20" />
        </button>
      </div>
      <ul className="no-scrollbar mt-6 min-h-0 grow overflow-y-auto pb-safe">
        {state.newestFirst.map((term) => (
          <li key={term} className="mx-16 flex h-44 items-center border-b-[0.5px] border-line">
            <button
              className="pressable h-full min-w-0 grow truncate text-left text-14"
              onClick={() => state.search(term)}
            >
              {term}
            </button>
            <button
              className="pressable -mr-10 shrink-0 p-10"
              aria-label={`删除${term}`}
              onClick={() => state.removeFromHistory(term)}
            >
              <img src={ownPicture('home/icon_delete1')} alt="" className="size-20" />
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
});

function Heading({ icon, title }: { icon: string; title: string }) {
  return (
    <h2 className="flex items-center gap-8 text-14 font-bold">
      <img src={ownPicture(icon)} alt="" className="size-15" />
      {title}
    </h2>
  );
}
