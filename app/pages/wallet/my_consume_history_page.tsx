// What the user has spent on gifts and paid for diamonds, month by month.
import { useState } from 'react';
import { ServiceUrl } from '../../http/service_url';
import { giftPicture } from '../../model/gift';
import { Reward } from '../../model/reward';
import { usePage } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { RechargeDetailPage } from '../../routers/pages';
import { DateUtil } from '../../utils/date_util';
import { formatPrice } from '../../utils/number_util';
import { TabBar, TabPager } from '../../widget/bars/tabs';
import { IconButton } from '../../widget/buttons/icon_button';
import { NetImage } from '../../widget/pictures/net_image';
import { ChosenMonth, MonthButton } from '../../widget/dialogs/month_choice';
import { Diamond } from '../../widget/texts/diamond';
import { MonthRecords, type RecordKind } from './month_records';
import { ConsumeDetailPage } from './pages';
import { Price } from './price';

const shared = { record: Reward, fields: { state: true }, empty: '您还没有相关记录哦~' };
const SPENDING: RecordKind<Reward> = { ...shared, url: ServiceUrl.GET_REWARD_LIST };
const RECHARGES: RecordKind<Reward> = { ...shared, url: ServiceUrl.GET_RECHARGE_RECORD_LIST };
const TIME = 'yyyy-MM-dd HH:mm:ss';

export function MyConsumeHistoryPage() {
  const page = usePage();
  const [month] = useState(() => new ChosenMonth());
  const [tab, setTab] = useState(0);
  return (
    <div className="flex h-full flex-col bg-white">
      <header className="flex h-45 shrink-0 items-center pt-safe box-content">
        <span className="flex w-50">
          <IconButton
            icon="personal_center/icon_return"
            label="返回"
            size="mx-16 my-13 size-18 object-contain"
            onClick={page.close}
          />
        </span>
        <div className="mx-auto">
          <TabBar
            titles={['消费记录', '充值明细']}
            index={tab}
            onSelect={setTab}
            isScrollable
            className="h-45"
          />
        </div>
        <span className="w-50" />
      </header>
      <div className="flex shrink-0 justify-center bg-paper">
        <MonthButton month={month} />
      </div>
      <TabPager index={tab} onSettle={setTab}>
        <MonthRecords kind={SPENDING} month={month}>
          {(reward) => <ConsumeItem reward={reward} />}
        </MonthRecords>
        <MonthRecords kind={RECHARGES} month={month}>
          {(reward) => <RechargeItem reward={reward} />}
        </MonthRecords>
      </TabPager>
    </div>
  );
}

const ROW =
  'flex w-full items-center gap-12 border-b-[0.5px] border-line px-16 py-12 text-left active:bg-paper';
const LINE = 'flex items-center justify-between gap-12';

function ConsumeItem({ reward }: { reward: Reward }) {
  const { id, giftId, giftName, giftCount, anchor, createTime } = reward;
  return (
    <button className={ROW} onClick={() => pageStack.push(CustomRoute(ConsumeDetailPage, { id }))}>
      <NetImage
        src={giftPicture(giftId)}
        className="size-45 shrink-0 rounded-full border-[0.5px] border-line bg-paper p-4"
      />
      <span className="min-w-0 grow">
        <span className={`${LINE} text-14 font-semibold`}>
          <span className="min-w-0 truncate">
            {giftName}*{giftCount}
          </span>
          <Price reward={reward} sign="-" />
        </span>
        <span className={`${LINE} mt-6 text-12 text-slate`}>
          <span className="min-w-0 truncate">赠与：{anchor}</span>
          <time className="shrink-0 text-mist">{DateUtil.getFormartData(TIME, createTime)}</time>
        </span>
      </span>
    </button>
  );
}

function RechargeItem({ reward }: { reward: Reward }) {
  const { rechargePrice, rechargeGold, rechargeGiveGold, createTime } = reward;
  return (
    <button className={ROW} onClick={() => pageStack.push(CustomRoute(RechargeDetailPage, { reward }))}>
      <span className="min-w-0 grow">
        <span className={`${LINE} text-14 font-semibold`}>
          充值钻石
          <span className="tabular-nums">-{formatPrice(rechargePrice)}</span>
        </span>
        <span className={`${LINE} mt-6 text-12 text-slate`}>
          <time className="text-mist">{DateUtil.getFormartData(TIME, createTime)}</time>
          <span className="flex items-center gap-4 tabular-nums">
            +{rechargeGold + rechargeGiveGold}
            <Diamond />
          </span>
        </span>
      </span>
    </button>
  );
}
