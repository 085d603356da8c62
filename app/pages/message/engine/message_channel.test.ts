import { runInAction } from 'mobx';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Constant } from '../../../constant/constant';
import { OnPrivateMessageEvent, OnRefreshTaskEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { backendAnswers } from '../../../http/backend_for_test';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import type { Connection } from '../../../platform/connection';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { serviceTime } from '../../../platform/service_time';
import { SpUtil } from '../../../platform/sp_util';
import { GroupCache } from './group_cache';
import { PrivateMessageChannel } from './message_channel';
import { MessageStore } from './message_store';
import { schema } from './message_tables';
import { MessageType } from './message_types';
import { Outbox } from './outbox';
import { serviceClock } from './service_clock';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const partner = { isGroup: false, id: '7' };
const life = new Lifetime();
let store: MessageStore;
let outbox: Outbox;
let groups: GroupCache;
let channel: PrivateMessageChannel;
let written: { id: string }[];
let told: string[];
let heard: PrivateMessage[];
let receive: (text: string) => void;

const connection: Connection = {
  say: async () => true,
  write: async (text) => {
    written.push(JSON.parse(text));
    return true;
  },
  deliver: (text) => connection.write(text),
  greetAnew: () => {},
  close: () => {},
};

beforeEach(async () => {
  await SpUtil.getInstance();
  SpUtil.putBool('messageIdsFall', false);
  [written, told, heard] = [[], [], []];
  store = new MessageStore(await openMemoryDatabase(schema), 'me');
  runInAction(() => (Constant.chatUrl = 'ws://im'));
  life.on(OnPrivateMessageEvent, ({ frame, messages }) => {
    told.push(frame);
    heard.push(...messages);
  });
  await start();
});

/** The app opens, with what it has stored. */
async function start() {
  outbox = new Outbox(store, 1000);
  await outbox.restore();
  groups = new GroupCache(store);
  channel = new PrivateMessageChannel(store, outbox, groups, (_options, take) => {
    receive = take;
    return connection;
  });
  channel.open('token');
}
function stop() {
  outbox.end();
  channel.close();
}
afterEach(() => {
  life.end();
  stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Resolves when the frame has had its effect. */
async function hear(id: string, fields: object = {}) {
  receive(JSON.stringify({ id, ...fields }));
  await new Promise((resolve) => setTimeout(resolve, 5));
}
const message = (msgId: string, more: object = {}) => ({
  msgId,
  userId: '7',
  nickname: '阿星',
  body: '在吗',
  type: 1,
  time: 5,
  ...more,
});
const shown = async () => (await store.page(partner)).messages;

function send(id: string): PrivateMessage {
  const own = PrivateMessage.create({ id, userId: '7', self: 1, type: 1, time: serviceClock.now, isChat: 0 });
  void store.addOwn(own, outbox.add(own));
  outbox.markOut(own);
  return own;
}
const answerTo = (own: PrivateMessage, msgId: string) => ({ msgId, time: outbox.secondOf(own) });

it('asks once on each connection for what was missed, and tells only of what is new', async () => {
  const missed: unknown[] = [];
  channel.onMissed = (messages) => missed.push(messages.map(({ id }) => id));
  const limits = { image: { size: 5 }, video: { size: 0 } };
  await hear('im.connect', { body: JSON.stringify(limits) });
  await hear('im.health', { time: 1 });
  await hear('im.health', { time: 2 });
  expect([Constant.imageSize, Constant.videoSize]).toEqual([5, 0]);
  expect(written.map(({ id }) => id)).toEqual(['im.unread.single', 'im.unread.many']);
  await hear('im.unread.single', { list: [{ userId: '7', count: 2 }] });
  expect(written.at(-1)).toEqual({ id: 'im.history.single', userId: '7' });
  await hear('im.history.single', { list: [{ ...message('x'), id: 'a' }, { time: 'bad' }] });
  expect(await shown()).toMatchObject([{ id: 'a', body: '在吗' }]);
  await hear('im.history.single', {
    list: [
      { ...message('x'), id: 'a' },
      { ...message('x'), id: 'b' },
    ],
  });
  expect(missed).toEqual([['a'], ['b']]);
  await hear('im.connect', { body: 'unreadable' });
  await hear('im.health', { time: 3 });
  expect(written.filter(({ id }) => id === 'im.unread.single')).toHaveLength(2);
});

it('keeps every message that comes without an id, once', async () => {
  const said = (body: string) => ({ ...message(''), body });
  for (const body of ['一', '二']) await hear('im.receive', said(body));
  await hear('im.history.single', { list: ['二', '三', '四'].map(said) });
  expect((await shown()).map(({ body }) => body)).toEqual(['一', '二', '三', '四']);
});

it('tells screens of what they show, and tasks to the tasks', async () => {
  const tasks: number[] = [];
  life.on(OnRefreshTaskEvent, ({ type }) => tasks.push(type));
  await hear('im.receive', message('a'));
  await hear('im.receive', message('b', { type: 401 }));
  await hear('im.receive', message('c', { type: 230 }));
  await hear('im.receive', message('d', { type: 100 }));
  await hear('im.receive', message('d', { type: 100 }));
  await hear('im.unknown');
  receive('no JSON');
  expect([told, tasks]).toEqual([['im.receive', 'im.receive'], [401]]);
  await hear('im.recall.single', { msgId: 'a', userId: '7', nickname: '阿星', time: 5, type: 'push' });
  expect(await shown()).toMatchObject([{ id: 'a', type: 777, body: null }]);
});

it('lets nothing bring back a group that has ended, until somebody invites again', async () => {
  backendAnswers({}, [400, { message: '忙' }]);
  const said = (msgId: string, type = 1) => message(msgId, { roomId: 'g', type });
  const stored = async () => (await store.newestOfEach()).map(({ id }) => id);
  await hear('im.receive', said('a'));
  await hear('im.receive', said('b', 207));
  await hear('im.history.many', { list: [{ ...said(''), id: 'c' }] });
  await hear('im.recall.many', said('d'));
  await hear('im.receive', said('e'));
  expect(await stored()).toEqual([]);
  await hear('im.receive', said('f', 208));
  await hear('im.receive', said('g'));
  expect(await stored()).toEqual(['g']);
});

it('goes by the latest that happened to the user in a group, also when what was missed is told after it', async () => {
  backendAnswers({ 'GET group': { id: 'back', name: '群' } }, [400, { message: '忙' }]);
  const event = (time: number, type = 1) => message(`${time}`, { roomId: 'back', type, time });
  const missed = (time: number, type = 1) => ({ ...event(time, type), id: `${time}` });
  const stored = async () => (await store.newestOfEach()).map(({ id }) => id);
  await groups.save(Group.create({ id: 'back', name: '群' }));
  for (const live of [event(13, 208), event(14)]) await hear('im.receive', live);
  await hear('im.receive', event(12, 207));
  await hear('im.history.many', { list: [missed(11), missed(12, 207)] });
  expect([groups.find('back')?.name, await stored()]).toEqual(['群', ['14']]);
  expect(told.filter((id) => id === 'im.receive')).toHaveLength(2);

  await hear('im.receive', event(16, 207));
  await hear('im.receive', event(15, 208));
  expect([groups.hasEnded('back'), await stored()]).toEqual([true, []]);
});

it.each([
  ['the newest first', ['102', '101', '100'], ['100', '101', '102']],
  ['the oldest first', ['99', '100', '101'], ['99', '100', '101']],
])('keeps the order of one second from a history that tells %s', async (_name, ids, order) => {
  await hear('im.history.single', { list: ids.map((id) => ({ ...message(''), id })) });
  expect((await shown()).map(({ id }) => id)).toEqual(order);
});

it('takes random ids that fall while the time goes on for no order', async () => {
  const [missed, next] = [message('f', { time: 5 }), message('a', { time: 15 })];
  await hear('im.receive', next);
  await hear('im.history.single', { list: [missed, next].map((each) => ({ ...each, id: each.msgId })) });
  expect((await shown()).map(({ id, time }) => [id, time])).toEqual([
    ['f', 5],
    ['a', 15],
  ]);
});

it('takes nothing from another phone for a file of its own', async () => {
  const body = JSON.stringify({ url: 'a.jpg', localFile: true, localUrl: '/x', rate: 0.5 });
  await hear('im.receive', message('a', { type: 2, body }));
  const [{ body: stored }] = await shown();
  expect(JSON.parse(String(stored))).toMatchObject({
    url: 'a.jpg',
    localFile: null,
    localUrl: null,
    rate: null,
  });
});

it('gives each confirmation to its own message, in whatever order they come, and a repeated one to none', async () => {
  const [one, two, three] = [send('t1'), send('t2'), send('t3')];
  const answers = [answerTo(one, 's1'), answerTo(two, 's2'), answerTo(three, 's3')];
  await hear('im.confirm', answers[2]);
  await hear('im.confirm', answers[0]);
  // The second is free again.
  const four = send('t4');
  await hear('im.confirm', answers[0]);
  expect([one.id, two.id, three.id, four.id]).toEqual(['s1', 't2', 's3', 't4']);
  await hear('im.confirm', answers[1]);
  await hear('im.confirm', answerTo(four, 's4'));
  // In the order in which the service has named them.
  expect((await shown()).map(({ id, isChat }) => [id, isChat])).toEqual([
    ['s3', null],
    ['s1', null],
    ['s2', null],
    ['s4', null],
  ]);
});

it('marks what nobody answered as failed, until the answer comes after all', async () => {
  vi.useFakeTimers();
  const own = send('t1');
  const answer = answerTo(own, 's1');
  const confirmed = outbox.isConfirmed(own);
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  expect([own.isChat, await confirmed]).toEqual([4, false]);
  expect((await shown())[0].isChat).toBe(4);
  await hear('im.confirm', answer);
  expect([own.id, own.isChat]).toEqual(['s1', null]);
});

/** The service's clock, by which the phone's is wrong by so many seconds. */
it.each([0, 5, -30, 3600])(
  'puts own messages among the others’ as the service did, %i s off',
  async (wrong) => {
    const service = () => Math.floor(Date.now() / 1000) - wrong;
    await hear('im.connect', { body: '{}' });
    await hear('im.health', { time: Date.now() - wrong * 1000 });
    const question = send('t1');
    await hear('im.receive', message('100', { time: service() }));
    await hear('im.confirm', answerTo(question, '101'));
    const again = send('t2');
    await hear('im.confirm', answerTo(again, '102'));
    await hear('im.receive', message('103', { time: service() }));
    expect((await shown()).map(({ id }) => id)).toEqual(['100', '101', '102', '103']);
    expect(Math.abs((question.time ?? 0) - service())).toBeLessThan(2);
  },
);

it('marks own messages that a partner refuses, never the partner’s', async () => {
  const [one, two] = [send('t1'), send('t2')];
  await hear('im.receive', message('a', { time: 9 }));
  await hear('im.black');
  await hear('im.chat');
  expect([one.isChat, two.isChat]).toEqual([1, 2]);
  expect((await shown()).map(({ isChat }) => isChat)).toEqual([null, 1, 2]);
  // What comes now was said to the user's other phone.
  two.time = 5;
  await hear('im.black');
  expect([one.isChat, two.isChat]).toEqual([1, 2]);
});

it('takes a refusal for the message that it means, whatever was lost or is still on its way', async () => {
  const [lost, cutOff] = [send('t1'), send('t2')];
  outbox.fail(lost, true);
  await hear('im.connect', { body: '{}' });
  // A file may take its time, and was sent to somebody else.
  const [file, refused] = [send('t3'), send('t4')];
  const answer = answerTo(file, 's3');
  await hear('im.black');
  expect([lost, cutOff, file, refused].map(({ isChat }) => isChat)).toEqual([4, 0, 1, 0]);
  await hear('im.confirm', answer);
  expect([lost, cutOff, file, refused].map(({ isChat }) => isChat)).toEqual([4, 0, null, 1]);
  outbox.markTaken(refused);
  expect(refused.isChat).toBe(1);
});

it('puts what was missed before own messages that were said after it', async () => {
  const own = send('t1');
  await hear('im.confirm', answerTo(own, '200'));
  const time = (own.time ?? 0) + 1;
  await hear('im.history.single', { list: [{ ...message(''), id: '100', time }] });
  expect([own.time, (await shown()).map(({ id }) => id)]).toEqual([time, ['100', '200']]);
});

it.each([
  ['grow', ['100', '101', '102', '103', '104', '105']],
  ['get longer', ['98', '99', '100', '101', '102', '103']],
  ['are random', ['f', 'a', 'd', 'b', 'e', 'c']],
])('keeps questions and answers in turn where ids %s', async (_name, ids) => {
  const now = Math.floor(Date.now() / 1000);
  const said = (id: string | undefined, time: number) => message(id ?? '', { body: id, time });
  await hear('im.connect', { body: '{}' });
  await hear('im.health', { time: 1 });
  await hear('im.receive', said(ids[0], now));
  const first = send('t1');
  await hear('im.confirm', { ...answerTo(first, ids[1]!) });
  await hear('im.receive', said(ids[2], now));
  const second = send('t2');
  await hear('im.confirm', { ...answerTo(second, ids[3]!) });
  await hear('im.receive', said(ids[4], now + 1));
  // Missed, some time later.
  await hear('im.connect', { body: '{}' });
  await hear('im.history.single', { list: [{ ...said('', now + 8), id: ids[5] }] });
  expect((await shown()).map(({ id }) => id)).toEqual(ids);
  expect(second.time).toBeLessThan(now + 3);
});

describe.each([
  ['grow', ['1', '2', '3', '4', '5', '6', '7', '8']],
  ['are random', ['f', 'a', 'd', 'b', 'e', 'c', 'h', 'g']],
])('where the service tells the time of the sender’s phone, and ids %s', (_name, ids) => {
  const now = () => Math.floor(Date.now() / 1000);
  const connect = async () => {
    await hear('im.connect', { body: '{}' });
    await hear('im.health', { time: Date.now() });
    for (const kind of ['single', 'many']) await hear(`im.unread.${kind}`, { list: [] });
  };

  it.each([-480, -5, 0, 30, 86_400, null])('answers stand below their questions, %s s off', async (error) => {
    const next = ids.values();
    const nextId = () => next.next().value ?? '';
    const ask = async () => {
      const id = nextId();
      await hear('im.confirm', answerTo(send(`t${id}`), id));
    };
    const said = () => message(nextId(), { time: error === null ? null : now() + error });
    const answer = () => hear('im.receive', said());
    await connect();
    for (const say of [ask, answer, ask, answer, ask]) await say();
    // Missed, and told to the next run of the app.
    stop();
    const missed = said();
    await start();
    await connect();
    await hear('im.history.single', { list: [{ ...missed, id: missed.msgId }] });
    await ask();
    stop();
    await start();
    await connect();
    await answer();

    const messages = await shown();
    expect(messages.map(({ id }) => id)).toEqual(ids);
    expect(messages.at(-1)?.time).toBeLessThan(now() + 3);
    // The screens have heard of the same times.
    const times = new Map(messages.map(({ id, time }) => [id, time]));
    expect(heard.map(({ time }) => time)).toEqual(heard.map(({ id }) => times.get(id)));
  });

  it('who speaks last comes first in the list', async () => {
    await connect();
    await hear('im.receive', message(ids[0]!, { time: now() }));
    await hear('im.receive', message(ids[1]!, { userId: '8', time: now() - 300 }));
    expect((await store.newestOfEach()).map(({ userId }) => userId)).toEqual(['8', '7']);
  });
});

it.each([-600, 600])(
  'keeps turns and times when the phone’s clock is set by %s s meanwhile',
  async (change) => {
    const now = Math.floor(Date.now() / 1000);
    await hear('im.connect', { body: '{}' });
    // At a second's beginning, so that none begins meanwhile.
    await hear('im.health', { time: now * 1000 });
    await hear('im.receive', message('1', { time: now }));
    const phone = vi.spyOn(Date, 'now').mockReturnValue((now + change) * 1000);
    await hear('im.confirm', answerTo(send('t'), '2'));
    await hear('im.receive', message('3', { time: now }));
    phone.mockRestore();
    expect((await shown()).map(({ id, time }) => [id, time])).toEqual(['1', '2', '3'].map((id) => [id, now]));
  },
);

it.each([
  ['had told nothing yet', ['missed', 'told'], []],
  ['had still to tell it', ['missed', 'told'], [['im.unread.single', [{ userId: '7', count: 1 }]]]],
  [
    'had told that there was nothing',
    ['told', 'missed'],
    ['single', 'many'].map((kind) => [`im.unread.${kind}`]),
  ],
  ['said nothing of it for seconds', ['told', 'missed'], [['im.health']]],
])('puts what was missed in its place after a connection that %s', async (_name, order, frames) => {
  SpUtil.putBool('messageIdsFall', true);
  const now = Math.floor(Date.now() / 1000);
  await hear('im.connect', { body: '{}' });
  await hear('im.health', { time: 1 });
  for (const [id, list = []] of frames) await hear(String(id), { list });
  await hear('im.receive', message('told', { time: now }));
  stop();
  await start();
  await hear('im.connect', { body: '{}' });
  await hear('im.history.single', { list: [{ ...message('', { time: now - 60 }), id: 'missed' }] });
  expect((await shown()).map(({ id }) => id)).toEqual(order);
});

it('puts an own message where the service did, also when the answer comes after the connection was replaced', async () => {
  const now = Date.now();
  const [phone, page] = [vi.spyOn(Date, 'now'), vi.spyOn(performance, 'now')];
  const start = performance.now();
  const pass = (seconds: number) => {
    phone.mockReturnValue(now + seconds * 1000);
    page.mockReturnValue(start + seconds * 1000);
  };
  pass(0);
  await hear('im.connect', { body: '{}' });
  await hear('im.health', { time: now });
  const own = send('t');
  pass(10);
  await hear('im.receive', message('1', { time: Math.floor(now / 1000) + 9 }));
  await hear('im.connect', { body: '{}' });
  await hear('im.confirm', answerTo(own, '2'));
  expect((await shown()).map(({ id }) => id)).toEqual(['1', '2']);
});

it('puts new lines below one whose time is still to come', async () => {
  const now = Math.floor(Date.now() / 1000);
  // By an earlier release, whose partner's clock was ahead.
  await store.addReceived([PrivateMessage.create({ id: '1', userId: '7', type: 1, time: now + 600 })]);
  stop();
  await start();
  await hear('im.receive', message('2', { time: now }));
  expect((await shown()).map(({ id }) => id)).toEqual(['1', '2']);
});

it.each([
  ['is slow', 600],
  ['has just been set back', 0],
])('keeps the right time on a phone that %s, whose message service tells none', async (_name, slow) => {
  const now = Math.floor(Date.now() / 1000);
  SpUtil.putInt('clockOffset', 0);
  const phone = vi.spyOn(Date, 'now').mockReturnValue((now - slow) * 1000);
  // What other tests have told lies long ago.
  vi.spyOn(performance, 'now').mockReturnValue(-1e6);
  serviceTime.hear(new Date(now * 1000).toUTCString());
  phone.mockReturnValue((now - 600) * 1000);
  await hear('im.connect', { body: '{}' });
  await hear('im.health', { time: 1 });
  await hear('im.receive', message('1', { time: now }));
  vi.restoreAllMocks();
  serviceTime.hear(new Date().toUTCString());
  expect((await shown())[0]?.time).toBe(now);
});

it('learns from a history whether ids grow, whatever the clocks of those who wrote it', async () => {
  backendAnswers({}, [400, { message: '忙' }]);
  const tell = (...lines: [id: string, time: number][]) =>
    hear('im.history.many', {
      list: lines.map(([id, time]) => ({ ...message('', { roomId: 'c', time }), id })),
    });
  await tell(['1', 100], ['2', 50], ['3', 101]);
  await tell(['6', 203], ['5', 150], ['4', 201]);
  expect(SpUtil.getBool('messageIdsFall')).toBe(false);
  await tell(['8', 300], ['7', 301], ['9', 302]);
  expect(SpUtil.getBool('messageIdsFall')).toBe(true);
});

it('keeps no chat with nobody', async () => {
  await hear('im.receive', message('a', { userId: null }));
  await hear('im.history.single', { list: [{ ...message('', { userId: '' }), id: 'b' }] });
  await hear('im.receive', message('c', { userId: null, type: MessageType.SYSTEM }));
  await hear('im.recall.single', { msgId: 'd', time: 5 });
  expect([await store.newestOfEach(), await store.unread()]).toEqual([[], []]);
  expect((await store.latestSystemNotice())?.id).toBe('c');
});

it('takes from a history what changed meanwhile, and counts what the service says is unread', async () => {
  backendAnswers({}, [400, { message: '忙' }]);
  for (const counter of ['fansCount', 'systemCount']) SpUtil.putInt(counter, 0);
  const group = Group.create({ id: 'g', name: '旧', ban: 'false' });
  await groups.save(group);
  let missed: (string | null)[] = [];
  channel.onMissed = (messages) => (missed = messages.map(({ id }) => id));
  await hear('im.receive', message('1', { time: 1 }));

  const old = [2, 3, 4, 5].map((time) => ({ ...message('', { time }), id: `${time}` }));
  await hear('im.unread.single', { list: [{ userId: '7', count: 2 }] });
  // Newest first, for once.
  const recalled = { ...message('', { type: 777, time: 1 }), id: '1' };
  await hear('im.history.single', { list: [...old, recalled].toReversed() });
  expect([missed, (await shown()).map(({ type }) => type)]).toEqual([
    ['4', '5'],
    [777, 1, 1, 1, 1],
  ]);
  const follower = { ...message('', { userId: '8', type: MessageType.FOLLOWER }), id: 'f' };
  await hear('im.history.single', { list: [follower] });
  await hear('im.history.single', { list: [follower] });
  expect(SpUtil.getInt('fansCount')).toBe(1);

  const event = (type: number, body: string | null = null) => ({
    ...message('', { roomId: 'g', type, body }),
    id: `${type}`,
  });
  await hear('im.unread.many', { list: [{ roomId: 'g', count: 1 }] });
  const said = { ...event(MessageType.TEXT), id: 'said' };
  await hear('im.history.many', { list: [said, event(209, '新'), event(203), event(401)] });
  expect([missed, groups.find('g')?.name, groups.find('g')?.ban]).toEqual([['said'], '新', true]);
  // The user was brought back after that.
  await hear('im.history.many', { list: [event(207), event(208)] });
  expect(groups.find('g')).toBeDefined();
  await hear('im.history.many', { list: [event(208), event(207)] });
  expect([groups.find('g'), await store.latest({ isGroup: true, id: 'g' })]).toEqual([undefined, null]);
});

it('knows own lines that a service tells once more', async () => {
  backendAnswers({}, [400, { message: '忙' }]);
  const inGroup = { roomId: 'h', userId: 'me', body: '大家好' };
  const own = PrivateMessage.create({ ...inGroup, id: 't1', self: 1, type: 1, time: 5, isChat: 0 });
  const answer = { msgId: 'x', time: outbox.add(own) };
  await store.addOwn(own, answer.time);
  outbox.markOut(own);
  await hear('im.receive', message('x', inGroup));
  await hear('im.confirm', answer);
  await hear('im.history.many', { list: [{ ...message('', inGroup), id: 'x' }] });
  // To a partner that it doesn't name.
  await hear('im.receive', message('y', { userId: 'me' }));
  expect([own.id, own.isChat, told]).toEqual(['x', null, ['im.confirm', 'im.history.many']]);
  expect((await store.newestOfEach()).map(({ id }) => id)).toEqual(['x']);
  // The user's other phone.
  await hear('im.receive', message('z', inGroup));
  expect(told.at(-1)).toBe('im.receive');

  // Said before, in an earlier run; the same words are on their way once more.
  await store.addReceived([PrivateMessage.create({ ...inGroup, id: 'old', type: 1, time: 1 })]);
  const again = PrivateMessage.create({ ...own, id: 't2', self: 1, isChat: 0 });
  await store.addOwn(again, outbox.add(again));
  outbox.markOut(again);
  await hear('im.history.many', { list: [{ ...message('', inGroup), id: 'old', time: 1 }] });
  expect([again.id, again.isChat]).toEqual(['t2', 0]);
});

it('never brings back what the user has deleted, or believes what no message says', async () => {
  await hear('im.receive', message('a', { self: 1, isChat: 4, mute: 'no', version: 2 }));
  expect(await shown()).toMatchObject([{ self: null, isChat: null }]);
  await hear('im.receive', message('b'));
  await store.delete('a');
  await store.deleteConversation(partner);
  await hear('im.receive', message('a'));
  await hear('im.history.single', { list: [{ ...message(''), id: 'b' }] });
  await hear('im.recall.single', { msgId: 'b', userId: '7', nickname: '阿星', time: 5 });
  expect([await shown(), await store.newestOfEach()]).toEqual([[], []]);
});

it('takes a number that only changes for no time of day', async () => {
  const before = serviceClock.now;
  await hear('im.connect', { body: '{}', time: 'now' });
  for (const time of [1, 2, 1e15]) await hear('im.health', { time });
  expect(serviceClock.now - before).toBeLessThan(2);
});

it('never takes a late answer to an earlier run’s message for one to a new message', async () => {
  const lost = send('t1');
  const late = answerTo(lost, 's1');
  outbox.fail(lost, true);
  const restarted = new Outbox(store);
  await restarted.restore();
  const fresh = PrivateMessage.create({ id: 't2', userId: '7', self: 1, type: 1, time: 5, isChat: 0 });
  restarted.add(fresh);
  restarted.confirm('s1', late.time ?? 0);
  restarted.end();
  expect([fresh.id, restarted.find('t1')?.id]).toEqual(['t2', 's1']);
});

it('goes on waiting for the messages of an earlier run, but not for those confirmed then', async () => {
  const [one, two] = [send('t1'), send('t2')];
  const answers = [answerTo(one, 's1'), answerTo(two, 's2')] as const;
  await hear('im.confirm', answers[0]);
  const restarted = new Outbox(store);
  await restarted.restore();
  restarted.confirm('s1', answers[0].time ?? 0);
  expect(restarted.find('t2')?.isChat).toBe(0);
  restarted.confirm('s2', answers[1].time ?? 0);
  restarted.end();
  expect((await shown()).map(({ id }) => id)).toEqual(['s1', 's2']);
});

it('counts no follower for the next user of the phone', async () => {
  SpUtil.putInt('fansCount', 0);
  receive(JSON.stringify({ id: 'im.receive', ...message('a', { type: MessageType.FOLLOWER }) }));
  channel.close();
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(SpUtil.getInt('fansCount')).toBe(0);
});

it.each([
  ['told', (end: object) => hear('im.receive', { ...end, msgId: 'end' })],
  ['missed', (end: object) => hear('im.history.single', { list: [{ ...end, id: 'end' }] })],
])('an end that is %s without its group ends no chat, nor does one of an earlier run', async (_, tell) => {
  const said = async () => (await store.newestOfEach()).map(({ id }) => id);
  await hear('im.receive', message('a', { time: 1 }));
  for (const roomId of [undefined, null, '', 'null']) {
    for (const type of [MessageType.DISSOLVED, MessageType.REMOVED]) {
      await tell({ userId: '7', type, time: 2, roomId });
      expect([told.filter((id) => id === 'im.receive').length, await said()]).toEqual([1, ['a']]);
    }
  }
  SpUtil.putStringList('endedGroups me', ['', 'null']);
  for (const [id, roomId] of Object.entries({ b: null, c: '', d: 'null' })) {
    await hear('im.receive', message(id, { time: 3, roomId }));
    expect(await said()).toEqual([id]);
  }
});

it('counts what comes together with storing it, and once', async () => {
  const counts = async () => (await store.unread()).map(({ userId, count }) => [userId, count]);
  for (const id of ['a', 'b', 'b']) receive(JSON.stringify({ id: 'im.receive', ...message(id) }));
  await hear('im.receive', message('c', { userId: '8', type: MessageType.FOLLOWER }));
  await hear('im.receive', message('d', { userId: 'me' }));
  expect(await counts()).toEqual([['7', 2]]);
  await hear('im.unread.single', { list: [{ userId: '7', count: 1 }] });
  await hear('im.history.single', { list: ['a', 'e', 'f'].map((id) => ({ ...message(''), id })) });
  expect(await counts()).toEqual([['7', 3]]);
});
