// @vitest-environment jsdom
// The start: whatever the configuration does, exactly one index page opens, and late values still count.
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../constant/constant';
import { reply, replyText } from '../platform/reply_for_test';
import { type Reply, send } from '../platform/transport';
import { SpUtil } from '../platform/sp_util';
import { SplashPageState } from './splash_page';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

const CONFIG = {
  anchorGrade: [{ grade: 1, name: '新秀', exp: 0, explain: '' }],
  roomType: [{ id: 1, name: '足球', state: true, order: 1 }],
  newsType: [],
  shortVideoType: [{ id: 3, name: '集锦', state: true, order: 1 }],
  url: { imgUrl: 'https://pictures.test/', chatUrl: 'wss://chat.test' },
  version: { version: 7, title: '新版' },
};
const withoutLists = { url: CONFIG.url, version: CONFIG.version };
const withoutVersion = { ...CONFIG, version: undefined };
const withoutAddresses = { ...CONFIG, url: undefined };
/** One odd entry each. */
const odd = {
  ...CONFIG,
  newsType: null,
  anchorGrade: 'none',
  userGrade: [
    { id: 1, exp: 0 },
    { id: 2, exp: '100' },
    { id: 3, exp: 300 },
  ],
  version: { version: '7' },
};

let asked: string[];
/** Answers requests whose address contains the key; all others stay open. */
function answer(answers: Record<string, { after: number; reply: Reply | null }>) {
  asked = [];
  vi.mocked(send).mockImplementation(({ url }) => {
    asked.push(url.replace('/api/', ''));
    const found = Object.entries(answers).find(([path]) => url === `/api/${path}`)?.[1];
    return new Promise((resolve) => found && setTimeout(() => resolve(found.reply), found.after));
  });
}

const openIndex = vi.fn();
const next = { askAhead: vi.fn(), buildIndex: vi.fn(), showIndex: openIndex };
let page: SplashPageState;

beforeEach(async () => {
  vi.useFakeTimers();
  localStorage.clear();
  await SpUtil.getInstance();
  SpUtil.putBool('firstOpen', false);
  runInAction(() => {
    Constant.chatUrl = '';
    Constant.videoType = null;
  });
  openIndex.mockReset();
  next.buildIndex.mockReset();
  page = new SplashPageState(next);
  // React takes the page away a little after the index page took its place.
  openIndex.mockImplementation(() => setTimeout(() => page.dispose(), 10));
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const opened = async (seconds: number) => {
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  return openIndex.mock.calls.length;
};
const release = () => SpUtil.getObject('verisonInfo')?.version;

test.each([
  ['at 1 s', { after: 1000, reply: reply(CONFIG) }, 1.1, 7],
  ['at 6 s', { after: 6000, reply: reply(CONFIG) }, 5, 7],
  ['never', null, 5, null],
  ['with a refusal', { after: 1000, reply: reply({ message: '维护中' }, 400) }, 1.1, null],
  ['without a connection', { after: 1000, reply: null }, 1.1, null],
  ['with a silent refusal', { after: 1000, reply: replyText('', 420) }, 1.1, null],
  ['malformed', { after: 1000, reply: replyText('{"anchorGrade"') }, 1.1, null],
  ['without its lists', { after: 1000, reply: reply(withoutLists) }, 1.1, 7],
  ['without a release', { after: 1000, reply: reply(withoutVersion) }, 1.1, null],
  ['without addresses', { after: 1000, reply: reply(withoutAddresses) }, 1.1, null],
])('configuration %s: one index page', async (_, config, opensAfter, version) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  answer(config ? { config } : {});
  page.initState();
  expect(await opened(opensAfter - 0.2)).toBe(0);
  expect(await opened(0.2)).toBe(1);
  expect(await opened(20)).toBe(1);
  expect(release()).toBe(version);
});

test('a configuration that comes with the last moment of patience opens no second index page', async () => {
  answer({ config: { after: 4995, reply: reply(CONFIG) } });
  page.initState();
  expect(await opened(10)).toBe(1);
});

test('the configuration is stored, however late', async () => {
  answer({ config: { after: 9000, reply: reply(CONFIG) } });
  page.initState();
  await opened(10);
  expect([Constant.chatUrl, Constant.pictureUrl]).toEqual(['wss://chat.test', 'https://pictures.test/']);
  expect(SpUtil.getObjectList('glVideoType')?.map(({ name }) => name)).toEqual(['推荐', '集锦']);
  expect(SpUtil.getObjectList('userGrade')).toEqual([]);
});

test('one odd entry of the configuration costs nothing else', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  answer({ config: { after: 10, reply: reply(odd) } });
  page.initState();
  expect(await opened(1)).toBe(1);
  expect([Constant.chatUrl, release()]).toEqual(['wss://chat.test', null]);
  const lists = ['anchorGrade', 'newsType', 'userGrade', 'roomType'].map((key) => SpUtil.getObjectList(key));
  expect(lists).toMatchObject([[], [], [{ id: 1 }, {}, { id: 3 }], [{ name: '足球' }]]);
});

test('a configuration that could not be had is asked for again', async () => {
  answer({ config: { after: 10, reply: null } });
  page.initState();
  await opened(1);
  answer({ config: { after: 10, reply: reply(CONFIG) } });
  expect(await opened(8)).toBe(1);
  expect(Constant.chatUrl).toBe('wss://chat.test');
  await opened(100);
  expect(asked).toEqual(['config']);
});

test('after a long time without a network, its return brings the configuration at once', async () => {
  answer({ config: { after: 10, reply: null } });
  page.initState();
  await opened(300);
  answer({ config: { after: 10, reply: reply(CONFIG) } });
  window.dispatchEvent(new Event('online'));
  await opened(0.1);
  expect(Constant.chatUrl).toBe('wss://chat.test');
});

test('at the first launch the picture stays for 2 s, and the index page gets ready under it', async () => {
  SpUtil.putBool('firstOpen', true);
  answer({ config: { after: 500, reply: reply(CONFIG) } });
  const start = performance.now();
  page.initState();
  expect(await opened(0.6)).toBe(0);
  expect(next.buildIndex).toHaveBeenCalledOnce();
  expect(await opened((1900 - start) / 1000 - 0.6)).toBe(0);
  expect(await opened(0.2)).toBe(1);
});

test('video categories and settings are read whichever way they are wrapped', async () => {
  const types = [{ id: 1, name: '足球' }];
  answer({
    'config/dict?key=storyType': { after: 10, reply: reply(JSON.stringify(types)) },
    'config/dict?key=videoConfig': { after: 10, reply: reply({ shortNumber: 5 }) },
  });
  page.initState();
  await opened(1);
  expect([Constant.videoType, Constant.videoConfig]).toEqual([types, { shortNumber: 5 }]);
});
