// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { device } from './device';
import { listenForNotices } from './notice_feed';
import { pushId, registerPush } from './push';
import { settings } from './settings';

vi.mock('./notice_feed');

test('a push service that never answers leaves the phone an address', async () => {
  vi.useFakeTimers();
  settings.webPushKey = 'key';
  vi.stubGlobal('Notification', { permission: 'granted' });
  const pushManager = { getSubscription: async () => null, subscribe: () => new Promise(() => {}) };
  vi.stubGlobal('navigator', { serviceWorker: { getRegistration: async () => ({ pushManager }) } });
  const id = pushId();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await id).toBe(device.id());
});

test('a phone whose push service answers late hears what is sent to either name', async () => {
  settings.hasNoticeFeed = true;
  const subscribe = () => new Promise((resolve) => setTimeout(resolve, 3000, {}));
  const pushManager = { getSubscription: async () => null, subscribe };
  const serviceWorker = { addEventListener() {}, getRegistration: async () => ({ pushManager }) };
  vi.stubGlobal('navigator', { serviceWorker });
  const end = registerPush(() => {});
  await vi.advanceTimersByTimeAsync(2000);
  expect(vi.mocked(listenForNotices).mock.lastCall?.[0]).toEqual([device.id()]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(vi.mocked(listenForNotices).mock.lastCall?.[0]).toEqual([device.id(), expect.any(String)]);
  end();
});
