// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnChooseLineEvent, OnRefreshFollowStatusEvent, OnRefreshProphesyEvent } from '../../eventbus/events';
import { asked, backendAnswers } from '../../http/backend_for_test';
import { AnchorEntity } from '../../model/anchor_entity';
import { ProphesyData, Wager } from '../../model/prophesy';
import { UserInfo } from '../../model/user_info';
import { LivePlayer, type Screen } from '../../platform/live_player';
import { CustomRoute, PopRoute, TRANSITION, pageStack, showSheet } from '../../routers/page_stack';
import { ProphesyResultDialog } from './pages';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { RoomCode } from './chat/room_protocol';
import type { RoomKind } from './live_state';
import { RoomSession } from './room_session';
import { RoomSheets } from './sheets/room_sheets';
import { signedIn } from '../../http/signed_in';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const sockets: { greeting: string[]; texts: string[]; say: (frame: object) => void; isOpen: boolean }[] = [];
vi.mock('../../platform/connection', () => ({
  openConnection({ greeting }: { greeting: string[] }, onText: (text: string) => void) {
    const socket = {
      greeting,
      texts: [] as string[],
      say: (frame: object) => onText(JSON.stringify(frame)),
      isOpen: true,
    };
    sockets.push(socket);
    return {
      say: (text: string) => socket.texts.push(text),
      greetAnew: (anew: string[]) => (socket.greeting = anew),
      close: () => (socket.isOpen = false),
    };
  },
}));

const open: RoomSession[] = [];
let answers: Record<string, unknown>;

beforeEach(async () => {
  vi.useFakeTimers();
  answers = { 'GET prophesy': { data: [], now: 0 }, 'GET ban': '0' };
  backendAnswers(answers, []);
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 't', username: '我' }));
});

afterEach(() => {
  for (const session of open.splice(0)) session.dispose();
  pageStack.entries.clear();
  sockets.length = 0;
  // Until nothing is leaving any more.
  vi.advanceTimersByTime(TRANSITION);
  vi.useRealTimers();
});

/** As a room, it stays whoever is signed in. */
const Nothing = Object.assign(() => null, { isPublic: true });
const settle = () => vi.advanceTimersByTimeAsync(0);

function fakeScreen() {
  const started: string[] = [];
  let [showPicture, fail] = [() => {}, () => {}];
  const screen: Screen = {
    element: null,
    frames: 0,
    received: 0,
    isStopped: false,
    start(address, { onPicture, onFailure }) {
      started.push(address);
      [showPicture, fail] = [onPicture, onFailure];
    },
    clear() {},
    unmute() {},
    dispose() {},
  };
  return { screen, started, showPicture: () => showPicture(), fail: () => fail() };
}

async function enter(fields: Partial<AnchorEntity> = {}, kind: RoomKind = 'tabbed') {
  const anchor = AnchorEntity.create({
    id: 'room',
    flv: 'http://s/a.flv',
    playState: true,
    chatState: true,
    isFollow: false,
    fans: 10,
    layout: kind === 'tabbed' ? 1 : 2,
    ...fields,
  });
  answers['GET live'] ??= anchor;
  const { screen, ...seen } = fakeScreen();
  const page = pageStack.push(CustomRoute(Nothing, {}));
  const session = new RoomSession(page, anchor, kind, new LivePlayer(screen));
  session.initState();
  open.push(session);
  const socket = sockets.at(-1);
  if (!socket) throw new Error('no socket was opened');
  socket.say({ id: 'im.connect', uid: 'c1' });
  await settle();
  return { session, page, socket, ...seen };
}

test('one stream: another start only for another definition or broadcast', async () => {
  const { session, started, socket } = await enter();
  expect(started).toHaveLength(1);
  HotEventBusUtils.fire(new OnChooseLineEvent(0));
  await settle();
  expect(started).toHaveLength(1);
  HotEventBusUtils.fire(new OnChooseLineEvent(1));
  await settle();
  expect(session.definition).toBe(1);
  expect(started[1]).toMatch(/^http:\/\/s\/a_sd\.flv\?token=.+&id=me$/);
  socket.say({ id: 'im.receive', type: 8 });
  expect(started).toHaveLength(3);
  socket.say({ id: 'im.receive', type: 9 });
  socket.say({ id: 'im.receive', type: 8 });
  expect(started).toHaveLength(4);
});

