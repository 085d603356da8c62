// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { signedIn } from '../../../http/signed_in';
import { UserInfo } from '../../../model/user_info';
import { reply } from '../../../platform/reply_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { type Exchange, type Reply, send } from '../../../platform/transport';
import { toasts } from '../../../utils/toast_util';
import { Publishing } from './publishing';

const kept = vi.hoisted(() => new Map<string, Blob>());
vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');
vi.mock('../../../platform/hold_alone', () => ({
  holdAlone: async (_name: string, work: () => Promise<void>) => (await work(), true),
}));
vi.mock('../../../platform/files', () => ({
  files: {
    read: async (path: string) => kept.get(path) ?? null,
    // The Blob of the tests' page can't be read as text; a Response can.
    write: async (path: string, file: Blob) => void kept.set(path, file),
    remove: async (path: string) => void kept.delete(path),
    list: async (folder: string) => [...kept.keys()].filter((path) => path.startsWith(folder)),
  },
}));

const sent: string[] = [];
/** What the backend answers instead, once, by what is asked. */
const troubles = new Map<string, Promise<Reply | null>>();
let published: { video: string }[];
/** What the backend makes of a story. */
let changes = {};

/** Cover and clip are known by their content, so that a story tells whose they are. */
async function answer({ method, url, body }: Exchange): Promise<Reply | null> {
  const path = url.split('?')[0]?.replace('/api/', '') ?? '';
  const what = `${method} ${path}`;
  const file = body instanceof FormData ? body.get('uFile') : body;
  const content = typeof file === 'string' ? file : file instanceof Blob ? String(names.get(file.size)) : '';
  sent.push(`${what} ${content}`.trim());
  const trouble = troubles.get(what);
  troubles.delete(what);
  if (what === 'POST story' && typeof body === 'string') published.push({ ...JSON.parse(body), ...changes });
  if (trouble) return trouble;
  return reply(path === 'story/list' ? published : { path: `at/${content}` });
}

/** Files of the tests' page pass through forms as copies: their size names them. */
const names = new Map<number, string>();
function file(name: string): Blob {
  const made = new Blob(['x'.repeat(names.size + 1)]);
  names.set(made.size, name);
  return made;
}

const films = (name: string) => ({ clip: file(`${name}.clip`), cover: file(`${name}.cover`) });
const told = (title: string, classifyId = 1) => ({ userId: 'me', title, type: 1, classifyId, attribute: 0 });
const progresses = (publishing: Publishing) => publishing.jobs.map(({ progress }) => progress);

beforeEach(async () => {
  vi.useFakeTimers();
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 'mine' }));
  vi.mocked(send).mockImplementation(answer);
  published = [];
  changes = {};
});
afterEach(() => {
  sent.length = 0;
  for (const known of [troubles, names, kept]) known.clear();
  runInAction(() => toasts.hide());
  vi.useRealTimers();
});

