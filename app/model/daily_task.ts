// Daily tasks and signing in.
import { always, int, listOf, one, record, text, truth, type RecordOf } from './codec';

/** Today's progress: of each task what was completed and how many rewards were received. */
export const DailyTask = record('DailyTask', {
  id: always(text),
  follow: always(int),
  followComplete: always(int),
  followReceived: always(int),
  comment: always(int),
  commentComplete: always(int),
  commentReceived: always(int),
  news: always(int),
  newsComplete: always(int),
  newsReceived: always(int),
  gift: always(int),
  giftComplete: always(int),
  giftReceived: always(int),
  shareLive: always(int),
  shareLiveComplete: always(int),
  shareLiveReceived: always(int),
  shareVideo: always(int),
  shareVideoComplete: always(int),
  shareVideoReceived: always(int),
  shareNews: always(int),
  shareNewsComplete: always(int),
  shareNewsReceived: always(int),
  signIn: always(int),
  signInTimes: always(int),
  receive: always(int),
  watchVideoTime: always(int),
  watchVideoReward: always(int),
  watchVideoReceived: always(int),
});
export type DailyTask = RecordOf<typeof DailyTask>;

/** The reward rules of the tasks. */
export const DailyTaskType = record('DailyTaskType', {
  follow: one(() => Follow),
  comment: one(() => Follow),
  news: one(() => Follow),
  gift: one(() => Follow),
  shareLive: one(() => Follow),
  shareVideo: one(() => Follow),
  shareNews: one(() => Follow),
  watchVideo: one(() => Follow),
});
export type DailyTaskType = RecordOf<typeof DailyTaskType>;

/** The rule of one task. Only `watchVideo` has graded `items`. */
export const Follow = record('Follow', {
  total: always(int),
  silver: always(int),
  state: always(truth),
  items: always(listOf(() => FollowItem)),
});
export type Follow = RecordOf<typeof Follow>;

export const FollowItem = record('FollowItem', {
  time: always(int),
  silverMin: always(int),
  silverMax: always(int),
});
export type FollowItem = RecordOf<typeof FollowItem>;

/** Rewards for the first to the seventh day of signing in. */
export const DailySilver = record('DailySilver', {
  day1: one(() => Day1),
  day2: one(() => Day1),
  day3: one(() => Day1),
  day4: one(() => Day1),
  day5: one(() => Day1),
  day6: one(() => Day1),
  day7: one(() => Day1),
});
export type DailySilver = RecordOf<typeof DailySilver>;

export const Day1 = record('Day1', {
  gold: always(int),
  silver: always(int),
});
export type Day1 = RecordOf<typeof Day1>;
