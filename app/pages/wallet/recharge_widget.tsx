// The sheet in which viewers of a room buy diamonds.
import { usePageState } from '../../routers/page_context';
import { SheetFrame } from '../../widget/dialogs/sheet_frame';
import { RechargePanel } from './recharge_panel';
import { RechargeState } from './recharge_state';

export function RechargeWidget({ isBlack }: { isBlack: boolean }) {
  const state = usePageState((page) => new RechargeState({ onPaid: page.close }));
  return (
    <SheetFrame label="充值" isBlack={isBlack} className="h-390">
      <RechargePanel state={state} />
    </SheetFrame>
  );
}
