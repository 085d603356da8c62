// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ALIVE, REFUSED } from './publish_protocol';
import { PublisherUpload } from './publisher_upload';

/** All that were made, the latest first. */
const sockets: FakeSocket[] = [];
const recorders: FakeRecorder[] = [];

class FakeSocket extends EventTarget {
  static readonly OPEN = 1;
  readyState = 0;
  sent: unknown[] = [];
  constructor() {
    super();
    sockets.unshift(this);
  }
  send = (word: unknown) => void this.sent.push(word);
  close = () => void (this.readyState = 3);
  open() {
    this.readyState = FakeSocket.OPEN;
    this.dispatchEvent(new Event('open'));
  }
  /** All that it has been asked. */
  answer() {
    for (const word of this.sent.splice(0)) {
      if (word === ALIVE) this.dispatchEvent(new MessageEvent('message', { data: word }));
    }
  }
}

class FakeRecorder extends EventTarget {
  static isTypeSupported = () => true;
  state = 'inactive';
  constructor() {
    super();
    recorders.unshift(this);
  }
  start = () => void (this.state = 'recording');
  stop = () => void (this.state = 'inactive');
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function setUp(mayBegin = async () => true) {
  vi.stubGlobal('WebSocket', FakeSocket);
  vi.stubGlobal('MediaRecorder', FakeRecorder);
  const onEnd = vi.fn();
  const options = {
    broadcast: 'b',
    isReturning: false,
    token: 't',
    recorded: {} as MediaStream,
    bitrate: 1,
    mayBegin,
    onEnd,
  };
  new PublisherUpload({ ...options, onAir() {}, onLate() {}, onSlow() {} });
  return onEnd;
}

test.each([
  ['while it is dialled', () => {}],
  ['before its first word', () => sockets[0].open()],
  [
    'after a while',
    () => {
      sockets[0].open();
      for (let second = 0; second < 60; second++) {
        vi.advanceTimersByTime(1000);
        sockets[0].answer();
      }
    },
  ],
])('a host that falls silent %s is given up within seconds', async (_when, live) => {
  const onEnd = setUp();
  live();
  vi.advanceTimersByTime(5000);
  expect(onEnd).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(5000);
  // One that is still dialled would hold up the next.
  expect([onEnd.mock.calls, sockets[0].readyState]).toEqual([[[false]], 3]);
});

test('a host that was slow to take the connection has time for its first word', () => {
  const onEnd = setUp();
  vi.advanceTimersByTime(7000);
  sockets[0].open();
  vi.advanceTimersByTime(5000);
  expect(onEnd).not.toHaveBeenCalled();
});

test('a phone that has slept gives the host time to answer', () => {
  const onEnd = setUp();
  sockets[0].open();
  vi.setSystemTime(Date.now() + 60_000);
  vi.advanceTimersByTime(1000);
  expect(onEnd).not.toHaveBeenCalled();
});

test('it records once it may, and ends where it may not', async () => {
  for (const may of [true, false]) {
    const onEnd = setUp(async () => may);
    sockets[0].open();
    await vi.advanceTimersByTimeAsync(0);
    expect([recorders[0].state, onEnd.mock.calls]).toEqual(may ? ['recording', []] : ['inactive', [[false]]]);
  }
});

test('the host alone refuses', () => {
  for (const code of [1006, REFUSED]) {
    const onEnd = setUp();
    sockets[0].dispatchEvent(new CloseEvent('close', { code }));
    expect(onEnd.mock.calls).toEqual([[code === REFUSED]]);
  }
});