test.each([
  ['before the broadcast', false],
  ['at its start', true],
])(
  'who enters %s gets its address once there is one, and a new one when that has expired',
  async (_, playState) => {
    const { session, started, socket, showPicture, fail } = await enter({ flv: '', playState });
    const comesFrom = (flv: string) => (answers['GET live'] = { ...session.anchorEntity, flv });
    comesFrom('http://s/1.flv');
    if (!playState) socket.say({ id: 'im.receive', type: 8 });
    await vi.advanceTimersByTimeAsync(8000);
    expect(started.at(-1)).toContain('/1.flv');
    showPicture();
    comesFrom('http://s/2.flv');
    for (let failures = 0; failures < 4; failures++) {
      fail();
      await vi.advanceTimersByTimeAsync(4000);
    }
    expect(started.at(-1)).toContain('/2.flv');
  },
);

test('a line lowered by the player is told, and one picked by hand stays', async () => {
  const { session, started } = await enter();
  runInAction(() => (session.player.isLowered = true));
  expect([session.definition, toasts.message]).toEqual([1, '网络较慢，已切换到标清']);
  session.chooseLine(1);
  expect(started).toHaveLength(1);
  session.chooseLine(0);
  expect([session.definition, started.length, session.player.isLowered]).toEqual([0, 2, false]);
});

test('where a room has no smaller stream, the full one comes back with a word; who asks again is heard', async () => {
  const { session, started, showPicture, fail } = await enter();
  showPicture();
  for (const _ of ['first', 'again']) {
    toasts.hide();
    started.length = 0;
    session.chooseLine(1);
    for (const _ of ['once', 'twice']) {
      fail();
      await vi.advanceTimersByTimeAsync(1000);
    }
    expect([session.definition, toasts.message]).toEqual([1, '']);
    showPicture();
    expect([session.definition, toasts.message]).toEqual([0, '标清暂时无法播放，已切换到高清']);
    expect(started.map((address) => address.includes('_sd'))).toEqual([true, true, false]);
  }
});

test('a covered room rests, but not under a sheet or full screen', async () => {
  const { session, started } = await enter();
  showSheet(Nothing, {}).close();
  pageStack.push(PopRoute(Nothing, {})).close();
  expect(started).toHaveLength(1);
  const cover = pageStack.push(CustomRoute(Nothing, {}));
  cover.close();
  expect(started).toHaveLength(2);
  SpUtil.putObject('casting', { roomId: session.id, name: 'TV', ip: '10.0.0.2' });
  session.cast.stop();
  expect(started).toHaveLength(3);
});

test('follows only what concerns its anchor, and counts it once', async () => {
  const { session } = await enter();
  const { anchorEntity } = session;
  for (const [id, isFollow] of [
    ['', true],
    ['other', true],
    ['', false],
  ] as const) {
    HotEventBusUtils.fire(new OnRefreshFollowStatusEvent(id, isFollow));
  }
  await settle();
  expect([anchorEntity.isFollow, anchorEntity.fans]).toEqual([false, 10]);
  session.doFollowOrDelete();
  await settle();
  expect([anchorEntity.isFollow, anchorEntity.fans]).toEqual([true, 11]);
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('room', false));
  await settle();
  expect([anchorEntity.isFollow, anchorEntity.fans]).toEqual([false, 10]);
});

test('events without a room id are for the room on top; others for the one they name', async () => {
  const below = await enter({ id: 'below' });
  delete answers['GET live'];
  const above = await enter({ id: 'above' });
  const definitions = () => [below.session.definition, above.session.definition];
  HotEventBusUtils.fire(new OnChooseLineEvent(1));
  await settle();
  expect(definitions()).toEqual([0, 1]);
  HotEventBusUtils.fire(new OnChooseLineEvent(0));
  HotEventBusUtils.fire(new OnChooseLineEvent(1, 'below'));
  await settle();
  expect(definitions()).toEqual([1, 0]);
});

