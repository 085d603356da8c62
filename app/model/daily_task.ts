// Daily tasks and signing in.
import { int, listOf, one, record, text, truth, type RecordOf } from './codec';

/** Today's progress: of each task what was completed and how many rewards were received. */
export const DailyTask = record('DailyTask', {
  id: text,
  follow: int,
  followComplete: int,
  followReceived: int,
  comment: int,
  commentComplete: int,
  commentReceived: int,
  news: int,
  newsComplete: int,
  newsReceived: int,
  gift: int,
  giftComplete: int,
  giftReceived: int,
  shareLive: int,
  shareLiveComplete: int,
  shareLiveReceived: int,
  shareVideo: int,
  shareVideoComplete: int,
  shareVideoReceived: int,
  shareNews: int,
  shareNewsComplete: int,
  shareNewsReceived: int,
  signIn: int,
  signInTimes: int,
  receive: int,
  watchVideoTime: int,
  watchVideoReward: int,
  watchVideoReceived: int,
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
  total: int,
  silver: int,
  state: truth,
  items: listOf(() => FollowItem),
});
export type Follow = RecordOf<typeof Follow>;

export const FollowItem = record('FollowItem', {
  time: int,
  silverMin: int,
  silverMax: int,
});
export type FollowItem = RecordOf<typeof FollowItem>;

/** A row of the task list. `state`: 0 to do, 2 reward waiting, 3 all taken. */
export const DailyTaskState = record('DailyTaskState', {
  name: text,
  exp: text,
  total: text,
  cover: text,
  state: int,
  type: int,
  para: text,
});
export type DailyTaskState = RecordOf<typeof DailyTaskState>;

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
  gold: int,
  silver: int,
});
export type Day1 = RecordOf<typeof Day1>;
