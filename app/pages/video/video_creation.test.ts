// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../../constant/constant';
import { SpUtil } from '../../platform/sp_util';
import { replyText } from '../../platform/reply_for_test';
import { send } from '../../platform/transport';
import { VideoConfig } from '../../model/config';
import { UserInfo } from '../../model/user_info';
import { Video } from '../../model/video';
import { signedIn } from '../../http/signed_in';
import { pageStack } from '../../routers/page_stack';
import { LOSES_CHANGES } from '../../widget/dialogs/use_leaving';
import { MyCreateEditController } from './create/my_create_edit_controller';
import { MyCreatePage } from './pages';
import { compareNum, getClassifyTitle, startCreating } from './video_creation';
import { videoConfig } from './video_settings';
import { getMP4Str } from '../../utils/video_address';
import { toasts } from '../../utils/toast_util';
import type { Answer } from '../../http/ask';
import { whileLoading } from '../../routers/waiting';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const answerWith = (status: number, text: string) =>
  vi.mocked(send).mockResolvedValue(replyText(text, status));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  runInAction(() => {
    pageStack.entries.clear();
    toasts.hide();
  });
  vi.useRealTimers();
});

test.each([
  ['fewer than allowed', 200, '"4"', [true, 4], ''],
  ['as many as allowed', 200, '"5"', [false, 5], ''],
  ['a plain number', 200, '6', [false, 6], ''],
  ['an answer that is no number', 200, '{}', [false, null], '数据异常，请稍后再试'],
  ['a refusal', 400, '{"message":"稍后再试"}', [false, null], '稍后再试'],
  ['a failure that nobody is told of', 420, '', [false, null], ''],
])('the publish gate with %s', async (_, status, text, expected, toast) => {
  answerWith(status, text);
  const callback = vi.fn(() => expect(pageStack.top).toBeUndefined());
  const done = compareNum(VideoConfig.create({ shortNumber: 5 }), callback);
  expect(pageStack.entries).toHaveLength(1);
  await done;
  expect(callback.mock.calls).toEqual([expected]);
  expect(toasts.message).toBe(toast);
});

/** By somebody who may publish a video, on a phone whose camera answers so. */
async function openRecorder(getUserMedia: () => Promise<unknown>) {
  vi.stubGlobal('navigator', {
    ...navigator,
    mediaDevices: { getUserMedia, enumerateDevices: async () => [] },
  });
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'ann', token: 't' }));
  runInAction(() => Object.assign(Constant, { videoConfig: { shortNumber: 5 }, videoType: [] }));
  answerWith(200, '"0"');
  await startCreating();
  await vi.advanceTimersByTimeAsync(1000);
}

test.each(['NotAllowedError', 'NotFoundError'])(
  '%s: a clip of the phone can be had all the same',
  async (fault) => {
    await openRecorder(() => Promise.reject(new DOMException('', fault)));
    expect(pageStack.entries.map(({ route }) => route.element.type)).toEqual([MyCreatePage]);
    vi.unstubAllGlobals();
  },
);

test('whoever goes back before the recorder is there leaves neither camera nor microphone on', async () => {
  const stop = vi.fn();
  const track = { stop, getSettings: () => ({}), addEventListener: () => {} };
  const stream = { getTracks: () => [track], getVideoTracks: () => [track], getAudioTracks: () => [track] };
  await openRecorder(async () => stream);
  expect(stop).not.toHaveBeenCalled();
  pageStack.top?.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect(stop).toHaveBeenCalled();
  vi.unstubAllGlobals();
});

test('a video’s address is signed anew each time; without the host it stays unsigned', async () => {
  runInAction(() => (Constant.pictureUrl = 'https://video.test/'));
  answerWith(200, '{"path":"a/1/2/x.mp4?auth_key=1"}');
  expect(await getMP4Str('a/1/2/x.mp4')).toBe('https://video.test/a/1/2/x.mp4?auth_key=1');
  vi.mocked(send).mockResolvedValue(null);
  expect(await getMP4Str('a/1/2/x.mp4')).toBe('https://video.test/a/1/2/x.mp4');
});

test('a limit that is a text counts, and one that nobody can read leaves the others', () => {
  runInAction(() => (Constant.videoConfig = { shortNumber: '5', shortSize: {}, videoExt: 'mp4|mov' }));
  expect(videoConfig()).toMatchObject({ shortNumber: 5, shortSize: null, videoExt: 'mp4|mov' });
});

test('a category has a name only if it is configured', () => {
  expect(getClassifyTitle(1)).toBe('');
  runInAction(() => (Constant.videoType = [{ id: 1, name: '足球' }]));
  expect([getClassifyTitle(1), getClassifyTitle(2)]).toEqual(['足球', '']);
});

test('an edited video has its category also where the list of them comes late', () => {
  runInAction(() => (Constant.videoType = null));
  const edited = Video.create({ id: '7', title: '进球', classifyId: 2 });
  const form = new MyCreateEditController({ edited });
  const types = [1, 2].map((id) => ({ id, name: `第${id}类` }));
  runInAction(() => (Constant.videoType = types));
  expect([form.category, form.loss]).toEqual([types[1], '']);
  form.selectCategory(0);
  expect([form.category, form.loss]).toEqual([types[0], LOSES_CHANGES]);
});

test('Back ends a wait; the answer that comes later is dropped', async () => {
  let answer: (late: Answer<string>) => void = () => {};
  const waited = whileLoading(new Promise<Answer<string>>((resolve) => (answer = resolve)));
  pageStack.top?.close();
  expect(await waited).toEqual({ ok: false, message: '' });
  answer({ ok: true, value: 'late' });
  expect(pageStack.top).toBeUndefined();
});
