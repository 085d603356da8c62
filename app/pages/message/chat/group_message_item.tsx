// A message in a group, or what happened there.
import { observer } from 'mobx-react-lite';
import type { Group } from '../../../model/group';
import { openMemberCard } from '../group/member_card';
import { isGroupNotice } from '../engine/message_types';
import { GroupNotice } from './group_notice';
import type { BubbleProps } from './message_bubble';
import { Line, MessageRow } from './message_row';

export const GroupMessageItem = observer(function GroupMessageItem(props: BubbleProps & { group: Group }) {
  const { group, message } = props;
  if (isGroupNotice(message.type)) {
    return (
      <Line>
        <GroupNotice group={group} message={message} />
      </Line>
    );
  }
  return <MessageRow {...props} face={message.face} onFace={(userId) => openMemberCard(group, userId)} />;
});
