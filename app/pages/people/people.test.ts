// @vitest-environment jsdom
// Cards and lists of people: what is done in one place shows in all.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshFollowStatusEvent, OnRefreshListDataEvent } from '../../eventbus/events';
import { AnchorEntity } from '../../model/anchor_entity';
import { Video } from '../../model/video';
import { LoginPage } from '../../routers/pages';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import {
  Elsewhere,
  asked,
  backendAnswers,
  open,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../phone_for_test';
import { AnchorInfoPageState } from './anchor_info_page_state';
import { reminders } from '../livingroom/reminders';
import { likes, videos } from '../video/videos';
import { largeFace } from './anchor_page_widget';
import { BLACKLIST, FOLLOWS, ListPageState, REMINDERS } from './list_page_state';
import { type MutingPlace, PersonCardState, groupOf, ownRoom } from './person_card_state';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const BOB = { id: 'bob', username: '阿宝', fans: 9, isFollow: false };
const requests = () => asked.map(({ request }) => request);

beforeEach(async () => {
  await startPhone();
  open(Elsewhere, {});
});
afterEach(() => {
  for (const state of started.splice(0)) state.dispose();
  vi.useRealTimers();
});

const started: { dispose(): void }[] = [];

/** As a page does that is opened; it closes with the test. */
function start<S extends { initState(): void; dispose(): void }>(state: S): S {
  state.initState();
  started.push(state);
  return state;
}

async function openCard(place: MutingPlace | null, userid = 'bob') {
  backendAnswers({ [`GET user/info?userId=${userid}`]: BOB });
  const card = open(() => null, {});
  const state = start(new PersonCardState(card, userid, place));
  await wait(10);
  asked.length = 0;
  return { state, card };
}

async function answerDialog(button: number) {
  const { entry, props } = topPage(ShowConfirmDialog);
  props.onTap(button);
  entry.close();
  await wait();
  return props.content;
}

test('signed out, one may look; every action asks to sign in first', async () => {
  const { state } = await openCard(ownRoom);
  expect([state.user.username, state.isOwn]).toEqual(['阿宝', false]);
  for (const act of [state.doFollowOrDelete, state.doBlacklist, state.doBanList]) {
    act();
    expect(openPages().at(-1)).toBe(LoginPage);
  }
  expect(requests()).toEqual([]);
});

test('a card that could not be had says why, and can be had after all', async () => {
  backendAnswers({ 'GET user/info?userId=bob': [400, { message: '服务器忙' }] });
  const state = start(new PersonCardState(open(Elsewhere, {}), 'bob'));
  await wait();
  expect([state.failure, told()]).toEqual(['服务器忙', []]);
  backendAnswers({ 'GET user/info?userId=bob': BOB });
  await state.getUserInfo();
  expect([state.failure, state.user.username]).toEqual(['', '阿宝']);
});

test('blocking asks first, then closes the card', async () => {
  signInAnn();
  const { state, card } = await openCard(null);
  state.doBlacklist();
  await answerDialog(0);
  expect([requests(), card.isClosing]).toEqual([[], false]);
  state.doBlacklist();
  expect(await answerDialog(1)).toBe('您确认拉黑该用户？');
  expect(asked).toEqual([{ request: 'POST blacklist', body: { selectId: 'bob' } }]);
  expect([told().at(-1), card.isClosing]).toEqual(['已将阿宝加入黑名单', true]);
});

test('muting in the own room asks, freeing doesn’t, and the card stays', async () => {
  signInAnn();
  const { state, card } = await openCard(ownRoom);
  state.doBanList();
  await answerDialog(1);
  expect([state.isMuted, told().at(-1)]).toEqual([true, '已将阿宝禁言']);
  state.doBanList();
  await wait();
  expect([state.isMuted, told().at(-1)]).toEqual([false, '已将阿宝解禁']);
  const body = { roomId: 'ann', userId: 'bob' };
  expect(asked).toEqual([
    { request: 'POST ban', body },
    { request: 'DELETE ban', body },
  ]);
  expect(card.isClosing).toBe(false);
});

test('a refusal to free a member of a group changes nothing; otherwise the group is told', async () => {
  signInAnn();
  const doBan = vi.fn();
  const { state, card } = await openCard(groupOf('g7', true, doBan));
  backendAnswers({ 'PUT member/ban': [400, { message: '没有权限' }] });
  state.doBanList();
  await wait();
  expect([told().at(-1), doBan.mock.calls, card.isClosing]).toEqual(['没有权限', [], false]);
  backendAnswers({});
  state.doBanList();
  await wait();
  expect(asked.at(-1)?.body).toEqual({ groupId: 'g7', ban: false, userId: 'bob' });
  expect([told().at(-1), doBan.mock.calls, card.isClosing]).toEqual(['已将阿宝解禁', [[false]], true]);
});

test('nobody blocks or mutes themselves', async () => {
  signInAnn();
  const { state } = await openCard(ownRoom, 'ann');
  expect([state.isOwn, state.canMute]).toEqual([true, false]);
});

test('followed on the card, followed on the home page below, counted once', async () => {
  signInAnn();
  backendAnswers({ 'GET anchor/info?id=bob': { ...BOB, name: '夜话' } });
  const home = start(new AnchorInfoPageState(AnchorEntity.create({ id: 'bob' })));
  await wait(10);
  const { state } = await openCard(null);
  state.doFollowOrDelete();
  state.doFollowOrDelete();
  await wait();
  expect(requests().filter((request) => request.endsWith('follow'))).toEqual(['POST follow']);
  for (const { isFollow, fans } of [home.anchor, state.user]) expect([isFollow, fans]).toEqual([true, 10]);
});

test('an anchor who is followed before the record comes stays followed', async () => {
  signInAnn();
  let arrive = (_record: object) => {};
  const record = new Promise((resolve) => (arrive = resolve));
  backendAnswers({ 'GET anchor/info?id=bob': record });
  const home = start(new AnchorInfoPageState(AnchorEntity.create(BOB)));
  home.doFollowOrDelete();
  await wait(10);
  arrive({ ...BOB, name: '阿宝的直播间' });
  await wait(10);
  const { name, isFollow, fans } = home.anchor;
  expect([name, isFollow, fans]).toEqual(['阿宝的直播间', true, 10]);
});

const people = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => ({ id: `${from + index}`, fans: 5 }));
const listed = (rows: object[]): [number, object[]] => [200, rows];