test('merges newer records into its own, save for what the chat reported meanwhile', async () => {
  answers['GET live'] = AnchorEntity.create({
    id: 'room',
    layout: 1,
    notice: '新公告',
    playState: true,
    chatState: true,
  });
  const entering = enter({ notice: '旧公告' });
  sockets.at(-1)?.say({ id: 'im.receive', type: 13 });
  const { session } = await entering;
  expect(session.anchorEntity).toMatchObject({ notice: '新公告', chatState: false });
  expect(session.mayWrite()).toBe(false);
  expect(toasts.message).toBe('主播已开启本场直播禁言');
});

/** Holds back the next answer about the room, until the test gives it. */
function holdRoom(): (fields: Partial<AnchorEntity>) => Promise<unknown> {
  let give = (_room: AnchorEntity) => {};
  answers['GET live'] = new Promise<AnchorEntity>((resolve) => (give = resolve));
  return (fields) => {
    give(AnchorEntity.create({ id: 'room', layout: 1, ...fields }));
    return settle();
  };
}

test('a late answer undoes nothing that the viewer did since, and says nothing of another user', async () => {
  const answerMe = holdRoom();
  const { session } = await enter();
  const { anchorEntity } = session;
  session.doFollowOrDelete();
  await settle();
  await answerMe({ notice: '新公告', isFollow: false, fans: 10 });
  expect(anchorEntity).toMatchObject({ notice: '新公告', isFollow: true, fans: 11 });

  const signIn = (id: string) => signedIn.save(UserInfo.create({ id, token: id }));
  const answerYou = holdRoom();
  signIn('you');
  await settle();
  const answerHer = holdRoom();
  signIn('she');
  await settle();
  await answerHer({ isRemind: true });
  await answerYou({ isRemind: false });
  expect(anchorEntity.isRemind).toBe(true);
});

test('a mute belongs to its user', async () => {
  answers['GET ban'] = '1';
  const { session } = await enter();
  expect(session.mayWrite()).toBe(false);
  expect(toasts.message).toBe('您已被禁言');
  answers['GET ban'] = '0';
  signedIn.save(UserInfo.create({ id: 'you', token: 't2' }));
  await settle();
  expect(session.mayWrite()).toBe(true);
  expect(sockets.map(({ isOpen, greeting }) => [isOpen, greeting[0]])).toEqual([
    [true, expect.stringContaining('"t2"')],
  ]);
});

test('who is muted while writing keeps the line, and may send it once that is over, also unheard', async () => {
  const { session, socket } = await enter();
  const said = () => socket.texts.filter((text) => JSON.parse(text).id === 'im.send').length;
  for (const [mute, unmute] of [
    [
      { id: 'im.receive', type: 13 },
      { id: 'im.receive', type: 14 },
    ],
    [
      { id: 'im.ban', userid: 'me' },
      { id: 'im.connect', uid: 'c2' },
    ],
  ]) {
    const before = said();
    socket.say(mute);
    expect([session.say('好球'), said()]).toEqual([false, before]);
    socket.say(unmute);
    await settle();
    expect([session.say('好球'), said()]).toEqual([true, before + 1]);
  }
});

test('a line that was begun waits for its user to sign in again, and is not shown to anybody else', async () => {
  const { session } = await enter();
  session.keepDraft('还没说完');
  signedIn.save(UserInfo.create({ id: 'you', token: 't2' }));
  await settle();
  expect(session.draft).toBe('');
  signedIn.forget();
  await settle();
  signedIn.save(UserInfo.create({ id: 'me', token: 't3' }));
  await settle();
  expect(session.draft).toBe('还没说完');
});

test('stakes go with their user, even when the list of who comes next is not to be had', async () => {
  const prophesy = ProphesyData.create({ id: 'p', wager: [Wager.create({ id: 'w', answer: 1, gold: 50 })] });
  answers['GET prophesy'] = { data: [prophesy], now: 1000 };
  const { session } = await enter();
  expect(session.prophesies.data[0]?.wager).toHaveLength(1);
  answers['GET prophesy'] = 'trouble';
  signedIn.save(UserInfo.create({ id: 'you', token: 't2' }));
  await settle();
  expect(session.prophesies.data[0]?.wager).toEqual([]);
});

