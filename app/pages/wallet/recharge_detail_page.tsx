// A single purchase of diamonds.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { Reward } from '../../model/reward';
import { DateUtil } from '../../utils/date_util';
import { formatPrice } from '../../utils/number_util';
import { Diamond } from '../../widget/texts/diamond';
import { DetailFrame } from './detail_frame';
import { RecordLines } from './record_lines';

const CHANNELS: Readonly<Record<string, string>> = {
  WECHAT_APP: '微信app支付',
  WECHAT_MWEB: '微信H5支付',
  WECHAT_NATIVE: '微信Native支付(电脑网页)',
  WECHAT_JSAPI: '微信内支付',
};

/** A record that holds nothing but its id, as notices name it, is loaded first. */
export function RechargeDetailPage({ reward }: { reward: Reward }) {
  return (
    <DetailFrame
      title="充值明细"
      known={reward.createTime ? reward : undefined}
      load={() => ask.get(ServiceUrl.GET_RECHARGE_RECORD, { id: reward.id }, Reward.fromJson)}
    >
      {({ rechargeGold, rechargeGiveGold, rechargePrice, tradeType, tradeNo, createTime }) => (
        <>
          <p className="flex items-center justify-center gap-6 py-30 text-28 font-semibold tabular-nums">
            +{rechargeGold}
            <Diamond className="size-16" />
          </p>
          <RecordLines
            lines={[
              ['充值内容', '钻石充值'],
              ['支付金额', `￥${formatPrice(rechargePrice)}`],
              [
                '到账钻石',
                <span key="gold" className="flex items-center gap-4">
                  {rechargeGold + rechargeGiveGold}
                  <Diamond className="size-16" />
                </span>,
              ],
              ['支付方式', CHANNELS[tradeType] ?? '微信支付'],
              ['充值时间', DateUtil.getFormartData('yyyy-MM-dd HH:mm:ss', createTime)],
              ['订单编号', tradeNo],
              ['备注', '暂无备注'],
            ]}
          />
        </>
      )}
    </DetailFrame>
  );
}
