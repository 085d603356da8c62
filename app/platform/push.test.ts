// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { device } from './device';
import { listenForNotices } from './notice_feed';
import { pushId, registerPush } from './push';
import { settings } from './settings';

vi.mock('./notice_feed');

/** Browsers subscribe nobody before the worker is installed, which takes two seconds here. */
function serve(subscribe: () => Promise<object>) {
  const pushManager = { getSubscription: async () => null, subscribe };
  const ready = new Promise((resolve) => setTimeout(resolve, 2000, { pushManager }));
  const serviceWorker = { addEventListener() {}, getRegistration: async () => ({}), ready };
  vi.stubGlobal('navigator', { serviceWorker });
}

beforeEach(() => {
  vi.useFakeTimers();
  settings.webPushKey = 'key';
  vi.stubGlobal('Notification', { permission: 'granted' });
});

test('a slow push service is asked once, and in time for the sign-in', async () => {
  const subscribe = vi.fn(() => new Promise<object>((resolve) => setTimeout(resolve, 2500, {})));
  serve(subscribe);
  const end = registerPush(() => {});
  await vi.advanceTimersByTimeAsync(3500);
  const id = pushId();
  await vi.advanceTimersByTimeAsync(1500);
  expect([atob(await id), subscribe.mock.calls.length]).toEqual(['{}', 1]);
  end();
});

test('a phone whose push service answers late hears what is sent to either name', async () => {
  settings.hasNoticeFeed = true;
  serve(async () => ({}));
  const end = registerPush(() => {});
  await vi.advanceTimersByTimeAsync(1600);
  expect(vi.mocked(listenForNotices).mock.lastCall?.[0]).toEqual([device.id()]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(vi.mocked(listenForNotices).mock.lastCall?.[0]).toEqual([device.id(), expect.any(String)]);
  end();
});

test('a push service that never answers leaves the phone an address', async () => {
  serve(() => new Promise(() => {}));
  const id = pushId();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await id).toBe(device.id());
});
