// A message in a chat with a partner.
import { openPersonCard } from '../../people/open_person_card';
import type { BubbleProps } from './message_bubble';
import { MessageRow } from './message_row';

export function MessageItem2(props: BubbleProps) {
  return <MessageRow {...props} face={props.session.partner?.face ?? null} onFace={openPersonCard} />;
}