test('of two publishings, the first cut off, each story has its own; trying again sends only what is missing', async () => {
  const publishing = new Publishing();
  let cutOff: (answer: null) => void = () => {};
  troubles.set('POST /clip/upload', new Promise((resolve) => (cutOff = resolve)));
  publishing.add(told('一', 1), films('one'));
  publishing.add(told('二', 2), films('two'));
  await vi.advanceTimersByTimeAsync(100);
  expect(progresses(publishing)).toEqual(['running', 'waiting']);

  cutOff(null);
  await vi.advanceTimersByTimeAsync(100);
  expect(publishing.barred.map(({ news }) => news.icon)).toEqual(['icon_fail', 'icon_complete']);
  expect(published).toEqual([
    { ...told('二', 2), userId: undefined, video: 'at/two.clip', videoCover: 'at/two.cover' },
  ]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(publishing.barred).toHaveLength(0);

  sent.length = 0;
  const [first] = publishing.unfinished;
  if (first) publishing.retry(first);
  await vi.advanceTimersByTimeAsync(100);
  const writes = sent.filter((request) => !request.startsWith('GET'));
  expect(writes).toEqual(['POST /clip/upload one.clip', expect.stringMatching(/^POST story/)]);
  expect(published[1]).toMatchObject({ title: '一', video: 'at/one.clip', videoCover: 'at/one.cover' });
  expect([publishing.jobs.length, kept.size]).toEqual([0, 0]);
});

test('whoever tries again while another video is sent isn’t told that this one has stopped', async () => {
  const publishing = new Publishing();
  troubles.set('POST /clip/upload', Promise.resolve(null));
  publishing.add(told('一'), films('one'));
  await vi.advanceTimersByTimeAsync(100);
  troubles.set('POST /clip/upload', new Promise(() => {}));
  publishing.add(told('二'), films('two'));
  const [first] = publishing.jobs;
  if (first) publishing.retry(first);
  await vi.advanceTimersByTimeAsync(2000);
  expect(progresses(publishing)).toEqual(['waiting', 'running']);
  expect([publishing.bars.length, toasts.message]).toEqual([2, '']);
});

test.each([
  ['as it was sent', {}],
  ['and was converted', { video: 'https://cdn/at/one_720.mp4?key=1' }],
])('a story that arrived %s though its answer was lost is not published twice', async (_name, made) => {
  changes = made;
  const publishing = new Publishing();
  troubles.set('POST story', Promise.resolve(null));
  publishing.add(told('一'), films('one'));
  await vi.advanceTimersByTimeAsync(100);
  const [job] = publishing.unfinished;
  if (job) publishing.retry(job);
  await vi.advanceTimersByTimeAsync(100);
  expect([published.length, publishing.arrived]).toEqual([1, 1]);
});

test('two stories may have the same title', async () => {
  const publishing = new Publishing();
  for (const name of ['one', 'two']) publishing.add(told('一'), films(name));
  await vi.advanceTimersByTimeAsync(100);
  expect(published).toHaveLength(2);
});

test('what the app’s end has cut off is found again, by its user alone', async () => {
  const cut = new Publishing();
  troubles.set('POST /clip/upload', new Promise(() => {}));
  cut.add(told('一'), films('one'));
  await vi.advanceTimersByTimeAsync(100);

  const publishing = new Publishing();
  await publishing.restore();
  expect(publishing.unfinished.map(({ told: { title, videoCover } }) => [title, videoCover])).toEqual([
    ['一', 'at/one.cover'],
  ]);
  signedIn.save(UserInfo.create({ id: 'other', token: 'theirs' }));
  expect(publishing.unfinished).toEqual([]);
  signedIn.save(UserInfo.create({ id: 'me', token: 'mine' }));
  const [job] = publishing.unfinished;
  if (job) publishing.retry(job);
  await vi.advanceTimersByTimeAsync(100);
  expect(published).toMatchObject([{ title: '一', video: 'at/one.clip' }]);
});

test.each([
  ['POST /clip/upload', { path: 'at/one.clip' }],
  ['GET story/list', []],
])('nothing is published by whoever signs in during %s', async (request, late) => {
  const publishing = new Publishing();
  let arrive: (answer: Reply) => void = () => {};
  troubles.set(request, new Promise((resolve) => (arrive = resolve)));
  publishing.add(told('一'), films('one'));
  await vi.advanceTimersByTimeAsync(100);
  signedIn.save(UserInfo.create({ id: 'other', token: 'theirs' }));
  arrive(reply(late));
  await vi.advanceTimersByTimeAsync(100);
  expect([published, progresses(publishing), publishing.bars]).toEqual([[], ['failed'], []]);
});

test('who signs in while a video is being changed hears nothing of it, and its user finds nothing left to do', async () => {
  const publishing = new Publishing();
  let arrive: (answer: Reply) => void = () => {};
  troubles.set('PUT story', new Promise((resolve) => (arrive = resolve)));
  publishing.add({ ...told('新'), editedId: '7', video: 'old.mp4', videoCover: 'old.jpg' }, {});
  await vi.advanceTimersByTimeAsync(100);
  signedIn.save(UserInfo.create({ id: 'other', token: 'theirs' }));
  await vi.advanceTimersByTimeAsync(100);
  expect([toasts.message, progresses(publishing)]).toEqual(['', ['failed']]);
  arrive(reply('ok'));
  await vi.advanceTimersByTimeAsync(100);
  expect([toasts.message, publishing.jobs.length, kept.size]).toEqual(['', 0, 0]);
});

test('a changed video sends its new cover only, and no bar', async () => {
  const publishing = new Publishing();
  const edited = { ...told('新'), editedId: '7', video: 'old.mp4' };
  publishing.add({ ...edited, videoCover: 'old.jpg' }, { cover: null });
  publishing.add({ ...edited, videoCover: '' }, { cover: file('new.cover') });
  await vi.advanceTimersByTimeAsync(100);
  expect(publishing.barred).toHaveLength(0);
  expect(sent.map((each) => each.split(' {')[0])).toEqual([
    'PUT story',
    'POST common/upload new.cover',
    'PUT story',
  ]);
  expect(toasts.message).toBe('编辑成功');
});