test('the end of the live takes away the room, and opens the next one', async () => {
  answers['GET recommend/unlive'] = [AnchorEntity.create({ id: 'next', layout: 2 })];
  const { page, socket } = await enter({}, 'portrait');
  socket.say({ id: 'im.receive', type: 9 });
  await vi.advanceTimersByTimeAsync(5000);
  const next = pageStack.top;
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.entries.slice()).toEqual([next]);
  expect(pageStack.entries).not.toContain(page);
});

test('the countdown waits for what is done in a sheet, and ends with the room', async () => {
  answers['GET recommend/unlive'] = [AnchorEntity.create({ id: 'next', layout: 2 })];
  const { page, socket, session } = await enter({}, 'portrait');
  const sheet = showSheet(Nothing, {});
  socket.say({ id: 'im.receive', type: 9 });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(pageStack.entries.slice()).toEqual([page, sheet]);
  sheet.close();
  await vi.advanceTimersByTimeAsync(4900);
  expect(session.live.countDownSeconds).toBe(1);
  page.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.entries).toHaveLength(0);
});

test('the end of the live closes the gift panel of the portrait room, and a pause doesn’t', async () => {
  const panelStays = async (kind: RoomKind) => {
    const { socket, session } = await enter({}, kind);
    RoomSheets.gifts(session, kind === 'tabbed');
    const panel = pageStack.top;
    const stays = [];
    for (const type of [RoomCode.PAUSED, RoomCode.ENDED, RoomCode.LIVE, RoomCode.ENDED]) {
      socket.say({ id: 'im.receive', type });
      await settle();
      stays.push(!panel?.isClosing);
    }
    return stays;
  };
  expect(await panelStays('portrait')).toEqual([true, true, true, false]);
  expect(await panelStays('tabbed')).toEqual([true, true, true, true]);
});

test('a reminder tapped twice is set once', async () => {
  const { session } = await enter();
  asked.length = 0;
  await Promise.all([session.doRemindOrDelete(), session.doRemindOrDelete()]);
  expect(asked).toHaveLength(1);
  expect(session.anchorEntity.isRemind).toBe(true);
});

test('a page that the viewer has opened over an ended room stays', async () => {
  answers['GET recommend/unlive'] = [AnchorEntity.create({ id: 'next', layout: 2 })];
  const { socket } = await enter({}, 'portrait');
  const signIn = pageStack.push(CustomRoute(Nothing, {}));
  socket.say({ id: 'im.receive', type: 9 });
  await vi.advanceTimersByTimeAsync(6000);
  expect(pageStack.entries.slice()).toEqual([signIn]);
});

test('a room of the other layout is opened anew', async () => {
  answers['GET live'] = AnchorEntity.create({ id: 'room', layout: 1 });
  const { page } = await enter({}, 'portrait');
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.entries).toHaveLength(1);
  expect(pageStack.entries).not.toContain(page);
});

test('it waits for that until the viewer is back from another page', async () => {
  const answerRoom = holdRoom();
  const { page } = await enter({}, 'portrait');
  const cover = pageStack.push(CustomRoute(Nothing, {}));
  await answerRoom({ layout: 1 });
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.entries.slice()).toEqual([page, cover]);
  cover.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.entries).toHaveLength(1);
  expect(pageStack.entries).not.toContain(page);
});

