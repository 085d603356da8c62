import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Camera } from './camera';
import { BROKEN, PAUSED } from './publish_protocol';
import { PhonePublisher } from './publisher';
import type { UploadOptions } from './publisher_upload';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const MEGABIT = 1024 * 1024;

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
  const onEnd = vi.fn();
  const onReturn = vi.fn(async () => true);
  publisher.startPublish({ token: 't', onReturn, onEnd });
  const open = () => uploads.filter(({ isOpen }) => isOpen);
  return { publisher, uploads, open, onReturn, onEnd, latest: () => uploads[uploads.length - 1] };
}

test('a broken connection is taken up again, and given up when none stands for long', async () => {
  const { publisher, uploads, onReturn, onEnd, latest } = setUp();
  await latest().mayBegin();
  expect(onReturn).not.toHaveBeenCalled();
  latest().onAir();
  vi.advanceTimersByTime(60_000);
  latest().onEnd(BROKEN);
  expect(publisher.isOnAir).toBe(false);
  vi.advanceTimersByTime(1000);
  // The host may have paused it meanwhile.
  await latest().mayBegin();
  expect(onReturn).toHaveBeenCalledOnce();
  latest().onAir();
  expect([publisher.isOnAir, uploads.length]).toEqual([true, 2]);
  while (!onEnd.mock.calls.length && uploads.length < 100) {
    latest().onEnd(BROKEN);
    vi.advanceTimersByTime(1000);
  }
  expect([onEnd.mock.calls, uploads.length]).toEqual([[['failed']], 17]);
});

test('after a pause the backend hears that it is back once the host is there, which may only then tell of the pause', async () => {
  const { publisher, onReturn, onEnd, latest } = setUp();
  latest().onAir();
  publisher.stopPublish();
  publisher.startPublish({ token: 't', onReturn, onEnd });
  await latest().mayBegin();
  expect(onReturn).toHaveBeenCalledOnce();
});

test('once stopped it stays so, whatever is still under way', () => {
  const { publisher, uploads, open, onReturn, onEnd, latest } = setUp();
  latest().onEnd(BROKEN);
  publisher.stopPublish();
  vi.advanceTimersByTime(60_000);
  publisher.startPublish({ token: 't', onReturn, onEnd });
  publisher.startPublish({ token: 't', onReturn, onEnd });
  publisher.stopPublish();
  latest().onAir();
  latest().onEnd(PAUSED);
  publisher.setBitrate(3);
  expect([publisher.isOnAir, uploads.length, open(), onEnd.mock.calls]).toEqual([false, 2, [], []]);
});

test('what the host has paused is not taken up again', () => {
  const { uploads, onEnd, latest } = setUp();
  latest().onEnd(PAUSED);
  vi.advanceTimersByTime(60_000);
  expect([onEnd.mock.calls, uploads.length]).toEqual([[['paused']], 1]);
});

test('another definition, and a slow network, ask for another recording', () => {
  const { publisher, open, latest } = setUp();
  expect(latest().bitrate).toBe(6 * MEGABIT);
  publisher.setBitrate(3);
  // The first viewers would take its end for that of the broadcast.
  expect(open()).toHaveLength(1);
  latest().onAir();
  latest().onEnd(PAUSED);
  expect(latest().bitrate).toBe(3 * MEGABIT);
  latest().onAir();
  latest().onSlow(MEGABIT / 8, MEGABIT / 4);
  latest().onEnd(PAUSED);
  expect(latest().bitrate).toBeCloseTo(0.675 * MEGABIT);
  expect(open()).toHaveLength(1);
});

test('viewers wait once for what a slow network takes; the next start has the chosen bitrate again', () => {
  const { publisher, uploads, open, onReturn, onEnd, latest } = setUp();
  latest().onAir();
  latest().onLate(true);
  // A picture that takes few bits anyway.
  latest().onSlow(MEGABIT / 30, MEGABIT / 20);
  expect(publisher.isOnAir).toBe(true);
  latest().onSlow(MEGABIT / 8, MEGABIT / 4);
  expect([publisher.isOnAir, uploads.length, open()]).toEqual([false, 1, []]);
  // The host has told them.
  latest().onEnd(PAUSED);
  expect([uploads.length, onEnd.mock.calls, publisher.isLate, publisher.isLowered]).toEqual([
    2,
    [],
    false,
    true,
  ]);
  latest().onAir();
  // Little would be won.
  latest().onSlow(MEGABIT / 10, MEGABIT / 8);
  expect([publisher.isOnAir, uploads.length]).toEqual([true, 2]);
  publisher.stopPublish();
  publisher.startPublish({ token: 't', onReturn, onEnd });
  expect([latest().bitrate, publisher.isLowered]).toEqual([6 * MEGABIT, false]);
});

test('a host that says nothing of the pause is not waited for', () => {
  const { publisher, uploads, latest } = setUp();
  latest().onAir();
  publisher.setBitrate(3);
  vi.advanceTimersByTime(5000);
  expect([uploads.length, latest().isOpen]).toEqual([2, true]);
});

test('after long on the air, a recording anew has as much time to get through as the first', () => {
  const { publisher, onEnd, uploads, latest } = setUp();
  latest().onAir();
  vi.advanceTimersByTime(60_000);
  publisher.setBitrate(3);
  latest().onEnd(PAUSED);
  // The media server may still hold the stream before.
  latest().onEnd(BROKEN);
  vi.advanceTimersByTime(1000);
  expect([onEnd.mock.calls, uploads.length]).toEqual([[], 3]);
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
