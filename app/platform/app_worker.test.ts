import { expect, test, vi } from 'vitest';
import { updateReady } from './app_worker';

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
