import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { LivePlayer, type Screen, type ScreenEvents } from './live_player';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
});
afterEach(() => {
  players.splice(0).forEach((player) => player.dispose());
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const players: LivePlayer[] = [];

class FakeScreen implements Screen {
  readonly element = null;
  frames = 0;
  received = 0;
  isStopped = false;
  readonly started: string[] = [];
  readonly times: number[] = [];
  events: ScreenEvents | null = null;
  isDisposed = false;

  start(address: string, events: ScreenEvents) {
    this.started.push(address);
    this.times.push(Date.now());
    this.events = events;
  }
  clear() {
    this.events = null;
  }
  unmute() {}
  dispose() {
    this.isDisposed = true;
  }
}

function setUp() {
  const screen = new FakeScreen();
  const player = new LivePlayer(screen);
  players.push(player);
  let asked = 0;
  player.play(() => `stream ${++asked}`);
  const watch = (milliseconds: number) => {
    for (let passed = 0; passed < milliseconds; passed += 100) {
      screen.frames += 3;
      vi.advanceTimersByTime(100);
    }
  };
  /** The picture comes, and breaks off so many times, while so much of it still arrives. */
  const limp = (breaks: number, arriving = 1000) => {
    screen.events?.onPicture();
    for (let count = 0; count < breaks; count++) {
      watch(3000);
      for (let passed = 0; passed < 1600; passed += 100) {
        screen.received += arriving;
        vi.advanceTimersByTime(100);
      }
    }
  };
  return { screen, player, watch, limp };
}

test('starts again with a new address when no frame comes for 3 s, later and later', () => {
  const { screen, player, watch } = setUp();
  screen.events?.onPicture();
  watch(10_000);
  expect(screen.started).toEqual(['stream 1']);
  expect(player.isStarting).toBe(false);

  const stopped = Date.now();
  vi.advanceTimersByTime(100_000);
  expect(screen.started[1]).toBe('stream 2');
  const [, second = 0, ...later] = screen.times;
  expect(second - stopped).toBeLessThan(3500);
  const gaps = later.map((at, index) => at - (screen.times[index + 1] ?? 0));
  expect(gaps.length).toBeGreaterThan(3);
  expect(gaps).toEqual([...gaps].sort((a, b) => a - b));
  expect(player.isStarting).toBe(false);
});

test('a failure is answered at once by a new try, and only one', () => {
  const { screen } = setUp();
  const { events } = screen;
  events?.onFailure();
  events?.onFailure();
  vi.advanceTimersByTime(1500);
  expect(screen.started).toHaveLength(2);
});

test('what the phone has stopped, as headphones were taken out, stays silent until a tap', () => {
  const { screen, player, watch } = setUp();
  screen.events?.onPicture();
  watch(1000);
  screen.isStopped = true;
  vi.advanceTimersByTime(60_000);
  expect([player.isPaused, screen.started.length]).toEqual([true, 1]);
  player.togglePause();
  expect([player.isPaused, screen.started.length]).toEqual([false, 2]);
});

test('a moment for which the phone stops it, as for the sound of a notice, passes by itself however late the picture is', () => {
  const { screen, player, watch } = setUp();
  vi.advanceTimersByTime(7000);
  for (const isStopped of [true, false]) {
    screen.isStopped = isStopped;
    vi.advanceTimersByTime(2000);
  }
  watch(1000);
  expect([player.isPaused, screen.started.length]).toEqual([false, 2]);
});

describe('a line that is too slow', () => {
  const playBoth = (player: LivePlayer) =>
    player.play(
      () => 'full',
      () => 'small',
    );

  test('gets the smaller copy, until the stream starts anew much later', () => {
    const { screen, player, watch, limp } = setUp();
    playBoth(player);
    limp(2);
    watch(60_000);
    limp(2);
    expect(screen.started.at(-1)).toBe('full');
    limp(1);
    expect([screen.started.at(-1), player.isLowered]).toEqual(['small', false]);
    limp(9);
    expect(player.isLowered).toBe(true);
    const startAnew = () => {
      player.rest(true);
      player.rest(false);
      return screen.started.at(-1);
    };
    expect(startAnew()).toBe('small');
    watch(5 * 60_000);
    expect(screen.started.at(-1)).toBe('small');
    expect(startAnew()).toBe('full');
    limp(3);
    expect(screen.started.at(-1)).toBe('small');
  });

  test('gets the full stream again when the smaller copy ends', () => {
    const { screen, player, limp } = setUp();
    playBoth(player);
    limp(3);
    limp(1);
    const after = screen.started.length;
    for (let fails = 0; fails < 3; fails++) {
      screen.events?.onFailure();
      vi.advanceTimersByTime(2000);
    }
    expect(screen.started.slice(after)).toEqual(['small', 'full', 'small']);
  });

  test("is not to blame for the breaks of an anchor's line, in which nothing arrives", () => {
    const { screen, player, limp } = setUp();
    playBoth(player);
    limp(9, 0);
    expect(screen.started.at(-1)).toBe('full');
  });

  test('goes on with the full stream where there is no smaller one, and tries that less and less', () => {
    const { screen, player, limp } = setUp();
    playBoth(player);
    const breaksBorne = () => {
      for (let breaks = 1; ; breaks++) {
        limp(1);
        if (screen.started.at(-1) === 'small') return breaks;
      }
    };
    expect(breaksBorne()).toBe(3);
    screen.events?.onFailure();
    vi.advanceTimersByTime(1000);
    expect([screen.started.at(-1), player.isLowered]).toEqual(['full', false]);
    expect(breaksBorne()).toBe(6);
  });
});

test.each([
  ['is missing', { hasCome: false, isAway: false }, ['small', 'small', 'full', 'small', 'full']],
  ['has been seen', { hasCome: true, isAway: false }, ['small', 'small', 'small', 'small', 'small']],
  ["can't be reached", { hasCome: false, isAway: true }, ['small', 'small', 'small', 'small', 'small']],
])('a chosen smaller copy that %s', (_name, { hasCome, isAway }, expected) => {
  const { screen, player } = setUp();
  screen.started.length = 0;
  player.play(
    () => 'full',
    () => 'small',
    true,
  );
  if (hasCome) screen.events?.onPicture();
  while (screen.started.length < expected.length) {
    screen.events?.onFailure(isAway);
    vi.advanceTimersByTime(9000);
  }
  expect([screen.started, player.isLowered]).toEqual([expected, true]);
});

test('a chosen smaller copy that was seen may come later than the full stream after a pause', () => {
  const { screen, player } = setUp();
  const play = () =>
    player.play(
      () => 'full',
      () => 'small',
      true,
    );
  play();
  screen.events?.onPicture();
  screen.started.length = 0;
  play();
  for (let time = 0; time < 5000; time += 100) {
    screen.events?.onFailure();
    vi.advanceTimersByTime(100);
  }
  expect(new Set(screen.started)).toEqual(new Set(['small']));
  // It may be gone for good, and who watches sees nothing until then.
  for (let time = 5000; time < 20_000; time += 100) {
    screen.events?.onFailure();
    vi.advanceTimersByTime(100);
  }
  expect(screen.started).toContain('full');
});

test('rests while nobody watches, and goes on by itself', () => {
  const { screen, player } = setUp();
  screen.events?.onPicture();
  player.rest(true);
  expect(screen.events).toBeNull();
  vi.advanceTimersByTime(60_000);
  expect(screen.started).toHaveLength(1);
  player.togglePause();
  player.rest(false);
  expect(screen.started).toHaveLength(1);
  player.togglePause();
  expect(screen.started).toHaveLength(2);
});

test('nothing is left after disposal', () => {
  const { screen, player } = setUp();
  player.dispose();
  expect(screen.isDisposed).toBe(true);
  expect(vi.getTimerCount()).toBe(0);
});
