// Every change that the app asks of the backend, in every way in which its network can fail.
import './window_for_test';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { type Member } from '../../../backend/world/members';
import { signedIn } from '../../http/signed_in';
import { pageStack } from '../../routers/page_stack';
import { Elsewhere, open, told } from '../phone_for_test';
import { account } from './account_rows_for_test';
import {
  REFUSAL,
  REPEATED,
  mendNetwork,
  nextMeets,
  pass,
  startBackend,
  startConnectedPhone,
  stopBackend,
} from './connected_phone_for_test';
import { endAll, type Deed } from './deed_for_test';
import { groups } from './groups_rows_for_test';
import { money } from './money_rows_for_test';
import { people } from './people_rows_for_test';
import { noteCaller, untriedPlaces } from './places_for_test';
import { rooms } from './rooms_rows_for_test';
import { talk } from './talk_rows_for_test';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');
vi.mock('../../http/write', async (load) => {
  const { write } = await load<typeof import('../../http/write')>();
  return {
    write: (...request: Parameters<typeof write>) => {
      noteCaller();
      return write(...request);
    },
  };
});
vi.mock('../../platform/push', () => ({ pushId: async () => '' }));
vi.mock('../../platform/temporary_files', () => ({
  temporaryFiles: { write: async () => 'file', size: async () => 0 },
}));
vi.mock('../../platform/media', () => ({ compressPicture: async (file: Blob) => ({ file }) }));
vi.mock('../../platform/private_picture', () => ({ fetchPicture: async () => null }));

beforeAll(async () => {
  await startBackend();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterAll(() => stopBackend());
afterEach(() => {
  endAll();
  vi.useRealTimers();
});

const table = { account, people, groups, rooms, talk, money };

const page = { text: '<!doctype html><title>维护中</title>', contentType: 'text/html' };
const fault = { text: '{"code":503,"msg":"服务繁忙"}', contentType: 'application/json', status: 200 };
const gateways = [
  ['500', { ...page, status: 500 }],
  ['503', { ...page, status: 503 }],
  ['504', { ...page, status: 504 }],
  ['524', { ...page, status: 524 }],
  ['cut-off JSON', { text: '{"id":', contentType: 'application/json', status: 200 }],
  ['a web page', { ...page, status: 200 }],
] as const;

const FAILURE = new RegExp(`您的网络异常|服务器异常|Http status|失败|失效|${REPEATED}`);
const SLOW = '仍在处理中，请稍候';

describe.each(Object.entries(table))('%s', (_, rows) => {
  describe.each(rows)('%s', (_name, request, prepare, ways = {}) => {
    let deed: Deed;
    let self: Member;
    const isDone = () => deed.count() >= 1 && (deed.isSeen?.() ?? true);
    const expectOnce = () => {
      expect([deed.count(), deed.isSeen?.() ?? true], told().join()).toEqual([1, true]);
      if (signedIn.user) {
        const { gold, silver } = signedIn.user;
        expect({ gold, silver }).toEqual({ gold: self.purse.gold, silver: self.purse.silver });
      }
    };
    const start = async (fate?: Parameters<typeof nextMeets>[1]) => {
      self = await startConnectedPhone();
      open(Elsewhere, {});
      deed = await prepare(self);
      await pass(1000);
      told().length = 0;
      expect(isDone()).toBe(false);
      if (fate) nextMeets(request, fate);
      void deed.tap();
    };

    test('refused', async () => {
      await start({ isRefused: true });
      await pass(3000);
      expect(isDone()).toBe(false);
      expect(told()).toEqual(ways.isQuiet && !ways.refusal ? [] : [ways.refusal ?? REFUSAL]);
    });

    test.each([
      ['done, but its answer is lost', { isAnswered: false }],
      ['lost on its way', { arrives: false, isAnswered: false }],
      ['cut off while the backend works on it', { isCutOff: true, delay: 5000 }],
      ['done, and the network is gone', { isAnswered: false, endsNetwork: true }],
      ...gateways.map(([name, gateway]) => [`done, but answered with ${name}`, { gateway }] as const),
      ['not done, and answered with 503', { arrives: false, gateway: { ...page, status: 503 } }],
      ['not done, and answered with 504', { arrives: false, gateway: { ...page, status: 504 } }],
      ['not done, and answered with a fault', { arrives: false, gateway: fault }],
      ['not done, and refused by mistake', { arrives: false, gateway: { ...page, status: 401 } }],
    ] as const)('%s', async (_fate, fate) => {
      await start(fate);
      await pass(90_000);
      if (deed.count() > 0) expect(told().join()).not.toMatch(FAILURE);
      mendNetwork();
      if (!isDone() || /暂未确认/.test(told().join())) {
        if (!ways.isQuiet) expect(told().join()).not.toBe('');
        void deed.tap();
        await pass(20_000);
      }
      if (ways.mayRepeat) expect(isDone()).toBe(true);
      else expectOnce();
    });

    test('done, its answer lost, and refused when repeated', async () => {
      await start({ isAnswered: false, isOnceOnly: true });
      await pass(90_000);
      if (deed.count() > 0 && !ways.mayRepeat) expect(told().join()).not.toMatch(FAILURE);
      if (request.startsWith('DELETE')) expectOnce();
    });

    test('slow', async () => {
      await start({ delay: 20_000 });
      await pass(16_000);
      expect(told()).toEqual(ways.isQuiet ? [] : [SLOW]);
      await pass(10_000);
      expect(told().join()).not.toMatch(FAILURE);
      expectOnce();
    });

    test('cut off from a slow backend, and tried again before it is done', async () => {
      await start({ isCutOff: true, delay: 20_000 });
      await pass(13_000);
      // Where nothing tells of it, nobody tries again.
      if (!isDone() && (deed.isSeen || !ways.isQuiet)) void deed.tap();
      await pass(30_000);
      if (ways.mayRepeat) expect(isDone()).toBe(true);
      else expectOnce();
    });

    test('asked for twice', async () => {
      await start({ delay: 1000 });
      void deed.tap();
      await pass(10_000);
      if (ways.isEachMeant) expect(deed.count()).toBe(2);
      else expectOnce();
    });

    test('left with Back', async () => {
      await start({ delay: 5000 });
      await pass(1000);
      pageStack.back();
      await pass(15_000);
      if (ways.endsWithBack) {
        expect([deed.count(), told()]).toEqual([0, []]);
        void deed.tap();
        await pass(1000);
      }
      expectOnce();
    });
  });
});

// All rows have to run before it: with `-t`, it fails.
test('every place that asks the backend for a change has a row', () => expect(untriedPlaces()).toEqual([]));
