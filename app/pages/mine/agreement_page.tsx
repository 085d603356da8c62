// An entry of the backend's dictionary: agreements and rules.
import { makeAutoObservable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { answer } from '../../http/ask';
import { DioManager } from '../../http/dio_manager';
import { ServiceUrl } from '../../http/service_url';
import { usePageState } from '../../routers/page_context';
import { CustomScaleRoute, pageStack } from '../../routers/page_stack';
import { PreviewImagesWidget } from '../../routers/pages';
import { ToastUtil } from '../../utils/toast_util';
import { HtmlText } from '../../widget/html_text';
import { LoadingDots } from '../../widget/loading_dots';
import { TitleBar } from '../../widget/title_bar';

const TITLES: Readonly<Record<string, string>> = {
  yhxy: '用户协议',
  czxy: '充值协议',
  lxkf: '联系客服',
  yywfapp: '玩法说明',
  zbgf: '直播规范条例',
  dailyTask: '每日任务',
};

export class AgreementPageState {
  html = '';
  isLoading = true;

  constructor(private readonly dictKey: string) {
    makeAutoObservable<this, 'dictKey'>(this, { dictKey: false }, { autoBind: true });
  }

  get title(): string {
    return TITLES[this.dictKey] ?? '';
  }

  initState(): void {
    void this.load();
  }

  private async load(): Promise<void> {
    const request = DioManager.getInstance().get(ServiceUrl.GET_DICT, { key: this.dictKey });
    const entry = await answer(request, readHtml);
    runInAction(() => {
      this.isLoading = false;
      if (entry.ok) this.html = entry.value;
    });
    if (!entry.ok) ToastUtil.show(entry.message);
  }
}

function readHtml(json: unknown): string {
  if (typeof json !== 'string') throw new TypeError('not a text');
  return json;
}

export const AgreementPage = observer(function AgreementPage({ dictKey }: { dictKey: string }) {
  const state = usePageState(() => new AgreementPageState(dictKey));
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title={state.title} />
      <div className="grow overflow-y-auto border-t-8 border-paper px-16 pt-16 pb-safe">
        {state.isLoading ? (
          <LoadingDots />
        ) : (
          <HtmlText
            html={state.html}
            className="selectable mb-24 text-15 leading-[1.8] text-ink [&_p]:mb-12"
            onLink={() => {}}
            onPicture={(address) =>
              pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images: [address] }))
            }
          />
        )}
      </div>
    </div>
  );
});
