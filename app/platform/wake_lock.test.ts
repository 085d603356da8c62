import { expect, test, vi } from 'vitest';
import { keepAwake } from './wake_lock';

test('one who gives up leaves the screen on for another, also after a look at another app', async () => {
  const document = Object.assign(new EventTarget(), { visibilityState: 'visible' });
  let locks = 0;
  const request = async () => {
    locks += 1;
    return { release: async () => void (locks -= 1) };
  };
  vi.stubGlobal('document', document);
  vi.stubGlobal('navigator', { wakeLock: { request } });
  const turn = () => new Promise((resolve) => setTimeout(resolve));

  const [endRoom, endFullScreen] = [keepAwake(), keepAwake()];
  endFullScreen();
  endFullScreen();
  await turn();
  expect(locks).toBe(1);

  locks = 0; // The browser takes it back while the app is out of sight.
  document.dispatchEvent(new Event('visibilitychange'));
  await turn();
  expect(locks).toBe(1);

  endRoom();
  await turn();
  document.dispatchEvent(new Event('visibilitychange'));
  expect(locks).toBe(0);
  vi.unstubAllGlobals();
});
