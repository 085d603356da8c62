// A page of the web inside the app. Those that refuse that open in the browser.
import { makeAutoObservable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type WebPage, webPages } from '../../platform/web_pages';
import { usePageState } from '../../routers/page_context';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { LoadingDots } from '../../routers/loading_dots';
import { TitleBar } from '../../widget/bars/title_bar';

class WebviewPageState {
  page: WebPage | null = null;
  readonly #url: string;
  readonly #firstTitle: string;

  constructor(url: string, firstTitle: string) {
    this.#url = url;
    this.#firstTitle = firstTitle;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get title(): string {
    return this.page?.title || this.#firstTitle;
  }

  initState(): void {
    void this.load();
  }

  private async load(): Promise<void> {
    const page = await webPages.find(this.#url);
    runInAction(() => (this.page = page));
  }

  openOutside(): void {
    webPages.openOutside(this.page?.address ?? this.#url);
  }
}

export const WebviewPage = observer(function WebviewPage({ url, title }: { url: string; title: string }) {
  const state = usePageState(() => new WebviewPageState(url, title));
  const { page } = state;
  return (
    <div className="flex h-full flex-col bg-white pb-safe">
      <TitleBar title={state.title} />
      <div className="relative min-h-0 grow border-t border-line">
        {!page && <LoadingDots />}
        {page?.frame && (
          <iframe
            title={state.title}
            src={page.frame.address}
            sandbox={page.frame.sandbox}
            referrerPolicy="strict-origin-when-cross-origin"
            className="absolute inset-0 size-full"
          />
        )}
        {page && !page.frame && (
          <div className="flex h-full flex-col items-center justify-center gap-24 pb-80">
            <div className="h-230">
              <EmptyWidget text="该网页需要在浏览器中打开" />
            </div>
            <button
              className="pressable h-44 w-200 rounded-full bg-gold text-15 font-semibold text-white"
              onClick={state.openOutside}
            >
              在浏览器中打开
            </button>
          </div>
        )}
      </div>
    </div>
  );
});
