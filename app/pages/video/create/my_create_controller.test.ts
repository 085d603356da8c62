// @vitest-environment jsdom
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../../../constant/constant';
import type { Camera } from '../../../platform/camera';
import type { Clip } from '../../../platform/clip_recorder';
import { pageStack } from '../../../routers/page_stack';
import { toasts } from '../../../utils/toast_util';
import { MyCreateController } from './my_create_controller';
import { elapsedText } from './my_create_page';

const phone = vi.hoisted(() => ({ file: null as File | null, seconds: 10 as number | null }));
vi.mock('../../../platform/picture_picker', () => ({ pickVideo: async () => phone.file }));
vi.mock('../../../platform/media', () => ({
  videoLength: async () => phone.seconds,
  firstFrame: async () => ({ file: new Blob(['frame']) }),
}));

const take: Clip = { file: new Blob(['take']), seconds: 3 };
const page = observable({ isHidden: false, loss: () => '' }, { loss: false });
const camera = {
  stream: Object(null) as MediaStream | null,
  open: vi.fn(async () => true),
  close: vi.fn(),
};
const recorder = {
  start: vi.fn((_stream: MediaStream, _onEnd: () => void) => true),
  stop: vi.fn(async (): Promise<Clip | null> => take),
};
let state: MyCreateController;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  runInAction(() => {
    page.isHidden = false;
    Constant.videoConfig = {
      shootDuration: 15,
      shortDuration: 60,
      shortSize: 8,
      videoExt: 'mp4|mov',
    };
  });
  state = new MyCreateController(page, camera as unknown as Camera, recorder);
  state.initState();
});
afterEach(() => {
  state.dispose();
  runInAction(() => {
    pageStack.entries.clear();
    toasts.hide();
  });
  vi.useRealTimers();
});

test.each([
  ['the sign-in page', true, ['end', take, true]],
  ['the form, which has it', false, ['ready', null, false]],
])('what was recorded until then, once %s lies over it', async (_, openLogin, left) => {
  state.pressRecord();
  runInAction(() => {
    Constant.openLogin = openLogin;
    page.isHidden = true;
  });
  await vi.advanceTimersByTimeAsync(0);
  runInAction(() => {
    Constant.openLogin = false;
    page.isHidden = false;
  });
  await vi.advanceTimersByTimeAsync(0);
  // What would be lost stays open also when nobody signs in.
  expect([state.recordType, state.take, page.loss() !== '']).toEqual(left);
});

test('the limit ends a recording, once', async () => {
  state.pressRecord();
  await vi.advanceTimersByTimeAsync(15_000);
  expect([state.recordType, state.recordCount]).toEqual(['start', 15]);
  await vi.advanceTimersByTimeAsync(5000);
  expect([state.recordType, state.take]).toEqual(['end', take]);
  expect(recorder.stop).toHaveBeenCalledTimes(1);
});

test('the countdown starts a recording after three seconds, unless it is given up', async () => {
  state.startCountdown();
  await vi.advanceTimersByTimeAsync(2900);
  expect([state.countdown, state.recordType]).toEqual([1, 'ready']);
  state.cancelCountdown();
  await vi.advanceTimersByTimeAsync(5000);
  expect(state.recordType).toBe('ready');
  state.startCountdown();
  await vi.advanceTimersByTimeAsync(3000);
  expect([state.countdown, state.recordType]).toEqual([0, 'start']);
});

test('a double tap begins a recording, or ends it with its take; a recorder that fails leaves the camera ready', async () => {
  state.pressRecord();
  state.pressRecord();
  expect(state.recordType).toBe('start');
  await vi.advanceTimersByTimeAsync(1000);
  state.pressRecord();
  state.pressRecord();
  await vi.advanceTimersByTimeAsync(0);
  expect(state.recordType).toBe('end');
  state.discardTake();
  recorder.stop.mockResolvedValueOnce(null);
  state.pressRecord();
  await vi.advanceTimersByTimeAsync(1000);
  state.pressRecord();
  await vi.advanceTimersByTimeAsync(0);
  expect([state.recordType, toasts.message]).toEqual(['ready', '录制失败，请重试']);
});

test('out of sight the camera is given back, and what was recorded until then stays', async () => {
  state.pressRecord();
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);
  expect([state.recordType, camera.close.mock.calls.length]).toEqual(['end', 1]);
  vi.restoreAllMocks();
  document.dispatchEvent(new Event('visibilitychange'));
});

const clip = (name: string, size: number) => new File(['x'.repeat(size)], name);

test.each([
  ['of exactly the allowed size', clip('a.mp4', 8), 60.9, ''],
  ['one byte larger', clip('a.mp4', 9), 10, '视频文件大小超过限制'],
  ['of another kind', clip('a.avi', 8), 10, '视频格式不支持，请换一个'],
  ['that is too long', clip('a.mov', 8), 61, '视频时长不能超过60秒'],
])('a clip %s', async (_, file, seconds, refusal) => {
  Object.assign(phone, { file, seconds });
  await Promise.all([state.pickVideo(), vi.advanceTimersByTimeAsync(400)]);
  expect(toasts.message).toBe(refusal);
  expect(pageStack.open).toHaveLength(refusal ? 0 : 1);
});

test.each([
  [7, 60, '7s/01:00'],
  [59, 90, '59s/01:30'],
  [60, 90, '01:00/01:30'],
  [75, 90, '01:15/01:30'],
])('%i of %i seconds', (seconds, limit, text) => expect(elapsedText(seconds, limit)).toBe(text));
