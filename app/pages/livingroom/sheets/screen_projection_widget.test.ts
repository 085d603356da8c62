import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AnchorEntity } from '../../../model/anchor_entity';
import { casting } from '../../../platform/casting';
import { reply } from '../../../platform/reply_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { send } from '../../../platform/transport';
import { toasts } from '../../../utils/toast_util';
import { ScreenProjectionState } from './screen_projection_widget';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const first = { name: '客厅', ip: '10.0.0.2' };
const second = { name: '客厅', ip: '10.0.0.3' };

/** What the host was asked and hasn't answered yet, such as "play 10.0.0.2". */
let asked: Map<string, (value: object | null) => void>;
let search: { found: (receiver: object) => void; end: () => void };

beforeEach(async () => {
  asked = new Map();
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal(
    'EventSource',
    class {
      listeners: Record<string, (event: object) => void> = {};
      constructor() {
        const tell = (type: string, event = {}) => this.listeners[type](event);
        search = {
          found: (receiver) => tell('message', { data: JSON.stringify(receiver) }),
          end: () => tell('end'),
        };
      }
      addEventListener(type: string, listener: (event: object) => void) {
        this.listeners[type] = listener;
      }
      close() {}
    },
  );
  vi.mocked(send).mockImplementation(({ url, body }) => {
    const { ip } = JSON.parse(String(body));
    return new Promise((resolve) =>
      asked.set(`${url.replace('/casting/', '')} ${ip}`, (value) => resolve(reply(value, value ? 200 : 502))),
    );
  });
  await SpUtil.getInstance();
});

afterEach(() => {
  SpUtil.putObject('casting', null);
  toasts.hide();
  vi.unstubAllGlobals();
});

const settle = () => new Promise((resolve) => setTimeout(resolve));
async function answer(question: string, value: object | null) {
  asked.get(question)?.(value);
  await settle();
}

function open(roomId = 'room') {
  const state = new ScreenProjectionState(AnchorEntity.create({ id: roomId }));
  state.initState();
  for (const receiver of [first, second, first]) search.found(receiver);
  return { state, statuses: () => state.receivers.map((receiver) => state.statusOf(receiver)) };
}

test('connected is what really plays, also when the sheet opens again', async () => {
  const { state, statuses } = open();
  expect(statuses()).toEqual(['未连接', '未连接']);
  void state.choose(state.receivers[0]);
  expect(statuses()).toEqual(['连接中...', '未连接']);
  await answer('play 10.0.0.2', null);
  expect([statuses(), toasts.message]).toEqual([['未连接', '未连接'], '投屏失败，请重试']);

  void state.choose(state.receivers[1]);
  await answer('play 10.0.0.3', { address: 'a' });
  expect(statuses()).toEqual(['未连接', '已连接']);
  state.dispose();
  expect(open().statuses()).toEqual(['未连接', '已连接']);
  expect(open('other').statuses()).toEqual(['未连接', '未连接']);
  expect(casting.running).toMatchObject({ roomId: 'room', ...second });
});

test('the last choice counts, and only one TV plays', async () => {
  const { state, statuses } = open();
  void state.choose(state.receivers[0]);
  void state.choose(state.receivers[1]);
  expect(statuses()).toEqual(['未连接', '连接中...']);
  await answer('play 10.0.0.2', { address: 'a' });
  expect([casting.running, asked.has('stop 10.0.0.2')]).toEqual([null, true]);
  await answer('play 10.0.0.3', { address: 'b' });
  expect(statuses()).toEqual(['未连接', '已连接']);

  void state.choose(state.receivers[0]);
  await answer('play 10.0.0.2', { address: 'c' });
  expect(statuses()).toEqual(['已连接', '未连接']);
  expect(asked.has('stop 10.0.0.3')).toBe(true);
});

test('a choice outlives its sheet, and its failure says nothing to who has gone on', async () => {
  const { state } = open();
  void state.choose(state.receivers[0]);
  state.dispose();
  await answer('play 10.0.0.2', null);
  expect(toasts.message).toBe('');
  void state.choose(state.receivers[0]);
  await answer('play 10.0.0.2', { address: 'a' });
  expect(casting.running).toMatchObject(first);

  // Somebody took the remote control.
  void casting.check();
  await answer('state 10.0.0.2', { isPlaying: false });
  expect(casting.running).toBeNull();
});
