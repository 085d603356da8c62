// A message of the user's own, as it begins.
import { signedIn } from '../../../http/signed_in';
import { PrivateMessage, newMessageId } from '../../../model/private_message';
import { network } from '../../../platform/network';
import { type ConversationKey, Delivery } from '../engine/message_types';
import { serviceClock } from '../engine/service_clock';

interface Chat {
  readonly key: ConversationKey;
  readonly partner: PrivateMessage | null;
  readonly messages: readonly PrivateMessage[];
}

export function makeOwn(chat: Chat, type: number, body: string): PrivateMessage {
  const { key, partner, messages } = chat;
  const id = newMessageId();
  const { id: selfId, username, face } = signedIn.copy();
  const sender = partner
    ? { userId: key.id, nickname: partner.nickname, face: partner.face }
    : { userId: selfId, nickname: username, face, roomId: key.id };
  return PrivateMessage.create({
    ...sender,
    id,
    msgId: id,
    self: 1,
    selfId,
    body,
    type,
    // An answer stays below what it answers, whatever the phone's clock says. The service's time follows.
    time: Math.max(serviceClock.now, messages.at(-1)?.time ?? 0),
    isChat: deliveryAtFirst(key),
  });
}

/** Notes to oneself stay on the phone. */
export const isWithSelf = ({ isGroup, id }: ConversationKey): boolean => !isGroup && id === signedIn.id;

function deliveryAtFirst(key: ConversationKey): number | null {
  if (isWithSelf(key)) return null;
  return network.isOffline() ? Delivery.FAILED : Delivery.SENDING;
}
