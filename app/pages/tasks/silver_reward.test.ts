// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { ann, asked, backendAnswers, signInAnn, startPhone, told, wait } from '../phone_for_test';
import { UserInfoUtil } from '../../utils/user_info_util';
import { READING, SilverReward, WATCHING } from './silver_reward';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const rewards: SilverReward[] = [];
function begun(task: typeof READING, mayCount = () => true): SilverReward {
  const reward = new SilverReward(task, mayCount);
  rewards.push(reward);
  reward.initState();
  return reward;
}
const answers = {
  'GET dailyTask/watchNews/status': '1',
  'POST dailyTask/watchNews': { silver: 8 },
  'GET dailyTask/watchVideo/status': '1',
  'POST dailyTask/watchVideo': { silver: 5, status: true },
  'GET user': ann,
};
const requests = (path: string) => asked.filter(({ request }) => request === path).length;

beforeEach(async () => {
  await startPhone();
  signInAnn();
  backendAnswers(answers);
});
afterEach(() => {
  for (const reward of rewards.splice(0)) reward.dispose();
  vi.useRealTimers();
});

test('ten seconds of reading bring one reward, which is shown for a while', async () => {
  const reward = begun(READING);
  await wait(100 * 100);
  expect(requests('POST dailyTask/watchNews')).toBe(0);
  await wait(100);
  expect([reward.won, reward.progress]).toEqual([8, 1]);
  await wait(3000);
  expect([reward.isOpen, reward.won]).toEqual([false, 0]);
  await wait(30_000);
  expect(requests('POST dailyTask/watchNews')).toBe(1);
});

test('watching brings one after the other, in time that is watched', async () => {
  let isPlaying = true;
  const reward = begun(WATCHING, () => isPlaying);
  await wait(15_000);
  isPlaying = false;
  await wait(60_000);
  expect(reward.progress).toBeCloseTo(0.75, 1);
  isPlaying = true;
  await wait(5_200);
  expect(reward.won).toBe(5);
  await wait(23_400);
  expect(requests('POST dailyTask/watchVideo')).toBe(2);
});

test('what fails is said, and neither it nor the other reward waits for ever', async () => {
  backendAnswers({ ...answers, 'POST dailyTask/watchNews': [400, { message: '稍后再试' }] });
  const reading = begun(READING);
  await wait(10_200);
  expect([told(), reading.isOpen]).toEqual([['稍后再试'], true]);
  expect(reading.progress).toBeLessThan(0.1);
  reading.dispose();
  const watching = begun(WATCHING);
  await wait(20_200);
  expect(watching.won).toBe(5);
});

test('a backend that is away while the ring fills ends nothing, though it is back before it has refused', async () => {
  const reward = begun(WATCHING);
  await wait(19_900);
  let refuse: (reply: unknown) => void = () => {};
  const refusal = new Promise((resolve) => (refuse = resolve));
  backendAnswers({
    ...answers,
    'POST dailyTask/watchVideo': [503, ''],
    'GET dailyTask/watchVideo/status': refusal,
  });
  await wait(200);
  backendAnswers(answers);
  window.dispatchEvent(new Event('online'));
  refuse([503, '']);
  await wait(20_200);
  expect(reward.won).toBe(5);
});

test('a reward that comes late is not shown to the next user', async () => {
  let answer: (silver: object) => void = () => {};
  backendAnswers({ ...answers, 'POST dailyTask/watchNews': new Promise((resolve) => (answer = resolve)) });
  const reward = begun(READING);
  await wait(10_200);
  UserInfoUtil.exitLogin(false);
  expect([reward.isOpen, signedIn.id]).toEqual([false, '']);
  answer({ silver: 8 });
  await wait();
  expect([reward.won, reward.isOpen]).toEqual([0, false]);
});

test.each(['0', 1])('a status of %j earns nothing', async (status) => {
  backendAnswers({ ...answers, 'GET dailyTask/watchNews/status': status });
  const reward = begun(READING);
  await wait(20_000);
  expect([reward.isOpen, requests('POST dailyTask/watchNews')]).toEqual([false, 0]);
});
