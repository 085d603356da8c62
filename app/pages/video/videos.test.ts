// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { Video } from '../../model/video';
import { asked, backendAnswers, signInAnn, startPhone, wait } from '../phone_for_test';
import { tellWatched } from './videos';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

beforeEach(startPhone);

test.each([
  ['is told once the network is back, though the phone says so too early', [null, null, { id: 'v' }], 3],
  ['is given up when its record never comes', [[500, '']], 3],
  ['is told once', [{ id: 'v' }], 1],
])('a video that is watched %s', async (_name, answers, times) => {
  signInAnn();
  const rest = [...answers];
  backendAnswers({ 'GET story': () => (rest.length > 1 ? rest.shift() : rest[0]) });
  tellWatched(Video.create({ id: 'v' }));
  for (let back = 0; back < 6; back++) {
    await wait();
    window.dispatchEvent(new Event('online'));
  }
  expect(asked.filter(({ request }) => request.startsWith('GET story'))).toHaveLength(times);
});
