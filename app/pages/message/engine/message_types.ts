// What private messages are about, and which conversation they belong to.
import type { PrivateMessage } from '../../../model/private_message';

/** `type` of a message. */
export const MessageType = {
  TEXT: 1,
  PICTURE: 2,
  VIDEO: 3,
  VOICE: 4,
  FOLLOWER: 100,
  RECHARGE: 101,
  PREDICTION: 102,
  SYSTEM: 103,
  BROADCAST: 104,
  INVITED: 200,
  DISSOLVED: 202,
  GROUP_MUTED: 203,
  GROUP_UNMUTED: 204,
  MEMBER_MUTED: 205,
  MEMBER_UNMUTED: 206,
  REMOVED: 207,
  INVITED_ME: 208,
  RENAMED: 209,
  NEW_NOTICE: 210,
  INVITING_CHANGED: 212,
  MEMBERS_REMOVED: 230,
  RECALLED_BY_ME: 666,
  RECALLED: 777,
} as const;

/** `isChat` of an own message: why it did not arrive. Empty once the service has told the id that it has given it. */
export const Delivery = {
  /** On its way. */
  SENDING: 0,
  REFUSED: 1,
  CLOSED: 2,
  /** The service has it, under an id that it hasn't told. */
  TAKEN: 3,
  FAILED: 4,
  /** Failed, and a new message was made of it. */
  SENT_AGAIN: 5,
} as const;

/** Of an own message: nothing is known that kept it from its readers. */
export const mayHaveArrived = ({ isChat }: Pick<PrivateMessage, 'isChat'>) =>
  isChat === null || isChat === Delivery.SENDING || isChat === Delivery.TAKEN;

type Types = readonly [first: number, last: number];
/** Notices of followers and of the system. They name a user too, but were never said in a chat. */
export const NOTICES: Types = [100, 199];
export const SYSTEM_NOTICES: Types = [MessageType.RECHARGE, MessageType.BROADCAST];

export const CHAT_TYPES: Types = [MessageType.TEXT, MessageType.VOICE];
export const FILE_TYPES: Types = [MessageType.PICTURE, MessageType.VOICE];
const TASKS: Types = [400, 405];
const GROUP_CHANGES: Types = [MessageType.RENAMED, MessageType.INVITING_CHANGED];

const isWithin =
  ([first, last]: Types) =>
  (type: number | null): boolean =>
    type !== null && type >= first && type <= last;
export const isChatType = isWithin(CHAT_TYPES);
export const isFileType = isWithin(FILE_TYPES);
export const isNotice = isWithin(NOTICES);
export const isSystemType = isWithin(SYSTEM_NOTICES);
export const isTask = isWithin(TASKS);
const isGroupChange = isWithin(GROUP_CHANGES);
/** The user is no longer in the group, or it is no more. */
export const isEnd = (type: number | null) => type === MessageType.DISSOLVED || type === MessageType.REMOVED;
/** What the phone keeps as messages. The others only have an effect. */
export const isKept = (type: number | null) =>
  !isTask(type) && !isEnd(type) && !isGroupChange(type) && type !== MessageType.MEMBERS_REMOVED;

/** One partner's or one group's messages. Ids of users and of groups may be equal. */
export interface ConversationKey {
  readonly isGroup: boolean;
  /** Of the partner or the group. */
  readonly id: string;
}

export function isGroupMessage({ roomId }: Pick<PrivateMessage, 'roomId'>): boolean {
  return roomId !== null && roomId !== '' && roomId !== 'null';
}

export function conversationOf(message: Pick<PrivateMessage, 'roomId' | 'userId'>): ConversationKey {
  const isGroup = isGroupMessage(message);
  return { isGroup, id: (isGroup ? message.roomId : message.userId) ?? '' };
}

export const nameOf = ({ isGroup, id }: ConversationKey): string => `${isGroup ? 'group' : 'user'} ${id}`;

export function isSameConversation(one: ConversationKey, other: ConversationKey): boolean {
  return one.isGroup === other.isGroup && one.id === other.id;
}

/** What happened in a group, told as a line of its chat. */
const groupNotices: readonly (number | null)[] = [
  MessageType.INVITED,
  MessageType.GROUP_MUTED,
  MessageType.GROUP_UNMUTED,
  MessageType.MEMBER_MUTED,
  MessageType.MEMBER_UNMUTED,
  MessageType.INVITED_ME,
  MessageType.MEMBERS_REMOVED,
];
export const isGroupNotice = (type: number | null) => groupNotices.includes(type);

/** Other notices have an effect, but no line of their own. */
export const isShownInChat = (type: number | null) =>
  isChatType(type) ||
  isGroupNotice(type) ||
  type === MessageType.RECALLED_BY_ME ||
  type === MessageType.RECALLED;
