// A message in a chat with a partner.
import { openPersonCard } from '../../people/open_person_card';
import { type ItemProps, MessageRow } from './message_row';

export function MessageItem2(props: ItemProps) {
  return <MessageRow {...props} face={props.session.partner?.face ?? null} onFace={openPersonCard} />;
}
