// @vitest-environment jsdom
import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type Exchange, type Reply, send } from '../../platform/transport';
import { reply } from '../../platform/reply_for_test';
import type { Publisher } from '../../platform/publisher';
import { serviceTime } from '../../platform/service_time';
import { pageStack, showSheet } from '../../routers/page_stack';
import { AnchorInfoEditPage, LoginPage } from '../../routers/pages';
import { UserInfoUtil } from '../../utils/user_info_util';
import { BanListWidget } from '../livingroom/pages';
import { Elsewhere, open, openPages, signInAnn, startPhone, told, topPage, wait } from '../phone_for_test';
import { Broadcast } from './broadcast';
import { LiveFinishState } from './live_finish_page';
import { LiveFinishPage } from './pages';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

let say: (frame: object) => void;
vi.mock('../../platform/connection', () => ({
  openConnection(_options: object, onText: (text: string) => void) {
    say = (frame) => onText(JSON.stringify(frame));
    return { say() {}, close() {} };
  },
}));

const room = {
  id: 'ann',
  name: '今晚看球',
  cover: 'cover.jpg',
  chatState: true,
  roomTypeId: 1,
  notice: '',
  tags: '',
};
/** What the backend was asked to do with the broadcast, in order. */
const asked: string[] = [];
/** How it answers that; by default at once, and with consent. */
let answer: (request: string) => Promise<Reply | null>;
/** As the room's record has it. */
let isLive: boolean;
/** Milliseconds that its answer takes. */
let toRead: number;
/** Nothing gets through, and the phone doesn't know. */
let isOffline: boolean;
let broadcast: Broadcast;
let publisher: FakePublisher;

