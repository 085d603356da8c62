import { expect, test } from 'vitest';
import { LivePlayer, type Screen } from './live_player';
import { sound } from './sound';

test('a live stream is silent while something else is heard, and goes on afterwards', () => {
  let isRunning = false;
  const screen: Screen = {
    element: null,
    frames: 0,
    received: 0,
    isStopped: false,
    start: () => void (isRunning = true),
    clear: () => void (isRunning = false),
    unmute() {},
    dispose() {},
  };
  const live = new LivePlayer(screen);
  const silenced: string[] = [];
  const video = (name: string) => ({
    yieldSound: (isSilent: boolean) => void (isSilent && silenced.push(name)),
  });
  const [first, second] = [video('first'), video('second')];
  live.play(() => 'stream');
  sound.take(first);
  expect(isRunning).toBe(false);
  sound.take(second);
  sound.give(first);
  expect([isRunning, silenced]).toEqual([false, ['first']]);
  sound.give(second);
  expect(isRunning).toBe(true);

  // Whoever starts last is heard, a stream too.
  live.togglePause();
  sound.take(first);
  live.togglePause();
  expect([isRunning, silenced]).toEqual([true, ['first', 'first']]);
  live.dispose();
  sound.give(first);
});
