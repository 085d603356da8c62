// What callers are told of their lines, and how long a slow network may take.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { KeepAlive } from './keep_alive';

/** A socket whose events the test fires. */
class FakeSocket extends EventTarget {
  static readonly CONNECTING = 0;
  static readonly OPEN = 1;
  static all: FakeSocket[] = [];
  readyState = FakeSocket.CONNECTING;
  readonly sent: string[] = [];

  constructor() {
    super();
    FakeSocket.all.push(this);
  }

  send(text: string) {
    this.sent.push(text);
  }

  close() {
    this.readyState = 3;
    this.dispatchEvent(new Event('close'));
  }

  accept() {
    this.readyState = FakeSocket.OPEN;
    this.dispatchEvent(new Event('open'));
  }

  say(frame: object) {
    this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(frame) }));
  }
}

const HEALTH = '{"id":"im.health"}';

let connection: KeepAlive;
const last = () => FakeSocket.all.at(-1) ?? new FakeSocket();
const tick = () => vi.advanceTimersByTime(5000);

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  FakeSocket.all = [];
  const options = { address: 'ws://s', protocol: 'token', healthEvery: 5000, greeting: ['hello'] };
  connection = new KeepAlive(options, () => {});
  connection.open();
});

afterEach(() => {
  connection.close();
  expect(vi.getTimerCount()).toBe(0);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('leaves a handshake alone for two more ticks, and gives the service a whole tick after it', () => {
  tick();
  tick();
  expect(FakeSocket.all).toHaveLength(1);
  vi.advanceTimersByTime(4000);
  last().accept();
  vi.advanceTimersByTime(4000);
  last().say({ id: 'im.connect' });
  last().say({ id: 'im.health', time: 1 });
  tick();
  expect(FakeSocket.all).toHaveLength(1);
  // The same time once more is no answer.
  last().say({ id: 'im.health', time: 1 });
  tick();
  expect(FakeSocket.all).toHaveLength(2);
  for (let ticks = 0; ticks < 3; ticks++) tick();
  expect(FakeSocket.all).toHaveLength(3);
});

test('connects at once after the phone slept, or when the network returns', () => {
  last().accept();
  last().say({ id: 'im.connect' });
  last().say({ id: 'im.health', time: 1 });
  connection.wake();
  tick();
  last().say({ id: 'im.health', time: 2 });
  expect(FakeSocket.all).toHaveLength(1);
  vi.setSystemTime(Date.now() + 60_000);
  tick();
  expect(FakeSocket.all).toHaveLength(2);
  last().close();
  connection.wake();
  expect(FakeSocket.all).toHaveLength(3);
});

test('tells who asks whether a line was written, and writes the others as soon as it can', () => {
  const told: string[] = [];
  const write = (line: string) => connection.write(line, (by) => told.push(`${line} ${by}`));
  connection.say('a');
  write('b');
  last().close();
  expect(told).toEqual(['b false']);
  write('c');
  tick();
  last().accept();
  last().say({ id: 'im.connect' });
  expect(last().sent).toEqual(['hello', '{"id":"im.health"}', 'a', 'c']);
  // It takes texts and drops them.
  last().readyState = 2;
  connection.say('d');
  write('e');
  last().close();
  write('f');
  connection.close();
  expect(told).toEqual(['b false', 'c true', 'e false', 'f false']);
});

test('a line counts as delivered once a sign of life that was asked for after it has come', () => {
  const told: string[] = [];
  const deliver = (line: string) => connection.deliver(line, (isDone) => told.push(`${line} ${isDone}`));
  const connect = () => {
    last().accept();
    last().say({ id: 'im.connect' });
  };
  connect();
  deliver('a');
  // This answers the question that came before it.
  last().say({ id: 'im.health', time: 1 });
  expect(told).toEqual([]);
  last().say({ id: 'im.health', time: 2 });
  expect(told).toEqual(['a true']);
  deliver('b');
  tick();
  expect(last().sent).toEqual(['hello', HEALTH, 'a', HEALTH, 'b', HEALTH]);
  // Dead, but nobody knows.
  tick();
  expect([told, FakeSocket.all.length]).toEqual([['a true', 'b false'], 2]);
  connect();
  last().say({ id: 'im.health', time: 3 });
  expect(told).toHaveLength(2);
});
