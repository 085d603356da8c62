// How to reach customer service.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { ServiceInfo } from '../../model/config';
import { clipboard } from '../../platform/clipboard';
import { phoneCall } from '../../platform/phone_call';
import { usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { Loaded } from '../../utils/loaded';
import { ToastUtil } from '../../utils/toast_util';
import { LoadedView } from '../../widget/lists/loaded_view';
import { TitleBar } from '../../widget/bars/title_bar';

class ContactUsPageState {
  readonly service = new Loaded(() =>
    ask.get(ServiceUrl.GET_DICT, { key: 'kfxx' }, (json) => ServiceInfo.fromText(String(json))),
  );

  initState(): void {
    void this.service.load();
  }

  call = (): void => {
    const phone = this.service.value?.phone;
    if (phone) phoneCall.start(phone);
  };

  copyWechat = async (): Promise<void> => {
    const wechat = this.service.value?.wxids;
    if (!wechat) return;
    const isCopied = await clipboard.write(wechat);
    ToastUtil.show(isCopied ? '复制成功' : '复制失败');
  };
}

export function ContactUsPage() {
  const state = usePageState(() => new ContactUsPageState());
  return (
    <div className="flex h-full flex-col bg-white">
      <TitleBar title="联系客服" />
      <div className="no-scrollbar grow overflow-y-auto border-t-8 border-paper px-24 pb-safe">
        <img
          src={ownPicture('personal_center/blank_service')}
          alt=""
          className="mx-auto mt-24 size-180 object-contain"
        />
        <p className="mt-8 mb-24 text-center text-14 text-balance leading-[1.7] text-slate">
          你好，产品使用的过程中如有任何意见、建议、疑问，欢迎添加客服咨询。
        </p>
        <section className="mb-24 rounded-12 border border-line p-20">
          <LoadedView of={state.service}>
            {(service) => (
              <>
                <h2 className="text-16 font-semibold">工作时间</h2>
                <p className="mt-6 mb-20 min-h-20 text-14 text-slate">{service.time}</p>
                <h2 className="text-16 font-semibold">联系我们</h2>
                <ContactButton icon="icon_phone" isReady={Boolean(service.phone)} onTap={state.call}>
                  拨打客服热线
                </ContactButton>
                <ContactButton icon="icon_wechat" isReady={Boolean(service.wxids)} onTap={state.copyWechat}>
                  复制微信号
                </ContactButton>
              </>
            )}
          </LoadedView>
        </section>
      </div>
    </div>
  );
}

interface ButtonProps {
  icon: string;
  isReady: boolean;
  onTap: () => void;
  children: string;
}

function ContactButton({ icon, isReady, onTap, children }: ButtonProps) {
  return (
    <button
      className="pressable mt-12 flex h-48 w-full items-center justify-center gap-8 rounded-8 bg-white text-15 shadow-[0_1px_8px_rgb(0_0_0/9%)] disabled:opacity-50"
      disabled={!isReady}
      onClick={onTap}
    >
      <img src={ownPicture(`personal_center/${icon}`)} alt="" className="size-20 object-contain" />
      {children}
    </button>
  );
}
