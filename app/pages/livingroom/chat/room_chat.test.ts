// The room's chat against a real socket server, with a clock that the test moves.
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { setImmediate as turn } from 'node:timers/promises';
import { autorun, observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { Constant } from '../../../constant/constant';
import { AnchorEntity } from '../../../model/anchor_entity';
import { UserInfo } from '../../../model/user_info';
import { SpUtil } from '../../../platform/sp_util';
import { signedIn } from '../../../http/signed_in';
import { RoomChat, type RoomNews } from './room_chat';

type Frame = { id: string } & Record<string, unknown>;

class StandIn {
  readonly server = new WebSocketServer({ port: 0, handleProtocols: ([offered]) => offered ?? false });
  readonly connections: { socket: WebSocket; path: string; room: string; heard: Frame[] }[] = [];
  isSilent = false;
  private time = 0;

  constructor() {
    this.server.on('connection', (socket, { url = '' }) => {
      const heard: Frame[] = [];
      this.connections.push({ socket, path: url, room: socket.protocol, heard });
      socket.on('message', (data) => {
        const frame: Frame = JSON.parse(String(data));
        heard.push(frame);
        if (frame.id === 'im.health' && !this.isSilent) this.say({ id: 'im.health', time: ++this.time });
      });
      if (!this.isSilent) this.say({ id: 'im.connect', uid: `c${this.connections.length}` });
    });
  }

  get last() {
    const connection = this.connections.at(-1);
    if (!connection) throw new Error('nobody has connected');
    return connection;
  }

  say(...frames: object[]) {
    for (const frame of frames) this.last.socket.send(JSON.stringify(frame));
  }

  ids() {
    return this.last.heard.map((frame) => frame.id);
  }
}

/** As in browsers, a socket may be closed at any time. */
class BrowserSocket extends WebSocket {
  static last: WebSocket;

  constructor(address: string, protocol: string) {
    super(address, protocol);
    this.on('error', () => {});
    BrowserSocket.last = this;
  }
}

let service: StandIn;
let chat: RoomChat;
let room: AnchorEntity;
let news: RoomNews[];

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date'] });
  service = new StandIn();
  await once(service.server, 'listening');
  const { port } = service.server.address() as AddressInfo;
  const host = `127.0.0.1:${port}`;
  vi.stubGlobal('WebSocket', BrowserSocket);
  vi.stubGlobal('location', { protocol: 'http:', host, origin: `http://${host}` });
  await SpUtil.getInstance();
  runInAction(() => (Constant.imUrl = host));
  signIn('u1');
  room = observable(AnchorEntity.create({ id: 'room1', chatState: true }));
  news = [];
  chat = new RoomChat(room, { tell: (each) => news.push(each) });
});

