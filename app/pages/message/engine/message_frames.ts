// The frames of the private-message service: JSON objects named by `id`.
import { md5 } from 'js-md5';
import { type Json, any_, int, record, text, type RecordOf } from '../../../model/codec';
import { FileInfo, PrivateMessage } from '../../../model/private_message';
import { messageOrder } from './message_order';
import { serviceClock } from './service_clock';
import {
  type ConversationKey,
  conversationOf,
  isChatType,
  isFileType,
  isGroupMessage,
  isShownInChat,
  nameOf,
} from './message_types';

/** What the other fields hold depends on the frame. */
const Frame = record('frame', { id: text, msgId: any_, time: any_, body: any_, list: any_ });
export type Frame = RecordOf<typeof Frame>;

const { id, msgId, roomId, userId, nickname, face, sex, userLevel, body, type, time, count } =
  PrivateMessage.fields;
const told = { id, msgId, roomId, userId, nickname, face, sex, userLevel, body, type, time, count };
/** Whatever else the service says of a message is nothing to the phone's own record of it. */
const Message = record('message', told);

const Recall = record('recall', { msgId, roomId, userId, nickname, face, time });

const Size = record('size', { size: int });
const Limits = record('limits', {
  video: { kind: 'one', record: () => Size },
  image: { kind: 'one', record: () => Size },
});

/** Null for what isn't a frame. */
export function readFrame(frameText: string): Frame | null {
  return orNull(() => Frame.fromText(frameText));
}

/** Largest picture and video that may be sent, in bytes; 0 is no limit. */
export function readLimits({ body }: Frame) {
  const limits = orNull(() => Limits.fromText(String(body)));
  return { image: limits?.image?.size ?? 0, video: limits?.video?.size ?? 0 };
}

/** The message of an `im.receive`, under its own id. */
export function readMessage(frameText: string): PrivateMessage | null {
  return orNull(() => {
    const message = Message.fromText(frameText);
    return readTold(message, message.msgId);
  });
}

/** What is left of a message that its sender has taken back. */
export function readRecall(frameText: string): PrivateMessage | null {
  return orNull(() => {
    const recall = Recall.fromText(frameText);
    const time = serviceClock.saidAt(recall.time);
    return PrivateMessage.create({ ...recall, id: recall.msgId, roomId: groupOf(recall), time });
  });
}

/** Those of a history or an unread summary that can be read, oldest first. */
export function readList({ list }: Frame): PrivateMessage[] {
  if (!Array.isArray(list)) return [];
  const messages = list.flatMap(
    (each: Json) =>
      orNull(() => {
        const message = Message.fromJson(each);
        return readTold(message, message.id);
      }) ?? [],
  );
  const ids = messages.filter(({ type }) => isChatType(type)).map(({ id }) => id ?? '');
  const [first, last] = [messages[0]?.time ?? 0, messages.at(-1)?.time ?? 0];
  // Where all is of one second, only the ids can tell. Two random ones fall as often as not.
  const areReversed = first >= last && messageOrder.areReversed(ids);
  messageOrder.compareInTurn(areReversed ? ids.toReversed() : ids);
  const isNewestFirst = first > last || areReversed;
  return (isNewestFirst ? messages.toReversed() : messages).toSorted(
    (one, other) => (one.time ?? 0) - (other.time ?? 0),
  );
}

/** One that came without an id is told from others by what it says. */
function readTold(message: RecordOf<typeof Message>, id: string | null): PrivateMessage {
  const { userId, type, time, body } = message;
  // It would be a chat that nobody can open or delete.
  if (isShownInChat(type) && !conversationOf(message).id) throw new TypeError('said by nobody');
  const says = () => md5(JSON.stringify([nameOf(conversationOf(message)), userId, type, time, body]));
  const inChat = { roomId: groupOf(message), time: serviceClock.saidAt(time) };
  return withoutLocalFile(PrivateMessage.create({ ...message, ...inChat, id: id || says() }));
}

/** Null is the only name for none: by any other, all private chats would pass for one group. */
const groupOf = (message: Pick<PrivateMessage, 'roomId'>) =>
  isGroupMessage(message) ? message.roomId : null;

/** What another phone says about its files is nothing to this one. */
function withoutLocalFile(message: PrivateMessage): PrivateMessage {
  if (!isFileType(message.type) || message.body === null) return message;
  const info = { ...readFileInfo(message), localFile: null, localUrl: null, rate: null };
  return { ...message, body: JSON.stringify(FileInfo.toJson(info)) };
}

/** The file of a picture, video or voice message; empty when its body can't be read. */
export function readFileInfo({ body }: Pick<PrivateMessage, 'body'>): FileInfo {
  return orNull(() => FileInfo.fromText(String(body))) ?? FileInfo.create();
}

const partner = ({ isGroup, id }: ConversationKey) => (isGroup ? { roomId: id } : { userId: id });
const kind = ({ isGroup }: ConversationKey) => (isGroup ? 'many' : 'single');

export const sentFrames = {
  unread: (isGroup: boolean) => JSON.stringify({ id: `im.unread.${isGroup ? 'many' : 'single'}` }),
  history: (of: ConversationKey) => JSON.stringify({ id: `im.history.${kind(of)}`, ...partner(of) }),
  /** `time` names the message in the answer. */
  send: (to: ConversationKey, { body }: PrivateMessage, time: number) =>
    JSON.stringify({ id: `im.send.${kind(to)}`, ...partner(to), body, time }),
  recall: (to: ConversationKey, { id }: PrivateMessage) =>
    JSON.stringify({ id: `im.recall.${kind(to)}`, ...partner(to), body: id }),
};

function orNull<T>(read: () => T): T | null {
  try {
    return read();
  } catch (fault) {
    console.warn('Unreadable message:', fault instanceof Error ? fault.message : fault);
    return null;
  }
}
