// What there is to do each day: how the backend calls it, and where it is done.
import { MainTab } from '../../eventbus/events';
import type { DailyTaskType } from '../../model/daily_task';

export type TaskKind = keyof DailyTaskType;

interface Task {
  kind: TaskKind;
  /** Of the request for its reward. */
  type: number;
  name: string;
  /** The main tab on which it is done; null for the list of anchors. */
  tab: number | null;
  /** Of the message that tells that it moved on, and what the banner then praises if not its name. */
  notice?: number;
  praise?: string;
}

const { HOME, VIDEOS } = MainTab;

/** In the order in which they are listed. */
export const tasks: readonly Task[] = [
  { kind: 'follow', type: 1, name: '关注主播', tab: null, notice: 400 },
  { kind: 'watchVideo', type: 8, name: '观看视频', tab: VIDEOS },
  { kind: 'shareLive', type: 5, name: '分享直播（客户端）', tab: HOME, notice: 403 },
  { kind: 'gift', type: 4, name: '打赏主播钻石礼物', tab: HOME, notice: 402, praise: '打赏钻石礼物' },
  { kind: 'shareNews', type: 7, name: '分享资讯（客户端）', tab: VIDEOS, notice: 405 },
  { kind: 'shareVideo', type: 6, name: '分享视频（客户端）', tab: VIDEOS, notice: 404 },
  { kind: 'comment', type: 2, name: '发布评论', tab: VIDEOS, notice: 401 },
  { kind: 'news', type: 3, name: '阅读资讯', tab: VIDEOS },
];

export function praiseOf(notice: number): string {
  const task = tasks.find((each) => each.notice === notice) ?? tasks[0];
  return task.praise ?? task.name;
}
