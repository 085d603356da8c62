// Notices of new followers and of the system. What they say stands as JSON in the message's body.
import { readOr } from '../../../model/codec';
import { PrivateMessage } from '../../../model/private_message';
import { WyWager } from '../../../model/prophesy';
import { Reward } from '../../../model/reward';
import { CustomRoute, pageStack } from '../../../routers/page_stack';
import { MyProphesyDetailPage, RechargeDetailPage } from '../../../routers/pages';
import { StartPage } from '../../../utils/start_live_room';
import { MessageType } from '../engine/message_types';

export function readNotice({ body }: PrivateMessage): PrivateMessage | null {
  return readOr(null, () => PrivateMessage.fromText(String(body)));
}

/** What can be opened from a notice, by its type. */
const links: Readonly<Record<number, { label: string; open: (id: string | null) => void }>> = {
  [MessageType.RECHARGE]: {
    label: '查看详情',
    open: (id) => pageStack.push(CustomRoute(RechargeDetailPage, { reward: Reward.create({ id }) })),
  },
  [MessageType.PREDICTION]: {
    label: '立即前往',
    open: (id) => pageStack.push(CustomRoute(MyProphesyDetailPage, { wager: WyWager.create({ id }) })),
  },
  [MessageType.BROADCAST]: {
    label: '立即前往',
    open: (id) => void StartPage.openRoom(id ?? ''),
  },
};

export const linkOf = ({ type }: PrivateMessage) => links[type ?? 0] ?? null;
