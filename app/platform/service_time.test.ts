import { afterEach, expect, test, vi } from 'vitest';
import { serviceTime } from './service_time';

afterEach(() => void vi.useRealTimers());

test.each([
  ['behind', 600, 600],
  ['ahead', -600, 0],
])('a phone whose clock is %s', (_, offset, correction) => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  serviceTime.hear(new Date(Date.now() + offset * 1000).toUTCString());
  serviceTime.hear(null);
  expect(serviceTime.now()).toBe(1_700_000_000 + correction);
});