class FakePublisher implements Publisher {
  camera = { stream: {} as MediaStream | null, problem: null, canFlip: true, isMirrored: true };
  preview = null;
  running: Parameters<Publisher['startPublish']>[0] | null = null;
  bitrate = 6;
  isOnAir = false;
  wasOnAir = true;
  isLate = false;
  isLowered = false;
  /** The media server has it no more. */
  hasEnded = false;
  openCamera = vi.fn(async () => this.camera.stream !== null);
  releaseCamera = vi.fn();
  switchCameraFace = vi.fn(async () => true);
  startPublish: Publisher['startPublish'] = (started) => {
    if (this.running) return;
    this.running = started;
    void this.connect();
  };
  /** Until it may begin. */
  async connect() {
    this.isOnAir = false;
    const { running } = this;
    while (running && this.running === running) {
      const mayBegin = await running.mayBegin();
      if (this.running === running) this.isOnAir = mayBegin;
      if (mayBegin) return;
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
  }
  stopPublish = (until?: Promise<unknown>) => {
    this.running = null;
    this.isOnAir = false;
    void Promise.resolve(until).then(() => (this.hasEnded = true));
  };
  setBitrate = (level: number) => void (this.bitrate = level);
  setSendVideoOnly = vi.fn();
  dispose = () => this.stopPublish();
  refuse() {
    const { running } = this;
    this.running = null;
    this.isOnAir = false;
    running?.onRefused();
  }
}

beforeEach(async () => {
  await startPhone();
  signInAnn();
  asked.length = 0;
  isLive = isOffline = false;
  toRead = 0;
  answer = async () => reply('ok');
  vi.mocked(send).mockImplementation(async ({ method, url }: Exchange) => {
    const path = url.replace('/api/', '').split('?')[0];
    if (isOffline) return null;
    if (path === 'live') {
      const record = { ...room, playState: isLive };
      if (toRead > 0) await new Promise((resolve) => setTimeout(resolve, toRead));
      return reply(record);
    }
    if (method === 'GET') return reply(path === 'room' ? room : []);
    asked.push(path);
    return answer(path);
  });
  publisher = new FakePublisher();
  await openBroadcast();
});

async function openBroadcast() {
  const page = open(Elsewhere, {});
  const opened = new Broadcast(page, publisher);
  broadcast = opened;
  broadcast.initState();
  void page.closed.then(() => opened.dispose());
  await wait(0);
}

afterEach(() => {
  broadcast.dispose();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

async function goLive() {
  void broadcast.start();
  await wait(3000);
  asked.length = 0;
}

function hide(isHidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test('three seconds after the tap it is on the air, and a summary follows its end', async () => {
  void broadcast.start();
  await wait(2900);
  expect([broadcast.count, asked]).toEqual([1, []]);
  await wait(100);
  expect([asked, publisher.running?.token]).toEqual([['room/playstate'], 'token-ann']);
  await wait(65_000);
  expect(broadcast.timeText).toBe('00:01:05');
  showSheet(BanListWidget, {});
  broadcast.finish();
  await wait(300);
  expect([asked, publisher.running, openPages()]).toEqual([
    ['room/playstate', 'room/finish'],
    null,
    [LiveFinishPage],
  ]);
});

test('whoever has to sign in again finds neither the broadcast nor its sheets', async () => {
  await goLive();
  showSheet(BanListWidget, {});
  UserInfoUtil.exitLogin(true);
  signInAnn();
  await wait(0);
  expect([publisher.running, openPages()]).toEqual([null, [LoginPage]]);
});

test.each([
  [{ name: '' }, '直播间标题不能为空'],
  [{ cover: '' }, '直播间封面不能为空'],
])('without %o nothing begins', async (lack, message) => {
  Object.assign(broadcast.anchorEntity, lack);
  await broadcast.start();
  expect([broadcast.phase, told()]).toEqual(['preparing', [message]]);
});

test('a title that is typed before the room is there stays, and counts', async () => {
  const typed = new Broadcast(open(Elsewhere, {}), publisher);
  room.name = '';
  void typed.room.load();
  typed.room.changeTitle('德比之夜');
  void typed.start();
  await wait(0);
  room.name = '今晚看球';
  expect([typed.room.title, typed.anchorEntity.name, typed.phase, told()]).toEqual([
    '德比之夜',
    '德比之夜',
    'counting',
    [],
  ]);
  typed.dispose();
});

test('nothing begins under another title than the one in the field', async () => {
  answer = async () => reply({ message: '标题含有敏感词' }, 400);
  broadcast.room.changeTitle('坏标题');
  await wait(0);
  await broadcast.start();
  expect([broadcast.phase, broadcast.room.title, told()]).toEqual([
    'preparing',
    '坏标题',
    ['标题含有敏感词', '标题含有敏感词'],
  ]);
  answer = async () => reply('ok');
  await broadcast.start();
  expect([broadcast.phase, broadcast.anchorEntity.name]).toEqual(['counting', '坏标题']);
});

test('a refused start is no broadcast, and going on tries again', async () => {
  answer = async () => reply({ message: '该主播已被禁播' }, 400);
  await goLive();
  expect([broadcast.isPaused, publisher.running, told()]).toEqual([true, null, ['该主播已被禁播']]);
  answer = async () => reply('ok');
  await broadcast.resume();
  await wait(0);
  expect(publisher.isOnAir).toBe(true);
});

test('a sheet that outlasts the broadcast brings neither it nor the camera back', async () => {
  await goLive();
  broadcast.pause();
  broadcast.finish();
  publisher.camera.stream = null;
  publisher.openCamera.mockClear();
  await broadcast.resume();
  await wait(1000);
  expect([publisher.isOnAir, publisher.openCamera.mock.calls]).toEqual([false, []]);
});

test('a minute out of sight pauses it, less does not; a page that slept does so when it wakes', async () => {
  await goLive();
  hide(true);
  await wait(59_000);
  hide(false);
  await wait(60_000);
  expect([asked, broadcast.isPaused]).toEqual([[], false]);
  hide(true);
  await wait(60_000);
  expect([asked, broadcast.isPaused, publisher.isOnAir]).toEqual([['room/pause'], true, false]);

  await broadcast.resume();
  hide(true);
  vi.setSystemTime(Date.now() + 70_000);
  hide(false);
  await wait(0);
  expect([broadcast.isPaused, publisher.isOnAir]).toEqual([true, false]);
});

test('the stream ends only once the backend has taken the pause in', async () => {
  await goLive();
  answer = async () => reply({ message: '服务器忙' }, 500);
  broadcast.pause();
  await wait(2500);
  expect([publisher.isOnAir, publisher.hasEnded, told()]).toEqual([false, false, []]);
  answer = async () => reply('ok');
  await wait(1000);
  expect([publisher.hasEnded, new Set(asked)]).toEqual([true, new Set(['room/pause'])]);
  const { length } = asked;
  await wait(60_000);
  expect(asked).toHaveLength(length);
});

test("a phone that never got on the air neither pauses nor ends another's broadcast", async () => {
  publisher.wasOnAir = false;
  await goLive();
  publisher.refuse();
  await broadcast.resume();
  await wait(0);
  broadcast.pause();
  broadcast.finish();
  await wait(1000);
  expect(asked).toEqual(['room/playstate']);
});

test.each([
  [
    'of a pause and the end, if the room went live for it',
    'never',
    ['room/playstate', 'room/pause', 'room/finish'],
  ],
  ['nothing while another phone is on the air', 'before', ['room/playstate']],
  ['nothing if another phone has begun during the countdown', 'meanwhile', ['room/playstate']],
  ['nothing once another phone is on the air', 'later', ['room/playstate']],
])('from a phone that never got on the air, the backend hears %s', async (_, otherBegins, told) => {
  publisher.wasOnAir = false;
  isLive = otherBegins === 'before';
  answer = async (path) => {
    if (otherBegins === 'never') isLive = path === 'room/playstate';
    return reply('ok');
  };
  void broadcast.start();
  await wait(1000);
  if (otherBegins === 'meanwhile') {
    isLive = true;
    say({ id: 'im.receive', type: 8 });
  }
  await wait(3000);
  isLive = true;
  publisher.isOnAir = false;
  broadcast.pause();
  await wait(1000);
  broadcast.finish();
  await wait(1000);
  expect(asked).toEqual(told);
});

test.each([
  ['as it begins', 0, false],
  ['while the phone still looks who was there before', 4000, false],
  ['after the backend has heard of it, and the phone not of that', 0, true],
])('a broadcast that is closed %s leaves no room on the air', async (_name, delay, isLost) => {
  publisher.wasOnAir = false;
  toRead = delay;
  answer = async (path) => {
    isLive = path === 'room/playstate';
    await new Promise((resolve) => setTimeout(resolve, 500));
    return isLost && isLive ? null : reply('ok');
  };
  void broadcast.start();
  await wait(3100);
  broadcast.finish();
  await wait(10_000);
  expect([asked, isLive]).toEqual([['room/playstate', 'room/finish'], false]);
});

test('of a broadcast whose camera is taken away, the backend hears once there is a picture again', async () => {
  const camera = observable({ ...publisher.camera }, {}, { deep: false });
  publisher.camera = camera;
  void broadcast.start();
  await wait(2000);
  runInAction(() => (camera.stream = null));
  await wait(60_000);
  expect(asked).toEqual([]);
  runInAction(() => (camera.stream = {} as MediaStream));
  await wait(0);
  expect([asked, publisher.isOnAir]).toEqual([['room/playstate'], true]);
});

test('settings open on the room that is stored, or not at all', async () => {
  isOffline = true;
  await openBroadcast();
  await broadcast.openSettings();
  expect(openPages()).not.toContain(AnchorInfoEditPage);
  isOffline = false;
  room.tags = '解说,';
  window.dispatchEvent(new Event('online'));
  await wait(0);
  await broadcast.openSettings();
  expect(topPage(AnchorInfoEditPage).props.anchorEntity.tags).toBe('解说,');
});

test('viewers of a pause hear of its end, unless the anchor has begun anew', async () => {
  await goLive();
  broadcast.pause();
  await wait(0);
  answer = async (path) => reply({ message: '服务器忙' }, path === 'room/finish' ? 500 : 200);
  broadcast.finish();
  await wait(3500);
  expect([asked.length, asked.at(-1), told()]).toEqual([5, 'room/finish', []]);
  const next = new Broadcast(open(Elsewhere, {}), publisher);
  next.initState();
  void next.start();
  await wait(8000);
  expect(asked.at(-1)).toBe('room/playstate');
  next.dispose();
});

test('a backend that has ended the broadcast already isn’t told again and again', async () => {
  await goLive();
  answer = async () => reply({ message: '直播已结束' }, 400);
  broadcast.finish();
  await wait(10_000);
  expect(asked).toEqual(['room/finish']);
});

test('an end on a lost network is told once it is back, but never while another phone is on the air', async () => {
  for (const isAnothers of [true, false]) {
    await goLive();
    isOffline = publisher.isLate = true;
    broadcast.finish();
    await wait(20_000);
    isLive = isAnothers;
    isOffline = false;
    await wait(5000);
    expect(asked).toEqual(isAnothers ? [] : ['room/finish']);
    await openBroadcast();
  }
});

test('an end while the network is gone is told once it is back, though the host still has the stream on the air', async () => {
  await goLive();
  await wait(60_000);
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  await wait(1000);
  broadcast.finish();
  await wait(3000);
  isLive = true;
  onLine.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await wait(0);
  expect(asked).toEqual(['room/finish']);
});

test.each([
  ['ends, whatever the record says', () => {}, ['room/finish']],
  ['leaves the one that goes on from another phone', () => say({ id: 'im.receive', type: 8 }), []],
])('a pause that its anchor closes %s', async (_name, happen, told) => {
  await goLive();
  broadcast.pause();
  await wait(60_000);
  isLive = true;
  happen();
  asked.length = 0;
  broadcast.finish();
  await wait(5000);
  expect(asked).toEqual(told);
});

test('a phone that goes on while another has taken over neither pauses nor ends that broadcast', async () => {
  await goLive();
  broadcast.pause();
  await wait(60_000);
  say({ id: 'im.receive', type: 8 });
  isLive = true;
  await broadcast.resume();
  await wait(0);
  // The media server takes one at a time.
  publisher.isOnAir = false;
  asked.length = 0;
  broadcast.pause();
  broadcast.finish();
  await wait(5000);
  expect(asked).toEqual([]);
});

test('the next broadcast begins once the backend has heard of the end of the one before', async () => {
  await goLive();
  answer = async () => {
    await new Promise((resolve) => setTimeout(resolve, 6000));
    return reply('ok');
  };
  broadcast.finish();
  await openBroadcast();
  void broadcast.start();
  await wait(5500);
  expect(asked).toEqual(['room/finish']);
  await wait(6500);
  expect([asked, publisher.isOnAir]).toEqual([['room/finish', 'room/playstate'], true]);
});

const HOUR = 3_600_000;

test.each([
  ['right', 0],
  ['an hour ahead', HOUR],
  ['an hour behind', -HOUR],
])('a summary waits for the figures of its own broadcast, on a phone whose clock is %s', async (_, ahead) => {
  onTestFinished(() => serviceTime.hear(new Date().toUTCString()));
  serviceTime.hear(new Date(Date.now() - ahead).toUTCString());
  const seconds = () => Math.floor((Date.now() - ahead) / 1000);
  const records = [{ id: 'before', startTime: seconds() - 600, endTime: seconds() - 5 }];
  await goLive();
  const startTime = seconds();
  await wait(60_000);
  broadcast.finish();
  await wait(300);
  const queries: string[] = [];
  vi.mocked(send).mockImplementation(async ({ url, isUrgent }: Exchange) => {
    // The connections of all other requests have died.
    if (!isUrgent) return null;
    queries.push(url);
    return reply(url.includes('liveRecord') ? [records[0]] : []);
  });
  const summary = new LiveFinishState(topPage(LiveFinishPage).props);
  summary.initState();
  await wait(10_000);
  expect([summary.records.isPending, summary.record]).toEqual([false, undefined]);
  records.unshift({ id: 'own', startTime, endTime: startTime + 60 });
  await wait(30_000);
  expect(summary.record?.id).toBe('own');
  expect(queries.at(-1)).toContain(`startTime=${startTime}&endTime=${startTime + 60}`);
  const { length } = queries;
  await wait(120_000);
  expect(queries).toHaveLength(length);
  summary.dispose();
});

test('a summary that is closed asks no more; of a broadcast that nobody saw it never does', async () => {
  const lists = () => vi.mocked(send).mock.calls.filter(([{ url }]) => url.includes('liveRecord')).length;
  vi.mocked(send).mockClear();
  const openSummary = (wasOnAir: boolean) => {
    const summary = new LiveFinishState({ anchorEntity: broadcast.anchorEntity, wasOnAir, startTime: 60 });
    summary.initState();
    return summary;
  };
  openSummary(false);
  await wait(60_000);
  expect(lists()).toBe(0);
  const summary = openSummary(true);
  await wait(1000);
  expect(lists()).toBe(1);
  summary.dispose();
  await wait(60_000);
  expect(lists()).toBe(1);
});

test('a lost network and a broken stream are told as a pause; an end that the backend tells is mended', async () => {
  await goLive();
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  expect([broadcast.isPaused, publisher.isOnAir, told(), asked]).toEqual([true, false, ['当前无网络'], []]);
  say({ id: 'im.receive', type: 9 });
  await wait(60_000);
  expect([publisher.isOnAir, publisher.hasEnded, asked]).toEqual([false, false, []]);
  onLine.mockReturnValue(true);
  window.dispatchEvent(new Event('online'));
  await wait(0);
  expect([publisher.hasEnded, asked]).toEqual([true, ['room/pause']]);

  await broadcast.resume();
  await wait(0);
  asked.length = 0;
  answer = async () => reply('ok', asked.length === 1 ? 429 : 200);
  say({ id: 'im.receive', type: 10 });
  say({ id: 'im.receive', type: 9 });
  await wait(10_000);
  expect([publisher.isOnAir, asked]).toEqual([true, ['room/playstate', 'room/playstate']]);
  publisher.refuse();
  expect(broadcast.isPaused).toBe(true);
});

/** Numbers that look random and are the same each time. */
function dice(seed: number) {
  let state = seed + 1;
  return (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
}

test('in whatever order things happen, nothing is on the air while the anchor is told so', async () => {
  await goLive();
  const roll = dice(7);
  /** As the backend has it: what it accepted last. */
  let state = 'room/playstate';
  answer = async (path) => {
    const isRefused = roll(5) === 0;
    await new Promise((done) => setTimeout(done, roll(4) * 700));
    if (!isRefused) state = path;
    return isRefused ? reply({ message: '服务器忙' }, 500) : reply('ok');
  };
  const happenings = [
    () => broadcast.pause(),
    () => void broadcast.resume(),
    () => void broadcast.resume(),
    () => say({ id: 'im.receive', type: 9 }),
    () => void publisher.connect(),
    () => publisher.refuse(),
    () => window.dispatchEvent(new Event('offline')),
    () => broadcast.setSound(roll(2) === 0),
    () => void broadcast.flip(),
  ];
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  for (let turn = 0; turn < 600; turn++) {
    happenings[roll(happenings.length)]();
    expect(publisher.isOnAir && broadcast.isPaused, `turn ${turn}`).toBe(false);
    await wait(roll(3) * 400);
    expect(publisher.isOnAir && broadcast.isPaused, `turn ${turn}`).toBe(false);
    if (turn % 20 > 0) continue;
    await wait(60_000);
    expect(publisher.isOnAir, `turn ${turn}, at rest`).toBe(!broadcast.isPaused);
    if (publisher.isOnAir) expect(state).toBe('room/playstate');
  }
  void broadcast.resume();
  broadcast.finish();
  await wait(60_000);
  expect([publisher.isOnAir, pageStack.entries.length]).toEqual([false, 1]);
});
