// The frames of the room chat: JSON objects named by `id`.
import { always, int, listOf, record, type RecordOf, text } from '../../../model/codec';
import { ProphesyData } from '../../../model/prophesy';
import type { UserInfo } from '../../../model/user_info';

/** What `im.receive` tells by its `type`. Every other number is a line of that kind. */
export const RoomCode = {
  FOLLOW: 3,
  LIVE: 8,
  ENDED: 9,
  ANCHOR_BANNED: 10,
  ANCHOR_UNBANNED: 11,
  PAUSED: 12,
  ROOM_MUTED: 13,
  ROOM_UNMUTED: 14,
} as const;

const uid = record('uid', { uid: text });
const userid = record('userid', { userid: text });
const inBody = record('body', { body: text, time: int });

/** Whatever else the service says of a member is nothing to the room. */
const Member = record('member', {
  uid: always(text),
  userid: always(text),
  username: always(text),
  face: always(text),
  userGrade: always(int),
  anchorGrade: always(int),
});
export type Member = RecordOf<typeof Member>;

const received = {
  'im.connect': uid,
  'im.user.list': record('im.user.list', { data: listOf(() => Member) }),
  'im.join': Member,
  'im.new': uid,
  'im.leave': uid,
  'im.ban': userid,
  'im.unban': userid,
  'im.receive': record('im.receive', {
    type: int,
    content: always(text),
    anchor: int,
    uid: text,
    body: text,
  }),
  'im.prophesy': inBody,
  'im.wager': inBody,
  'im.prophesy.finish': inBody,
  'im.prophesy.close': inBody,
};
type Received = typeof received;

const codes: unknown[] = Object.values(RoomCode);
/** What an `im.receive` tells by its `type`; its other keys may hold anything. */
function usedOf({ type, content, anchor, uid, body }: Record<string, unknown>) {
  if (type === RoomCode.FOLLOW) return { type, body };
  return codes.includes(type) ? { type } : { type, content, anchor, uid };
}

export type RoomFrame = { [Id in keyof Received]: { id: Id } & RecordOf<Received[Id]> }[keyof Received];
export type ReceivedLine = Extract<RoomFrame, { id: 'im.receive' }>;

/** Null for a frame that means nothing to the room, or whose values are of the wrong kind. */
export function readFrame(frameText: string): RoomFrame | null {
  try {
    const json: unknown = JSON.parse(frameText);
    if (typeof json !== 'object' || json === null || !('id' in json)) return null;
    const { id } = json;
    if (typeof id !== 'string' || !Object.hasOwn(received, id)) return null;
    // The key chose the record, which the compiler can't follow.
    const used = id === 'im.receive' ? usedOf({ ...json }) : json;
    return { ...received[id as keyof Received].fromJson(used), id } as RoomFrame;
  } catch {
    return null;
  }
}

/** The user of a follow notice; empty when it can't be read. */
export function readFollower(body: string | null): string {
  try {
    return userid.fromText(body ?? '').userid ?? '';
  } catch {
    return '';
  }
}

/** What happens to a room's predictions. */
export type PredictionNews = { time: number } & (
  | { kind: 'opened'; prophesy: ProphesyData }
  | { kind: 'staked'; prophesyId: string; userId: string; wager1: number; wager2: number }
  | { kind: 'decided'; prophesyId: string; answer: number }
  | { kind: 'closed'; prophesyId: string }
);

const Change = record('prediction', {
  prophesyId: text,
  userId: text,
  wager1: int,
  wager2: int,
  answer: int,
});

/** Null for other frames, and for bodies that can't be read. */
export function readPrediction(frame: RoomFrame): PredictionNews | null {
  if (!('body' in frame) || frame.id === 'im.receive') return null;
  const time = frame.time ?? 0;
  try {
    if (frame.id === 'im.prophesy') {
      return { kind: 'opened', time, prophesy: { ...ProphesyData.fromText(frame.body ?? ''), wager: [] } };
    }
    const change = Change.fromText(frame.body ?? '');
    const prophesyId = change.prophesyId ?? '';
    if (frame.id === 'im.prophesy.close') return { kind: 'closed', time, prophesyId };
    if (frame.id === 'im.prophesy.finish') {
      return { kind: 'decided', time, prophesyId, answer: change.answer ?? 0 };
    }
    const { userId, wager1, wager2 } = change;
    return {
      kind: 'staked',
      time,
      prophesyId,
      userId: userId ?? '',
      wager1: wager1 ?? 0,
      wager2: wager2 ?? 0,
    };
  } catch {
    return null;
  }
}

const write = (id: string, fields: object = {}) => JSON.stringify({ id, ...fields });

export const sentFrames = {
  check: ({ token, username, face, sex }: UserInfo) => write('im.check', { token, username, face, sex }),
  userList: () => write('im.user.list'),
  send: (content: string) => write('im.send', { content, time: Date.now() }),
  disconnect: () => write('im.disconnect'),
};
