import { Gift } from '../../model/gift';
import { RoomMessage } from '../../model/room_message';
import { RewardRecordWidget } from '../../pages/livingroom/gifts/reward_record_widget';
import { showSheet } from '../../routers/page_stack';
import type { Exhibit } from '../exhibit';

const gifts = [Gift.create({ id: 4, name: '鼓掌', gold: 5 })];

const given = (username: string, giftId: number, giftName: string, giftCount: number) =>
  RoomMessage.create({ type: 2, username, content: JSON.stringify({ giftId, giftName, giftCount }) });

const opener = (mListMessageGifts: RoomMessage[]) => () => (
  <button
    className="mx-16 h-36 rounded-4 bg-gold px-20 text-14 text-white"
    onClick={() => showSheet(RewardRecordWidget, { mListGifts: gifts, mListMessageGifts })}
  >
    Open
  </button>
);

export default {
  title: 'Gift record of a broadcast',
  states: {
    Gifts: opener([given('熬夜看球的小王', 4, '鼓掌', 66), given('远方来的'.repeat(8), 20, '球场', 99999)]),
    'None yet': opener([]),
  },
} satisfies Exhibit;