afterEach(async () => {
  chat.close();
  for (const { socket } of service.connections) socket.terminate();
  service.server.close();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function signIn(id: string) {
  signedIn.save(UserInfo.create(id ? { id, token: `token of ${id}`, username: `name of ${id}` } : {}));
}

/** Waits for the network, which the test's clock doesn't move. */
async function until(holds: () => boolean) {
  for (let turns = 0; turns < 5000; turns++) {
    if (holds()) return;
    await turn();
  }
  throw new Error('it never came about');
}

async function open() {
  chat.open();
  await until(() => service.connections.length === 1 && service.ids().includes('im.health'));
  await settle();
}

/** Until the client has taken what was said so far. */
async function settle() {
  service.say({ id: 'im.receive', type: 10 });
  const before = news.length;
  await until(() => news.length > before);
}

const texts = () => chat.mListMessages.map(({ message }) => message.content);
const isConnected = () => BrowserSocket.last.readyState === WebSocket.OPEN;
const tick = () => vi.advanceTimersByTime(3000);

/** However long the chat waits before it tries. */
async function reconnect() {
  const { length } = service.connections;
  while (service.connections.length === length) {
    tick();
    for (let turns = 0; turns < 50; turns++) await turn();
  }
  await until(isConnected);
}

test('opens with check, list and health, in the room that it is for', async () => {
  await open();
  expect(service.last.room).toBe('room1');
  expect(service.last.heard.map(({ id, token }) => [id, token])).toEqual([
    ['im.check', 'token of u1'],
    ['im.user.list', undefined],
    ['im.health', undefined],
  ]);
});

test('keeps a connection that answers, and replaces silent ones', async () => {
  await open();
  for (let ticks = 0; ticks < 5; ticks++) {
    const heard = service.last.heard.length;
    tick();
    await until(() => service.last.heard.length > heard);
    await settle();
  }
  expect(service.connections).toHaveLength(1);

  service.isSilent = true;
  for (let replaced = 2; replaced < 5; replaced++) await reconnect();
  service.isSilent = false;
  await reconnect();
  await until(() => service.ids().length === 3);
  expect(service.ids()).toEqual(['im.check', 'im.user.list', 'im.health']);
});

test('leaves neither timer nor socket', async () => {
  await open();
  service.say({ id: 'im.receive', type: 2, content: '{"giftId":1}', uid: 'c1' });
  await settle();
  chat.close();
  await until(() => service.last.socket.readyState === WebSocket.CLOSED);
  await turn();
  expect(vi.getTimerCount()).toBe(0);
  expect(service.ids().at(-1)).toBe('im.disconnect');
});

test('a line typed without a connection goes out after the next opening', async () => {
  service.isSilent = true;
  chat.open();
  chat.say('一');
  await until(() => service.connections.length === 1 && isConnected());
  chat.say('二');
  service.isSilent = false;
  await reconnect();
  await until(() => service.ids().length >= 5);
  expect(service.last.heard.slice(3, 5).map(({ content }) => content)).toEqual(['一', '二']);
  expect(service.connections[0]?.heard).toEqual([]);
  await settle();
  // The room's first lines come before those, once.
  expect(texts().slice(0, 4)).toEqual(['欢迎来到直播间', '', '一', '二']);
});

test.each(['', 'chat.test'])(
  'from the address "%s", it moves to that of a late configuration',
  async (first) => {
    const onReconnected = vi.fn();
    const { imUrl } = Constant;
    const isGreeted = (at: string) =>
      service.connections.at(-1)?.path.includes(at) === true && service.ids().includes('im.health');
    runInAction(() => (Constant.imUrl = first));
    chat = new RoomChat(room, { tell: (each) => news.push(each), onReconnected });
    chat.open();
    if (first) await until(() => isGreeted(first));
    else chat.say('有人吗');
    runInAction(() => (Constant.imUrl = imUrl));
    await until(() => isGreeted(imUrl));
    if (first) chat.say('有人吗');
    // The one before is heard to its end.
    tick();
    await until(() => service.last.heard.some(({ content }) => content === '有人吗'));
    expect([service.connections.length, onReconnected.mock.calls.length]).toEqual([first ? 2 : 1, 1]);
  },
);

test('a line said into a dead connection comes back to who wrote it', async () => {
  const lost: string[] = [];
  chat = new RoomChat(room, { tell: (each) => news.push(each), onLost: (line) => lost.push(line) });
  await open();
  chat.say('听得见');
  await until(() => service.last.heard.some(({ content }) => content === '听得见'));
  await settle();
  service.isSilent = true;
  chat.say('听不见');
  for (let ticks = 0; ticks < 3; ticks++) {
    tick();
    await turn();
  }
  await until(() => lost.length > 0);
  expect(lost).toEqual(['听不见']);
  // Who leaves at once isn't told.
  chat.say('再见');
  chat.close();
  await turn();
  expect(lost).toEqual(['听不见']);
});

test('two rounds of ten lines, the connection cut after each: heard once, in order, none lost', async () => {
  const lines = Array.from({ length: 20 }, (_, i) => `第${i + 1}句`);
  const heard = () =>
    service.connections.flatMap((each) => each.heard.flatMap(({ content }) => content ?? []));
  await open();
  for (const round of [lines.slice(0, 10), lines.slice(10)]) {
    round.forEach((line) => chat.say(line));
    const before = service.connections.length;
    await until(() => heard().length === lines.indexOf(round[9] ?? '') + 1);
    service.last.socket.terminate();
    await until(() => BrowserSocket.last.readyState === WebSocket.CLOSED);
    tick();
    await until(() => service.connections.length > before && service.ids().includes('im.health'));
    await settle();
  }
  expect(heard()).toEqual(lines);
});

test('tells the service who has signed in or out, and forgets the mute of who went', async () => {
  await open();
  service.say({ id: 'im.ban', userid: 'u1' }, { id: 'im.ban', userid: 'u2' });
  await settle();
  expect(chat.isBan).toBe(true);
  signIn('u2');
  chat.changeUser();
  expect(chat.isBan).toBe(false);
  await until(() => service.connections.length === 2 && service.ids().length === 3);
  expect(service.last.heard[0]?.token).toBe('token of u2');
  signIn('');
  chat.changeUser();
  await until(() => service.connections.length === 3 && service.ids().length === 2);
  expect(service.ids()).toEqual(['im.user.list', 'im.health']);
  expect(signedIn.id).toBe('');
});

test('knows the members, also after a reconnection', async () => {
  const ann = { uid: 'a', userid: 'ann', username: 'Ann' };
  const bob = { uid: 'b', userid: 'bob', username: 'Bob' };
  await open();
  service.say({ id: 'im.receive', type: 1, content: '早', uid: 'a' });
  service.say({ id: 'im.receive', type: 1, content: '早啊', uid: 'gone' });
  service.say({ id: 'im.user.list', data: [ann, { uid: 'x' }] }, { id: 'im.new', uid: 'b' });
  service.say({ id: 'im.join', ...bob }, { id: 'im.join', ...bob, uid: 'b2' }, { id: 'im.leave', uid: 'a' });
  // A second list of the same connection is late.
  service.say({ id: 'im.user.list', data: [ann] });
  await settle();
  expect(chat.mListUsers.map(({ uid }) => uid)).toEqual(['x', 'b', 'b2']);
  expect(chat.mListDistinctUsers.map(({ uid }) => uid)).toEqual(['b2']);

  expect(chat.mListMessages.map(({ message }) => message.username)).toContain('Ann');
  // A line that got its name late is still the same.
  const ids = chat.mListMessages.map(({ id }) => id);
  expect(ids).toEqual(ids.toSorted((a, b) => a - b));

  service.last.socket.terminate();
  await reconnect();
  await until(() => service.ids().length > 0);
  service.say({ id: 'im.user.list', data: [ann] }, { id: 'im.receive', type: 1, content: '嗨', uid: 'a' });
  await settle();
  expect(chat.mListUsers.map(({ uid }) => uid)).toEqual(['a']);
  expect(chat.mListMessages.at(-2)?.message).toMatchObject({ content: '嗨', username: 'Ann', userid: 'ann' });
});

test('names a follower who has only just come, also while the members are on the screen', async () => {
  await open();
  const endDrawing = autorun(() => chat.mListUsers.length);
  const join = (userid: string) => ({ id: 'im.join', uid: userid, userid, username: userid });
  service.say(join('ann'), join('bob'), { id: 'im.receive', type: 3, body: '{"userid":"bob"}' });
  await settle();
  endDrawing();
  expect(texts()).toContain('bob 关注了主播');
});

test('ignores what it cannot read, and goes on', async () => {
  await open();
  const before = texts().length;
  service.last.socket.send('not json');
  service.say(
    { id: 'im.receive', type: '8' },
    { id: 'im.receive', type: 1, content: 5 },
    { id: 'im.receive', type: 3, body: 'not json' },
    { id: 'im.history.message' },
    { id: 'toString' },
  );
  service.say({ id: 'im.receive', type: 1, content: '好球', uid: 'gone' });
  await settle();
  expect(texts().slice(before, -1)).toEqual(['好球']);
});

test('shows gifts for 3 s after the latest, however much is said meanwhile', async () => {
  await open();
  const gift = { id: 'im.receive', type: 2, content: '{"giftId":1,"giftName":"奖杯","giftCount":2}' };
  service.say(gift, { ...gift, content: 'broken' });
  await settle();
  expect(chat.mListGiftMessages).toHaveLength(1);
  vi.advanceTimersByTime(2000);
  service.say(gift);
  await settle();
  vi.advanceTimersByTime(2000);
  service.say({ id: 'im.receive', type: 1, content: '好球' });
  await settle();
  expect(chat.mListGiftMessages).toHaveLength(2);
  const latest = chat.mListGiftMessages.at(-1)?.id;
  vi.advanceTimersByTime(1000);
  expect(chat.mListGiftMessages).toHaveLength(0);
  // The ranking asks some seconds later whether there was another one.
  expect(chat.latestGift).toBe(latest);
  service.say(...Array.from({ length: 50 }, () => gift));
  await settle();
  expect(chat.mListGiftMessages).toHaveLength(10);
});

test('mutes and unmutes the room', async () => {
  await open();
  service.say({ id: 'im.receive', type: 13 });
  await settle();
  expect(room.chatState).toBe(false);
  service.say({ id: 'im.receive', type: 14 });
  await settle();
  expect(room.chatState).toBe(true);
  expect(texts()).toContain('主播已开启本场直播禁言');
  expect(texts()).toContain('主播已解除本场直播禁言');
});

test('keeps the newest 10,000 lines', async () => {
  await open();
  for (let line = 1; line <= 12_000; line++) chat.say(String(line));
  const kept = texts();
  expect(kept.at(-1)).toBe('12000');
  expect(kept.length).toBeGreaterThanOrEqual(10_000);
  expect(kept.length).toBeLessThan(11_000);
});

test('an anchor can read of every gift, however much was said since', async () => {
  Object.assign(room, { notice: '<p>欢迎</p>', chatState: false });
  chat = new RoomChat(room, { tell: (each) => news.push(each), isAnchor: true });
  await open();
  expect(texts().slice(0, 2)).toEqual(['直播已开始', '主播已开启本场直播禁言']);
  const gift = (giftId: number) => ({ id: 'im.receive', type: 2, content: `{"giftId":${giftId}}`, uid: 'a' });
  service.say(gift(1), { id: 'im.user.list', data: [{ uid: 'a', userid: 'ann', username: 'Ann' }] }, gift(2));
  await settle();
  vi.advanceTimersByTime(2000);
  service.say({ id: 'im.receive', type: 1, content: '好球' });
  await settle();
  vi.advanceTimersByTime(2000);
  expect(chat.mListGiftMessages).toHaveLength(2);
  for (let line = 1; line <= 12_000; line++) chat.say(String(line));
  expect(chat.giftRecord.map(({ content, username }) => [content, username])).toEqual([
    ['{"giftId":2}', 'Ann'],
    ['{"giftId":1}', 'Ann'],
  ]);
});
