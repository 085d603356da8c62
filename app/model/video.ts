// Short videos.
import { int, pageState, record, text, truth, type RecordOf } from './codec';

/** A short video. `verify`: 0 pending, 1 approved, 2 rejected. */
export const Video = record('Video', {
  id: text,
  userId: text,
  face: text,
  username: text,
  classifyId: int,
  classifyTitle: text,
  title: text,
  video: text,
  videoCover: text,
  pv: int,
  verify: int,
  good: int,
  collect: int,
  share: int,
  createTime: int,
  isFollow: truth,
  isCollect: truth,
  isGood: truth,
  videoLen: int,
  fans: int,
  videoWidth: int,
  videoHeight: int,
  state: truth,
  hasSetHeight: pageState(truth),
  isPlaying: pageState(truth),
  comment: int,
  realWidth: pageState(int),
  realHeight: pageState(int),
  getSilver: truth,
  reason: text,
});
export type Video = RecordOf<typeof Video>;