test('who is unfollowed stays so while the list grows, and nobody is skipped', async () => {
  signInAnn();
  backendAnswers({ 'GET follows?page=1&num=10': listed(people(0, 10)) });
  const { rows } = start(new ListPageState(FOLLOWS));
  await wait(10);
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('3', false));
  await wait(10);
  // At the backend, everybody has moved up by one.
  backendAnswers({
    'GET follows?page=1&num=10': listed(people(0, 11).filter(({ id }) => id !== '3')),
    'GET follows?page=2&num=10': listed(people(11, 15)),
    'GET follows?page=3&num=10': listed([]),
  });
  for (let pull = 0; pull < 3; pull++) await rows.loadMore();
  expect(rows.rows.map(({ id }) => id)).toEqual(people(0, 15).map(({ id }) => id));
  expect(rows.rows.filter(({ isFollow }) => !isFollow).map(({ id, fans }) => [id, fans])).toEqual([['3', 4]]);
});

test('a reminder taken away in its room leaves the list below, and comes back with it', async () => {
  signInAnn();
  const list = 'GET remind/list?page=1&num=10';
  backendAnswers({ [list]: listed(people(0, 2)) });
  const { rows } = start(new ListPageState(REMINDERS));
  await wait(10);
  const room = AnchorEntity.create({ id: '1', isRemind: true });
  const shown: unknown[] = [];
  for (const left of [1, 2]) {
    backendAnswers({ [list]: listed(people(0, left)), 'DELETE remind': '', 'POST remind': '' });
    await reminders.tap(room);
    await wait(10);
    shown.push(rows.rows.map(({ id }) => id));
  }
  expect(shown).toEqual([['0'], ['0', '1']]);
});

test('two removals at once take away the right rows', async () => {
  signInAnn();
  backendAnswers({ 'GET blacklist/list?page=1&num=10': listed(people(0, 4)) });
  const { rows } = start(new ListPageState(BLACKLIST));
  await wait(10);
  for (const id of ['1', '2']) HotEventBusUtils.fire(new OnRefreshListDataEvent('hmd', id));
  HotEventBusUtils.fire(new OnRefreshListDataEvent('zqtx', '0'));
  await wait(10);
  expect(rows.rows.map(({ id }) => id)).toEqual(['0', '3']);
});

test.each([
  ['"1"', true, 6],
  ['"-1"', false, 5],
  ['"0"', false, 5],
])('a like that is answered with %s', async (text, isGood, good) => {
  signInAnn();
  backendAnswers({ 'PUT story/good': JSON.parse(text) });
  const video = videos.take(Video.create({ id: text, good: 5 }));
  const change = likes.tap(video);
  await wait(15_000);
  await change;
  expect([video.isGood, video.good]).toEqual([isGood, good]);
});

test.each([
  ['images/face/1.jpg', 'images/face/1_500.jpg'],
  ['images/face/1.jpeg', 'images/face/1_500.jpeg'],
  ['images/face/1', 'images/face/1'],
])('%s is large as %s', (face, large) => expect(largeFace(face)).toBe(large));
