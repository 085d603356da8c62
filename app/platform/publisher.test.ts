import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Camera } from './camera';
import { PhonePublisher } from './publisher';
import type { UploadOptions } from './publisher_upload';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const MEGABIT = 1024 * 1024;
/** By then it has tried again. */
const A_WHILE = 5000;

function setUp(camera = { close() {} } as Camera) {
  const uploads: (UploadOptions & { isOpen: boolean })[] = [];
  const mix = { preview: null, output: {}, show() {}, roll() {}, setSound() {}, dispose() {} };
  const publisher = new PhonePublisher(
    camera,
    mix as unknown as ConstructorParameters<typeof PhonePublisher>[1],
    (options) => {
      const upload = { ...options, isOpen: true };
      uploads.push(upload);
      return { close: () => void (upload.isOpen = false), giveWay: () => void (upload.isOpen = false) };
    },
  );
  const onRefused = vi.fn();
  const start = () => publisher.startPublish({ token: 't', mayBegin: async () => true, onRefused });
  start();
  const open = () => uploads.filter(({ isOpen }) => isOpen);
  const latest = () => uploads[uploads.length - 1];
  /** The present connection is over, and another one tried. */
  const lose = () => {
    latest().onEnd(false);
    vi.advanceTimersByTime(A_WHILE);
  };
  return { publisher, uploads, open, onRefused, start, latest, lose };
}

test('another connection is tried for as long as it takes; only a refusal ends that', () => {
  const { publisher, uploads, open, onRefused, latest, lose } = setUp();
  latest().onAir();
  for (let death = 0; death < 100; death++) {
    lose();
    expect([publisher.isOnAir, uploads.length, open().length]).toEqual([false, death + 2, 1]);
  }
  latest().onAir();
  expect(publisher.isOnAir).toBe(true);
  latest().onEnd(true);
  vi.advanceTimersByTime(60_000);
  expect([publisher.isOnAir, uploads.length, open(), onRefused.mock.calls.length]).toEqual([
    false,
    101,
    [],
    1,
  ]);
});

test('it comes back to its viewers, and not to those of another phone that has begun meanwhile', () => {
  const { latest, lose } = setUp();
  lose();
  expect(latest().isReturning).toBe(false);
  latest().onAir();
  lose();
  expect(latest().isReturning).toBe(true);
  for (let death = 0; death < 10; death++) lose();
  expect(latest().isReturning).toBe(false);
});

test('once stopped it stays so, whatever is still under way', () => {
  const { publisher, uploads, open, onRefused, start, latest } = setUp();
  latest().onEnd(false);
  publisher.stopPublish();
  vi.advanceTimersByTime(60_000);
  start();
  start();
  publisher.stopPublish();
  latest().onAir();
  latest().onEnd(false);
  latest().onEnd(true);
  publisher.setBitrate(3);
  vi.advanceTimersByTime(60_000);
  expect([publisher.isOnAir, uploads.length, open(), onRefused.mock.calls]).toEqual([false, 2, [], []]);
});

test('another definition, and a slow network, ask for another recording', () => {
  const { publisher, open, latest, lose } = setUp();
  expect(latest().bitrate).toBe(6 * MEGABIT);
  publisher.setBitrate(3);
  // The first viewers would take its end for that of the broadcast.
  expect(open()).toHaveLength(1);
  latest().onAir();
  lose();
  expect(latest().bitrate).toBe(3 * MEGABIT);
  latest().onAir();
  latest().onSlow(MEGABIT / 8, MEGABIT / 4);
  lose();
  expect(latest().bitrate).toBeCloseTo(0.675 * MEGABIT);
  expect(open()).toHaveLength(1);
});

test('viewers wait once for what a slow network takes; the next start has the chosen bitrate again', () => {
  const { publisher, uploads, open, start, latest, lose } = setUp();
  latest().onAir();
  latest().onLate(true);
  // A picture that takes few bits anyway.
  latest().onSlow(MEGABIT / 30, MEGABIT / 20);
  expect(publisher.isOnAir).toBe(true);
  latest().onSlow(MEGABIT / 8, MEGABIT / 4);
  expect([publisher.isOnAir, uploads.length, open()]).toEqual([false, 1, []]);
  // The host has told them.
  lose();
  expect([uploads.length, publisher.isLate, publisher.isLowered]).toEqual([2, false, true]);
  latest().onAir();
  // Little would be won.
  latest().onSlow(MEGABIT / 10, MEGABIT / 8);
  expect([publisher.isOnAir, uploads.length]).toEqual([true, 2]);
  publisher.stopPublish();
  start();
  expect([latest().bitrate, publisher.isLowered]).toEqual([6 * MEGABIT, false]);
});

test('a network that was slow is tried with more again, the later, the more often it was too slow', () => {
  const { uploads, latest, lose } = setUp();
  latest().onAir();
  /** In megabits, of the recordings that follow while the network stays as it is. */
  const follow = (minutes: number) => {
    const { length } = uploads;
    for (let second = 0; second < minutes * 60; second++) {
      vi.advanceTimersByTime(1000);
      if (latest().isOpen) continue;
      lose();
      latest().onAir();
    }
    return uploads.slice(length).map(({ bitrate }) => bitrate / MEGABIT);
  };
  for (const minutes of [1, 2, 4]) {
    latest().onSlow(MEGABIT / 8, MEGABIT / 4);
    lose();
    latest().onAir();
    expect(latest().bitrate).toBeCloseTo(0.675 * MEGABIT);
    expect(follow(minutes - 0.1)).toEqual([]);
    expect(follow(0.2)).toEqual([2.7]);
  }
  expect(follow(10)).toEqual([6]);
});

test('a camera that a call has taken away is opened again, also after it was flipped', async () => {
  const track = { onended: () => {} };
  const camera = {
    stream: { getTracks: () => [track] },
    open: vi.fn(async () => true),
    flip: async () => true,
  };
  const { publisher } = setUp(camera as unknown as Camera);
  await publisher.switchCameraFace();
  track.onended();
  expect(camera.open).toHaveBeenCalledTimes(1);
});
