// An entry of the backend's dictionary: agreements and rules.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { usePageState } from '../../routers/page_context';
import { CustomScaleRoute, pageStack } from '../../routers/page_stack';
import { PreviewImagesWidget } from '../../routers/pages';
import { Loaded } from '../../utils/loaded';
import { HtmlText } from '../../widget/texts/html_text';
import { LoadedView } from '../../widget/lists/loaded_view';
import { TitleBar } from '../../widget/bars/title_bar';

const TITLES: Readonly<Record<string, string>> = {
  yhxy: '用户协议',
  czxy: '充值协议',
  lxkf: '联系客服',
  yywfapp: '玩法说明',
  zbgf: '直播规范条例',
  dailyTask: '每日任务',
};

class AgreementPageState {
  readonly html: Loaded<string>;

  constructor(private readonly dictKey: string) {
    this.html = new Loaded(() => ask.get(ServiceUrl.GET_DICT, { key: this.dictKey }, readHtml));
  }

  get title(): string {
    return TITLES[this.dictKey] ?? '';
  }

  initState(): void {
    void this.html.load();
  }
}

function readHtml(json: unknown): string {
  if (typeof json !== 'string') throw new TypeError('not a text');
  return json;
}

export function AgreementPage({ dictKey }: { dictKey: string }) {
  const state = usePageState(() => new AgreementPageState(dictKey));
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={state.title} />
      <div className="grow overflow-y-auto border-t-8 border-paper px-16 pt-16 pb-safe">
        <LoadedView of={state.html}>
          {(html) => (
            <HtmlText
              html={html}
              className="selectable mb-24 text-15 leading-[1.8] text-ink [&_p]:mb-12"
              onLink={() => {}}
              onPicture={(address) =>
                pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images: [address] }))
              }
            />
          )}
        </LoadedView>
      </div>
    </div>
  );
}
