// Private and group messages, and the files that they carry.
import { any_, int, real, record, text, truth, type RecordOf } from './codec';

/** A private or group message; also a conversation row, an unread row and a group member. */
export const PrivateMessage = record('PrivateMessage', {
  id: text,
  roomId: text,
  userId: text,
  nickname: text,
  face: text,
  sex: any_,
  userLevel: any_,
  body: any_,
  type: int,
  time: int,
  count: any_,
  msgId: text,
  isFollow: any_,
  showToast: any_,
  self: int,
  showTime: truth,
  selfId: text,
  title: text,
  para: text,
  select: truth,
  mute: truth,
  noSelect: truth,
  ban: truth,
  isChat: any_,
});
export type PrivateMessage = RecordOf<typeof PrivateMessage>;

/** The file of a picture, video or voice message. The last three fields are the phone's own. */
export const FileInfo = record('FileInfo', {
  url: text,
  width: int,
  height: int,
  size: int,
  cover: text,
  length: int,
  localFile: truth,
  rate: real,
  localUrl: text,
});
export type FileInfo = RecordOf<typeof FileInfo>;

const idsOfMoment = { time: 0, endings: new Set<number>() };

/** The id of a message made on this phone: the time, then up to two digits that tell those of a moment apart. */
export function newMessageId(): string {
  const { endings } = idsOfMoment;
  const isFull = endings.size === 100;
  const time = Math.max(Date.now(), isFull ? idsOfMoment.time + 1 : idsOfMoment.time);
  if (time > idsOfMoment.time) endings.clear();
  idsOfMoment.time = time;
  let ending: number;
  do ending = Math.floor(Math.random() * 100);
  while (endings.has(ending));
  endings.add(ending);
  return `${time}${ending}`;
}

/** A message shows its time after a pause of more than five whole minutes; times in seconds. */
export function showsTimeAfter(previous: number | null, time: number): boolean {
  return previous === null || Math.floor(Math.abs(time - previous) / 60) > 5;
}
