import { expect, test } from 'vitest';
import { DailyTask, DailyTaskType, Follow } from '../../model/daily_task';
import { taskRows } from './task_rows';
import { experience } from './user_level_page';

const rule = (more: Parameters<typeof Follow.create>[0] = {}) =>
  Follow.create({ total: 3, silver: 10, state: true, ...more });

test.each([
  [0, 0, 'open'],
  [2, 2, 'open'],
  [2, 1, 'waiting'],
  [3, 3, 'done'],
  [3, 2, 'waiting'],
])('%i of 3 done and %i taken: %s', (followComplete, followReceived, state) => {
  const rules = DailyTaskType.create({ follow: rule() });
  const [row] = taskRows(rules, DailyTask.create({ followComplete, followReceived }));
  expect(row).toMatchObject({ state, progress: `进度${followComplete}/3`, reward: '积分+10/次' });
});

test.each([
  [0, 0, 0, { state: 'open', percent: 0 }],
  [300, 20, 20, { state: 'open', percent: 50 }],
  [300, 20, 10, { state: 'waiting', percent: 50 }],
  [700, 60, 60, { state: 'done', percent: 100 }],
])('watched %i s', (watchVideoTime, watchVideoReward, watchVideoReceived, { state, percent }) => {
  const items = [120, 300, 600].map((time) => ({ time, silverMin: 1, silverMax: time / 10 }));
  const today = DailyTask.create({ watchVideoTime, watchVideoReward, watchVideoReceived });
  const [row] = taskRows(DailyTaskType.create({ watchVideo: rule({ items }) }), today);
  expect(row).toMatchObject({ state, progress: '最高可得60积分', watch: { percent, minutes: 10 } });
});

test('lists what is offered in its order, and leaves out rules that are missing or incomplete', () => {
  const rules = DailyTaskType.create({
    news: rule(),
    follow: rule(),
    gift: rule({ state: false }),
    watchVideo: rule({ items: [] }),
  });
  expect(taskRows(rules, DailyTask.create()).map(({ kind }) => kind)).toEqual(['follow', 'news']);
  expect(taskRows(null, DailyTask.create())).toEqual([]);
});

test.each([
  ['within a level', 2, 150, { gained: 50, missing: 150 }],
  ['at its start', 2, 100, { gained: 0, missing: 200 }],
  ['on the highest', 3, 500, { gained: 200, missing: 0 }],
  ['beyond the table', 9, 500, { gained: 500, missing: 0 }],
])('experience %s', (_, grade, exp, expected) => {
  expect(experience([{ exp: 0 }, { exp: 100 }, { exp: 300 }], grade, exp)).toEqual(expected);
});
