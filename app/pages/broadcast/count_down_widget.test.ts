import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PauseCountDown } from './count_down_widget';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('shows 05:00 to 00:00, then says once that the time is up', () => {
  const onFinish = vi.fn();
  const countDown = new PauseCountDown(onFinish);
  countDown.recordTime();
  expect(countDown.timeText).toBe('05:00');
  vi.advanceTimersByTime(300_000);
  expect(countDown.timeText).toBe('00:00');
  expect(onFinish).not.toHaveBeenCalled();
  vi.advanceTimersByTime(10_000);
  expect(onFinish.mock.calls).toEqual([[true]]);
});

test('counts also while the phone sleeps, and its timers with it', () => {
  const onFinish = vi.fn();
  const countDown = new PauseCountDown(onFinish);
  countDown.recordTime();
  vi.setSystemTime(Date.now() + 100_000);
  vi.advanceTimersByTime(1000);
  expect(countDown.timeText).toBe('03:19');
  vi.setSystemTime(Date.now() + 1000_000);
  vi.advanceTimersByTime(1000);
  expect(onFinish.mock.calls).toEqual([[true]]);
});

test('goes on after the clock was set back', () => {
  const countDown = new PauseCountDown(vi.fn());
  countDown.recordTime();
  vi.advanceTimersByTime(10_000);
  vi.setSystemTime(Date.now() - 86_400_000);
  vi.advanceTimersByTime(10_000);
  expect(countDown.timeText).toBe('04:41');
});

test('says nothing once it is taken away', () => {
  const onFinish = vi.fn();
  const end = new PauseCountDown(onFinish).recordTime();
  vi.advanceTimersByTime(300_500);
  end();
  vi.advanceTimersByTime(10_000);
  expect(onFinish).not.toHaveBeenCalled();
});
