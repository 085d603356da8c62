// A single gift that the user gave.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { giftPicture } from '../../model/gift';
import { Reward } from '../../model/reward';
import { DateUtil } from '../../utils/date_util';
import { NetImage } from '../../widget/pictures/net_image';
import { DetailFrame } from './detail_frame';
import { Price } from './price';
import { RecordLines } from './record_lines';

const GIFT = 1;

export function ConsumeDetailPage({ id }: { id: string }) {
  return (
    <DetailFrame title="消费明细" load={() => ask.get(ServiceUrl.GET_REWARD, { id }, Reward.fromJson)}>
      {(reward) => (
        <>
          <div className="flex flex-col items-center gap-12 py-30 text-28 font-semibold">
            <NetImage src={giftPicture(reward.giftId)} className="size-80" style={{ background: 'none' }} />
            <Price reward={reward} sign="-" />
          </div>
          <RecordLines
            lines={[
              ['礼物名称', reward.giftName],
              ['消费类型', reward.type === GIFT ? '礼物打赏' : '暂未定义'],
              ['消费数量', reward.giftCount],
              ['消费金额', <Price key="price" reward={reward} />],
              ['赠与主播', reward.anchor],
              ['直播间名', reward.room],
              ['消费时间', DateUtil.getFormartData('yyyy-MM-dd HH:mm:ss', reward.createTime)],
              ['订单编号', reward.id],
              ['备注', reward.remark],
            ]}
          />
        </>
      )}
    </DetailFrame>
  );
}