test('own stakes and pools agree, whatever comes first', async () => {
  const prophesy = ProphesyData.create({
    id: 'p',
    wager1: 100,
    wager2: 0,
    endTime: 2_000_000_000,
    wager: [],
  });
  const stake = Wager.create({ id: 'w', answer: 1, gold: 50 });
  answers['GET prophesy'] = { data: [prophesy], now: 1000 };
  const { session, socket } = await enter();
  answers['GET prophesy'] = { data: [{ ...prophesy, wager1: 150, wager: [stake] }], now: 1001 };
  const placed = new OnRefreshProphesyEvent(8, 0, ProphesyData.create({ id: 'p', wager: [stake] }));
  const body = JSON.stringify({ userId: 'me', prophesyId: 'p', wager1: 150, wager2: 0 });
  HotEventBusUtils.fire(placed);
  socket.say({ id: 'im.wager', time: 1001, body });
  await settle();
  HotEventBusUtils.fire(placed);
  await settle();
  const [card] = session.prophesies.data;
  expect(card?.wager1).toBe(150);
  expect(card?.wager).toHaveLength(1);
  // Some backends read from a copy that is late.
  answers['GET prophesy'] = { data: [prophesy], now: 1001 };
  socket.say({ id: 'im.wager', time: 1001, body });
  await settle();
  expect([card?.wager1, card?.wager.length]).toEqual([150, 1]);
  // The clock goes on by itself, however wrong the phone's is.
  expect(session.prophesies.now).toBe(1001);
  await vi.advanceTimersByTimeAsync(3000);
  expect(session.prophesies.now).toBe(1004);
});

test("a result told twice waits until the room is in sight, and shows once; a sheet's prediction stays the room's", async () => {
  const prophesy = ProphesyData.create({ id: 'p', wager: [Wager.create({ id: 'w', answer: 1, gold: 50 })] });
  answers['GET prophesy'] = { data: [prophesy], now: 1000 };
  const { session, socket } = await enter();
  const [card] = session.prophesies.data;
  answers['GET prophesy'] = { data: [{ ...prophesy, wager1: 70 }], now: 1000 };
  socket.say({ id: 'im.connect', uid: 'c2' });
  await settle();
  expect([session.prophesies.data[0] === card, card?.wager1]).toEqual([true, 70]);

  const cover = pageStack.push(CustomRoute(Nothing, {}));
  const finish = { id: 'im.prophesy.finish', time: 1001, body: '{"prophesyId":"p","answer":1}' };
  socket.say(finish);
  socket.say(finish);
  await settle();
  expect(pageStack.top).toBe(cover);
  cover.close();
  socket.say(finish);
  await vi.advanceTimersByTimeAsync(TRANSITION);
  const results = pageStack.open.filter(({ route }) => route.element.type === ProphesyResultDialog);
  expect(results).toHaveLength(1);
});

test('results wait while the viewer writes or goes on to another sheet, also in full screen, and come one by one', async () => {
  const [first, second] = ['p', 'q'].map((id) => ProphesyData.create({ id, wager: [Wager.create({ id })] }));
  answers['GET prophesy'] = { data: [first, second], now: 1000 };
  const { session, socket } = await enter();
  const fullScreen = pageStack.push(PopRoute(Nothing, {}));
  session.setFullScreen(fullScreen);
  let sheet = showSheet(Nothing, {});
  for (const prophesyId of ['p', 'q'])
    socket.say({ id: 'im.prophesy.finish', time: 1001, body: JSON.stringify({ prophesyId, answer: 1 }) });
  expect(pageStack.top).toBe(sheet);
  sheet.close();
  sheet = showSheet(Nothing, {});
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.top).toBe(sheet);

  for (const prophesy of session.prophesies.data) {
    pageStack.top?.close();
    await vi.advanceTimersByTimeAsync(TRANSITION);
    expect(pageStack.open).toHaveLength(3);
    expect(pageStack.top?.route.element.props).toEqual({ prophesy });
  }
  pageStack.top?.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect(pageStack.top).toBe(fullScreen);
});

test('a result that comes before the list of stakes is told with it, and what was won is asked for', async () => {
  const prophesy = ProphesyData.create({ id: 'p', wager: [Wager.create({ id: 'w', answer: 1, gold: 50 })] });
  const list = { data: [prophesy], now: 1000 };
  answers['GET prophesy'] = () => new Promise((resolve) => setTimeout(resolve, 500, list));
  const { socket } = await enter();
  socket.say({ id: 'im.prophesy.finish', time: 1001, body: '{"prophesyId":"p","answer":1}' });
  asked.length = 0;
  await vi.advanceTimersByTimeAsync(500);
  expect(pageStack.top?.route.element.type).toBe(ProphesyResultDialog);
  expect(asked.map(({ request }) => request)).toContain('GET user');
});

