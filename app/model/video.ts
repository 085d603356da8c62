// Short videos.
import { always, int, pageState, record, text, truth, type RecordOf } from './codec';

/** A short video. `verify`: 0 pending, 1 approved, 2 rejected. */
export const Video = record('Video', {
  id: always(text),
  userId: always(text),
  face: always(text),
  username: always(text),
  classifyId: always(int),
  classifyTitle: always(text),
  title: always(text),
  video: always(text),
  videoCover: always(text),
  pv: always(int),
  verify: always(int),
  good: always(int),
  collect: always(int),
  share: always(int),
  createTime: always(int),
  isFollow: always(truth),
  isCollect: always(truth),
  isGood: always(truth),
  videoLen: always(int),
  fans: always(int),
  videoWidth: always(int),
  videoHeight: always(int),
  state: always(truth),
  hasSetHeight: pageState(truth),
  isPlaying: pageState(truth),
  comment: always(int),
  realWidth: pageState(int),
  realHeight: pageState(int),
  getSilver: always(truth),
  reason: always(text),
  /** "即刻" or "视频", as the list was asked for in which it stood: no answer tells it. */
  kind: pageState(int),
});
export type Video = RecordOf<typeof Video>;
