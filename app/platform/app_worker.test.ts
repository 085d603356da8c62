import { afterEach, expect, test, vi } from 'vitest';
import { applyUpdate, updateReady } from './app_worker';

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a new version of which a file was lost is fetched once more', async () => {
  const registration = { installing: null as EventTarget | null, waiting: null as object | null, tries: 0 };
  const update = async () => {
    const worker = (registration.installing = new EventTarget());
    const isWhole = ++registration.tries > 1;
    setTimeout(() => {
      registration.installing = null;
      if (isWhole) registration.waiting = worker;
      worker.dispatchEvent(new Event('statechange'));
    });
  };
  vi.stubGlobal('navigator', {
    serviceWorker: { getRegistration: async () => Object.assign(registration, { update }) },
  });

  expect(await updateReady()).toBe(true);
  expect(registration.tries).toBe(2);
});

test('a new version that does not begin by itself does so with the page that is loaded again', async () => {
  vi.useFakeTimers();
  const reload = vi.fn();
  const waiting = Object.assign(new EventTarget(), { postMessage: vi.fn() });
  vi.stubGlobal('location', { reload });
  vi.stubGlobal('navigator', {
    serviceWorker: { getRegistration: async () => ({ waiting, update: async () => {} }) },
  });
  void applyUpdate();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(waiting.postMessage).toHaveBeenCalledWith('apply-update');
  expect(reload).toHaveBeenCalledOnce();
});