test('a result that waits for its user is told to nobody else', async () => {
  const prophesy = ProphesyData.create({ id: 'p', wager: [Wager.create({ id: 'w', answer: 1, gold: 50 })] });
  answers['GET prophesy'] = { data: [prophesy], now: 1000 };
  const { page, socket } = await enter();
  const cover = pageStack.push(CustomRoute(Nothing, {}));
  socket.say({ id: 'im.prophesy.finish', time: 1001, body: JSON.stringify({ prophesyId: 'p', answer: 1 }) });
  signedIn.save(UserInfo.create({ id: 'you', token: 't2' }));
  cover.close();
  expect(pageStack.top).toBe(page);
});

test('learns what it missed while it was cut off, and what is only for who signs in', async () => {
  const prophesy = ProphesyData.create({ id: 'p', wager: [] });
  answers['GET prophesy'] = { data: [prophesy], now: 1000 };
  const { session, socket } = await enter();
  answers['GET live'] = AnchorEntity.create({ id: 'room', layout: 1, playState: false });
  answers['GET prophesy'] = { data: [{ ...prophesy, answer: 1, answerTime: 900 }], now: 1000 };
  socket.say({ id: 'im.connect', uid: 'c2' });
  await settle();
  expect(session.live.isOn).toBe(false);
  expect(session.prophesies.data[0]?.answer).toBe(1);
  answers['GET prophesy'] = { data: [{ ...prophesy, wager: [Wager.create({ id: 'w' })] }], now: 1000 };
  signedIn.save(UserInfo.create({ id: 'you', token: 't2' }));
  await settle();
  expect(session.prophesies.data[0]?.wager).toHaveLength(1);
});

test('asks again, without a word, for what it could not learn after it was cut off', async () => {
  const prophesy = ProphesyData.create({ id: 'p', wager: [] });
  answers['GET prophesy'] = { data: [prophesy], now: 1000 };
  const { session, socket } = await enter();
  answers['GET live'] = answers['GET prophesy'] = [503, ''];
  socket.say({ id: 'im.connect', uid: 'c2' });
  await settle();
  toasts.hide();
  window.dispatchEvent(new Event('online'));
  await settle();
  expect(toasts.message).toBe('');
  answers['GET live'] = AnchorEntity.create({ id: 'room', layout: 1, playState: false });
  answers['GET prophesy'] = { data: [{ ...prophesy, answer: 3, answerTime: 900 }], now: 1000 };
  window.dispatchEvent(new Event('online'));
  await settle();
  expect([session.live.isOn, session.prophesies.data[0]?.answer]).toEqual([false, 3]);
  const { length } = asked;
  window.dispatchEvent(new Event('online'));
  expect(asked).toHaveLength(length);
});

test('a prediction is open as long as before when the clock was set back', async () => {
  answers['GET prophesy'] = { data: [], now: 1000 };
  const { session } = await enter();
  vi.setSystemTime(Date.now() - 86_400_000);
  await vi.advanceTimersByTimeAsync(1000);
  expect(session.prophesies.now).toBe(1000);
});

test('a pause that may have ended while the viewer was cut off is over once there is a picture', async () => {
  const { session, socket, started, showPicture } = await enter({}, 'portrait');
  showPicture();
  socket.say({ id: 'im.receive', type: 12 });
  socket.say({ id: 'im.receive', type: 9 });
  expect(started).toHaveLength(1);
  socket.say({ id: 'im.connect', uid: 'c2' });
  await settle();
  expect([session.live.isPause, started.length]).toEqual([true, 2]);
  showPicture();
  expect([session.live.isOn, started.length]).toEqual([true, 2]);
});

test('leaves no timer', async () => {
  const { session, page } = await enter();
  open.pop()?.dispose();
  page.close();
  await vi.advanceTimersByTimeAsync(2000);
  expect(vi.getTimerCount()).toBe(0);
  expect(session.live.isOn).toBe(true);
});
