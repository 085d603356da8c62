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
      return { close: () => void (upload.isOpen = false) };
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
  latest().onSlow();
  expect(latest().bitrate).toBeCloseTo(1.8 * MEGABIT);
  expect(open()).toHaveLength(1);
});

test('after long on the air, a recording anew has as much time to get through as the first', () => {
  const { publisher, onEnd, uploads, latest } = setUp();
  latest().onAir();
  vi.advanceTimersByTime(60_000);
  publisher.setBitrate(3);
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
