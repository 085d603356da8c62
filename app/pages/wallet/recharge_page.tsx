// The page on which one buys diamonds.
import { observer } from 'mobx-react-lite';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AgreementPage } from '../../routers/pages';
import { TitleBar } from '../../widget/bars/title_bar';
import { BigButton } from '../../widget/buttons/big_button';
import { Confirming, RechargeChoice } from './recharge_panel';
import { RechargeState } from './recharge_state';

export const RechargePage = observer(function RechargePage() {
  const state = usePageState(() => new RechargeState());
  return (
    <div className="flex h-full flex-col bg-white text-ink">
      <TitleBar title="充值钻石" />
      <div className="min-h-0 grow overflow-y-auto border-t-8 border-paper pb-safe">
        <RechargeChoice state={state} />
        <div className="px-12 pt-24 pb-24">
          <BigButton isEnabled={state.chosen !== null} onTap={() => void state.getTradeNo()}>
            {state.isOrdering ? '正在下单…' : '确认支付'}
          </BigButton>
          <div className="flex h-32 items-center justify-center">
            <Confirming />
          </div>
          <p className="text-center text-12 text-slate">
            确认支付表示您已同意本平台
            <button
              className="pressable py-8 text-gold"
              onClick={() => pageStack.push(CustomRoute(AgreementPage, { dictKey: 'czxy' }))}
            >
              充值服务协议
            </button>
          </p>
        </div>
      </div>
    </div>
  );
});
