/*
 * Drives a VideoControlsState with fake timers and a hand-made controller, and checks what reaches
 * the controller and in what order. `open` gives each test its own state, whose calls and toggles
 * land in one `done` list, so a single comparison covers both. Time moves only when a test
 * advances it. The lock sits on Constant and outlives a state, so a test that leaves it on would
 * affect the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type VideoControlsOptions, VideoControlsState } from './video_controls_state';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function open(options: Partial<VideoControlsOptions> = {}) {
  const done: string[] = [];
  // Calls are recorded but not acted on: `isPlaying` stays true after playOrPause, so both double
  // taps in the lock test report 'toggled true'.
  const controller = {
    isPlaying: true,
    currentPosition: 10,
    duration: 30,
    play: () => void done.push('play'),
    playOrPause: () => void done.push('playOrPause'),
    seekTo: (seconds: number) => void done.push(`seek ${seconds}`),
  };
  const state = new VideoControlsState({
    controller,
    playOnDoubleTap: true,
    seekOnHorizontalDrag: true,
    pauseOthersOnPlay: true,
    showTitleBar: true,
    onPlayToggle: (flag) => void done.push(`toggled ${flag}`),
    ...options,
  });
  return { state, controller, done };
}

test.each([
  [25, '+3s', ['seek 12.5', 'play']],
  [4, '+0s', ['seek 10.4', 'play']],
  [-25, '-3s', ['seek 7.5', 'play']],
  [0, '-0s', ['seek 10', 'play']],
  [-500, '-50s', ['seek 0', 'play']],
  [500, '+50s', ['seek 30']],
])('a drag of %i shows %s', (distance, text, then) => {
  const { state, done } = open();
  state.startDrag();
  // Distances count from the start of the drag, so this 90 must leave no trace: 25 next gives 10 +
  // 25 / 10 = 12.5, not 21.5.
  state.drag(90);
  state.drag(distance);
  expect(state.seek?.text).toBe(text);
  state.release();
  // By now the seek is null, so this call adds nothing to the list.
  state.release();
  expect(done).toEqual(then);
  expect(state.seek).toBeNull();
});

test('the bar tells how far away its finger is', () => {
  const { state, controller, done } = open();
  // With position 10, fraction 0.054 aims at 10.8, under a second away, hence '0s'; 0.5 aims at
  // 100, which is 90 seconds on.
  controller.duration = 200;
  const texts = [0.054, 0.5, 0].map((fraction) => {
    state.aim(fraction);
    return state.seek?.text;
  });
  expect(texts).toEqual(['0s', '+01:30', '-00:10']);
  state.release();
  expect(done).toEqual(['seek 0']);
});

test('a locked screen hears no double tap; the lock ends with its page and binds no other', () => {
  const { state, done } = open();
  const inPage = open({ showTitleBar: false }).state;
  const tapTwice = () => (state.tap(), state.tap());
  tapTwice();
  state.toggleLock();
  tapTwice();
  expect(done).toEqual(['toggled true', 'playOrPause', 'toggled true']);
  expect([state.isLock, inPage.isLock]).toEqual([true, false]);
  state.dispose();
  expect(open().state.isLock).toBe(false);
});

test('controls go after six seconds without use', () => {
  const { state } = open();
  const look = (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds);
    return state.cover.showCover;
  };
  state.tap();
  expect([look(0), look(300), look(5000)]).toEqual([false, true, true]);
  state.toggleLock();
  expect([look(5900), look(200)]).toEqual([true, false]);
  state.toggleLock();
  state.tap();
  look(300);
  state.aim(0.5);
  expect(look(20_000)).toBe(true);
  state.release();
  expect([look(5900), look(200)]).toEqual([true, false]);
  for (const letGo of ['onPointerUp', 'onPointerLeave'] as const) {
    state.tap();
    look(300);
    state.cover.touch.onPointerDown();
    expect(look(20_000)).toBe(true);
    state.cover.touch[letGo]();
    expect([look(5900), look(200)]).toEqual([true, false]);
  }
  state.tap();
  // The tap just made is still waiting for a possible second one, and dispose must cancel that
  // wait as well.
  state.dispose();
  expect(vi.getTimerCount()).toBe(0);
});
