/*
 * Checks sign-in runs, unclaimed rewards and the daily limit on watching, passing explicit times
 * to `Tasks` so that no result hangs on the real clock.
 */
import { expect, it } from 'vitest';
import { newcomer, type Member } from './members';
import { Tasks } from './tasks';

/**
 * The fixed offset gives the same moment on machines in any time zone.
 */
const at = (text: string) => new Date(`${text}+08:00`).getTime() / 1000;
const somebody = (): Member => ({
  ...newcomer(),
  id: '1',
  area: '86',
  phone: '1',
  username: '小王',
  createdAt: 0,
});

it('counts days signed in in a row: over midnight, a full week, and again from one', () => {
  const tasks = new Tasks();
  const member = somebody();
  const run: number[] = [];
  for (let day = 0; day < 9; day++) {
    // The last second of a day and the first one, by turns, over the end of a month.
    const time = at('2025-01-26T00:00:00') + 86_400 * day + (day % 2 ? 0 : 86_399);
    // Read before signing in, so the first day gives 0 and the eighth, after a full week, 0 again.
    run.push(tasks.run(member, time));
    tasks.signIn(member, time);
    expect(() => tasks.signIn(member, time)).toThrow('今天已经签到过了');
  }
  expect(run).toEqual([0, 1, 2, 3, 4, 5, 6, 0, 1]);
  expect(member.signInTimes).toBe(2);
  // The last sign-in was on 3 February; with the 4th missed, the run is broken.
  expect(tasks.run(member, at('2025-02-05T12:00:00'))).toBe(0);
  expect(member.purse.gold).toBe(10);
});

it('forgets at midnight what was done and not taken', () => {
  const tasks = new Tasks();
  const member = somebody();
  const [evening, midnight] = [at('2025-03-31T23:59:59'), at('2025-04-01T00:00:00')];
  tasks.did(member, 'comment', '', evening);
  expect(tasks.waiting(member, evening)).toEqual([2]);
  expect(tasks.waiting(member, midnight)).toEqual([]);
  expect(() => tasks.receive(member, 2, midnight)).toThrow('没有可领取的奖励');
});

it('pays for watching until the day is full', () => {
  const tasks = new Tasks();
  const member = somebody();
  const now = at('2025-03-31T12:00:00');
  let times = 0;
  while (tasks.canWatch(member, now)) {
    tasks.watch(member, (_least, most) => most, now);
    times++;
  }
  expect(times).toBe(30);
  expect(tasks.watch(member, () => 9, now)).toBe(0);
  // 30 stretches at 3 each; the refused one above added nothing.
  expect(member.purse.silver).toBe(90);
});
