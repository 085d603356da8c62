// What happened in a group, as a line between its messages.
import { signedIn } from '../../../http/signed_in';
import { type RecordOf, listOf, readOr, record, text } from '../../../model/codec';
import type { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import { isolated } from '../../../utils/isolated';
import { membersOf } from '../engine/group_cache';
import { MessageType } from '../engine/message_types';

export function GroupNotice({ group, message }: { group: Group; message: PrivateMessage }) {
  const { type } = message;
  switch (type) {
    case MessageType.INVITED: {
      const { userId, nickname, members } = readEvent(message);
      return (
        <>
          <Name>{userId === signedIn.id ? '你' : nickname}</Name> 邀请 <Name>{namesOf(members)}</Name>{' '}
          加入群聊
        </>
      );
    }
    case MessageType.INVITED_ME:
      return (
        <>
          <Name>{readEvent(message).nickname}</Name> 邀请 <Name>你</Name> 加入群聊
        </>
      );
    case MessageType.GROUP_MUTED:
      return '管理员已设置全场禁言';
    case MessageType.GROUP_UNMUTED:
      return '管理员已设置恢复发言';
    case MessageType.MEMBER_MUTED:
    case MessageType.MEMBER_UNMUTED:
      return (
        <>
          <Name>{nameOf(group, readEvent(message).userId)}</Name>
          <b className="font-semibold"> 被管理员</b>
          {type === MessageType.MEMBER_MUTED ? '禁言' : '解禁'}
        </>
      );
    case MessageType.MEMBERS_REMOVED:
      return (
        <>
          <Name>你 </Name> 将 <Name>{namesOf(readPeople(message))}</Name> 移出群聊
        </>
      );
    default:
      return null;
  }
}

/** One or several. */
function Name({ children }: { children: string | null | (string | null)[] }) {
  return <b className="font-semibold text-gold">{[children].flat().map(isolated).join('、')}</b>;
}

const GroupEvent = record('GroupEvent', {
  userId: text,
  nickname: text,
  members: listOf(() => PrivateMessage),
});

/** Who did it, and to whom. */
function readEvent({ body }: PrivateMessage): RecordOf<typeof GroupEvent> {
  return readOr(GroupEvent.create(), () => GroupEvent.fromText(String(body)));
}

function readPeople({ body }: PrivateMessage): PrivateMessage[] {
  return readOr([], () => PrivateMessage.listFromText(String(body)));
}

const namesOf = (people: readonly PrivateMessage[] | null) => (people ?? []).map(({ nickname }) => nickname);

const nameOf = (group: Group, id: string | null) =>
  membersOf(group).find(({ userId }) => userId === id)?.nickname ?? '群成员';
