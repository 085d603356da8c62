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

  constructor(
    _address: string,
    readonly protocol: string,
  ) {
    super();
    FakeSocket.all.push(this);
  }

  send(text: string) {
    this.sent.push(text);
  }

  close(wasClean = false) {
    this.readyState = 3;
    this.dispatchEvent(Object.assign(new Event('close'), { wasClean }));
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
let heard: unknown[];
let doubts: number;
const last = () => FakeSocket.all.at(-1)!;
const tick = () => vi.advanceTimersByTime(5000);

beforeEach(() => {
  vi.useFakeTimers();
  // No pause is longer or shorter than another.
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  vi.stubGlobal('WebSocket', FakeSocket);
  FakeSocket.all = [];
  const options = { address: 'ws://s', protocol: 'token', healthEvery: 5000, greeting: ['hello'] };
  [heard, doubts] = [[], 0];
  connection = new KeepAlive(
    options,
    (text) => heard.push(JSON.parse(text).line ?? JSON.parse(text).id),
    () => (doubts += 1),
  );
  connection.open();
});

afterEach(() => {
  connection.close();
  expect(vi.getTimerCount()).toBe(0);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

/** As far as the first answer. */
function greet() {
  last().accept();
  // Services may say more than is asked.
  last().say({ id: 'im.connect', time: '2026-01-01', version: {} });
  last().say({ id: 'im.health', time: 1 });
}

test('leaves a slow handshake and a slow first answer alone, then wants a new time every other tick', () => {
  vi.advanceTimersByTime(14_000);
  last().accept();
  vi.advanceTimersByTime(14_000);
  last().say({ id: 'im.connect' });
  last().say({ id: 'im.health', time: 1 });
  tick();
  expect(FakeSocket.all).toHaveLength(1);
  // The same time once more is no answer.
  last().say({ id: 'im.health', time: 1 });
  tick();
  last().say({ id: 'im.health', time: 2 });
  tick();
  tick();
  expect(FakeSocket.all).toHaveLength(1);
  tick();
  vi.advanceTimersByTime(1000);
  expect(FakeSocket.all).toHaveLength(2);
  vi.advanceTimersByTime(20_000);
  expect(FakeSocket.all).toHaveLength(3);
});

test('a service that tells its time in whole seconds keeps whoever writes just before a sign of life is due', () => {
  vi.setSystemTime(100);
  const service = last();
  service.send = (text) => {
    if (text === HEALTH) service.say({ id: 'im.health', time: Math.floor(Date.now() / 1000) });
  };
  service.accept();
  service.say({ id: 'im.connect' });
  vi.advanceTimersByTime(4900);
  connection.say('好球');
  vi.advanceTimersByTime(30_000);
  expect(FakeSocket.all).toEqual([service]);
});

test('bears late answers while the service goes on talking, but not for ever', () => {
  const talk = (ticks: number) => {
    for (let each = 0; each < ticks; each++) {
      last().say({ line: '好球' });
      tick();
    }
  };
  greet();
  for (const time of [2, 3]) {
    talk(5);
    last().say({ id: 'im.health', time });
  }
  expect(FakeSocket.all).toHaveLength(1);
  talk(7);
  expect(FakeSocket.all).toHaveLength(2);
  greet();
  talk(4);
  // Dead.
  tick();
  vi.advanceTimersByTime(2000);
  expect(FakeSocket.all).toHaveLength(3);
});

/** Milliseconds until each of the next connections was tried. */
function pauses(count: number, end: () => void) {
  return Array.from({ length: count }, () => {
    end();
    const known = FakeSocket.all.length;
    const begin = Date.now();
    while (FakeSocket.all.length === known) vi.advanceTimersByTime(500);
    return Date.now() - begin;
  });
}

test('asks a dead service less and less often, and begins anew after a connection that lasted', () => {
  expect(pauses(5, () => last().close())).toEqual([1000, 2000, 4000, 8000, 8000]);
  greet();
  for (let time = 2; time < 16; time++) {
    tick();
    last().say({ id: 'im.health', time });
  }
  expect(pauses(1, () => last().close())).toEqual([1000]);
});

test('stays away for no longer than from a dead service after one that restarts, or on a network that breaks off', () => {
  pauses(10, () => last().close());
  greet();
  expect(pauses(1, () => last().close(true))).toEqual([1000]);
  const cutOff = () => {
    greet();
    last().close();
  };
  expect(pauses(10, cutOff)).toEqual(Array(10).fill(8000));
});

test('gives way to a newer login that a service prefers, until somebody wants to write', () => {
  const thrownOut = () => {
    greet();
    last().close(true);
  };
  expect(pauses(11, thrownOut).slice(-4)).toEqual([128_000, 256_000, 300_000, 300_000]);
  thrownOut();
  const known = FakeSocket.all.length;
  connection.write('在吗', () => {});
  expect(FakeSocket.all).toHaveLength(known + 1);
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

function sleep() {
  heard = [];
  vi.setSystemTime(Date.now() + 60_000);
  tick();
  const [old, next] = FakeSocket.all.slice(-2);
  return { old: old!, next: next! };
}

test('hears after a sleep what waits in the old connection, then what the new one has said, and tells the end of each line', () => {
  const told: string[] = [];
  const deliver = (line: string) => connection.deliver(line, (isDone) => told.push(`${line} ${isDone}`));
  greet();
  deliver('睡前');
  const { old, next } = sleep();
  deliver('醒后');
  old.say({ line: 1 });
  next.accept();
  next.say({ id: 'im.connect' });
  next.say({ line: 3 });
  next.say({ id: 'im.health', time: 5 });
  old.say({ line: 2 });
  // It was asked before the new one stood, and may be followed by more.
  old.say({ id: 'im.health', time: 3 });
  expect([heard, told]).toEqual([[1, 2, 'im.health'], ['睡前 true']]);
  expect(next.sent).toEqual(['hello', HEALTH]);
  old.say({ id: 'im.health', time: 4 });
  expect(heard.slice(3)).toEqual(['im.connect', 3, 'im.health']);
  expect([old.readyState, next.sent.slice(2)]).toEqual([3, ['醒后', HEALTH]]);
  next.say({ id: 'im.health', time: 6 });
  expect(told).toEqual(['睡前 true', '醒后 true']);
});

test('hears what came while the phone slept again before the new connection stood', () => {
  greet();
  const { old, next } = sleep();
  old.close(true);
  next.accept();
  sleep();
  next.say({ id: 'im.connect' });
  next.say({ line: 1 });
  expect(heard).toEqual(['im.connect', 1]);
  // One that is dead isn't waited for any longer.
  vi.advanceTimersByTime(6000);
  expect(last()).not.toBe(next);
});

test('hears what came while the phone slept for a little before the first answer, or before a late one', () => {
  const nap = () => {
    heard = [];
    vi.setSystemTime(Date.now() + 12_000);
    tick();
    last().say({ line: 1 });
    expect([heard, FakeSocket.all.length]).toEqual([[1], 1]);
  };
  last().accept();
  last().say({ id: 'im.connect' });
  nap();
  last().say({ id: 'im.health', time: 1 });
  tick();
  tick();
  nap();
});

test.each([
  ['is ended by a service that takes one login only', (old: FakeSocket) => old.close(true)],
  ['says nothing more', () => vi.advanceTimersByTime(1000)],
])('is heard by the new connection alone once the old one %s', (_name, end) => {
  greet();
  const { old, next } = sleep();
  const told = vi.fn();
  connection.say('在吗', told);
  next.accept();
  next.say({ id: 'im.connect' });
  expect(heard).toEqual([]);
  end(old);
  old.say({ line: 1 });
  expect([heard, next.sent.at(-1)]).toEqual([['im.connect'], '在吗']);
  tick();
  expect([FakeSocket.all.at(-1), old.readyState, told.mock.calls]).toEqual([next, 3, []]);
});

test('greets anew for whoever speaks next, and hears each line of a room once, however the two overlap', () => {
  for (const isAhead of [true, false]) {
    greet();
    const told = vi.fn();
    heard = [];
    connection.greetAnew(['moin']);
    const [old, next] = FakeSocket.all.slice(-2) as [FakeSocket, FakeSocket];
    const uid = `c${FakeSocket.all.length}`;
    const connect = () => {
      next.accept();
      next.say({ id: 'im.connect', uid });
    };
    old.say({ line: '好球' });
    if (!isAhead) connect();
    old.say({ id: 'im.new', uid });
    old.say({ line: '好球' });
    if (isAhead) connect();
    connection.say('我也在', told);
    for (const line of ['好球', '好球', '再来']) next.say({ line });
    expect(heard.filter((each) => !String(each).startsWith('im.'))).toEqual(['好球', '好球', '好球', '再来']);
    expect([old.readyState, next.sent]).toEqual([3, ['moin', HEALTH, '我也在']]);
  }
});

test('doubts its login after some refusals, and then less and less often, but not for a network that breaks', () => {
  const refuse = () => {
    last().accept();
    last().close(true);
  };
  pauses(2, refuse);
  expect(doubts).toBe(0);
  pauses(22, refuse);
  expect(doubts).toBe(4);
  pauses(5, () => {
    greet();
    last().close();
  });
  expect(doubts).toBe(4);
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
  connection.moveTo('ws://t');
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
  tick();
  expect(told).toEqual(['a true', 'b false']);
  vi.advanceTimersByTime(1000);
  connect();
  last().say({ id: 'im.health', time: 3 });
  expect(told).toHaveLength(2);
});

test('asks nothing while what came before is still to be stored, and is patient until then', () => {
  connection.close();
  let store = () => {};
  const whenTaken = (act: () => void) => (store = act);
  const options = { address: 'ws://s', protocol: 'token', healthEvery: 5000, greeting: [] };
  connection = new KeepAlive(options, () => {}, undefined, whenTaken);
  connection.open();
  last().accept();
  last().say({ id: 'im.connect' });
  const known = FakeSocket.all.length;
  for (let ticks = 0; ticks < 9; ticks++) tick();
  store();
  tick();
  last().say({ id: 'im.health', time: 1 });
  for (let ticks = 0; ticks < 9; ticks++) tick();
  expect([last().sent, FakeSocket.all.length]).toEqual([[HEALTH], known]);
  store();
  expect(last().sent).toEqual([HEALTH, HEALTH]);
  // Unanswered.
  for (let ticks = 0; ticks < 3; ticks++) tick();
  expect(FakeSocket.all.length).toBe(known + 1);
});
