import { observable, runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AnchorEntity } from '../../model/anchor_entity';
import { LiveState, type RoomKind } from './live_state';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const LIVE = 8;
const END = 9;
const BANNED = 10;
const PAUSE = 12;

function open(kind: RoomKind = 'portrait') {
  const room = observable(AnchorEntity.create({ playState: true }));
  const onEnd = vi.fn();
  const onCountedDown = vi.fn();
  const live = new LiveState(room, kind, { onEnd, onCountedDown, isHeld: () => false });
  const take = (codes: number[]) => codes.forEach((code) => runInAction(() => live.take(code)));
  return { room, live, take, onEnd, onCountedDown };
}

test.each([
  ['a pause', [PAUSE], 'paused', 0],
  ['the end that a pause brings along', [PAUSE, END], 'paused', 0],
  ['a second end after a pause', [PAUSE, END, END], 'ended', 1],
  ['an end', [END], 'ended', 1],
  ['two ends', [END, END], 'ended', 1],
  ['an end and a new start', [END, LIVE], 'live', 1],
  ['a pause and its end by a new start', [PAUSE, LIVE], 'live', 0],
  ['an end after a pause that was over', [PAUSE, LIVE, END], 'ended', 1],
  ['a ban during a pause', [PAUSE, BANNED], 'live', 0],
])('portrait room after %s', (_name, codes, shown, ends) => {
  const { room, live, take, onEnd } = open();
  take(codes);
  const state = live.isPause ? 'paused' : live.isLiveEnd ? 'ended' : 'live';
  expect(state).toBe(shown);
  expect(room.playState).toBe(shown !== 'ended');
  expect(live.isOn).toBe(shown === 'live');
  expect(onEnd).toHaveBeenCalledTimes(ends);
});

const PICTURE = 'picture';
/** What the room's record says when somebody enters, or is back after a gap in the chat. */
const ON_AIR = true;
const OFF_AIR = false;

test.each([
  ['enters a broadcast, which ends', [ON_AIR, END], 'ended'],
  ['enters a pause whose stream still ends', [OFF_AIR, END], 'off the air'],
  ['enters a pause that ends for good', [OFF_AIR, END, END], 'off the air'],
  ['enters a pause and sees the anchor go on', [OFF_AIR, END, LIVE], 'live'],
  ['enters a pause and stays to the end', [OFF_AIR, END, LIVE, END], 'ended'],
  ['missed a pause whose stream still ends', [ON_AIR, LIVE, OFF_AIR, END], 'off the air'],
  ['is back in a pause', [ON_AIR, PAUSE, OFF_AIR, END], 'paused'],
  ['is back in a pause that ends for good', [ON_AIR, PAUSE, END, OFF_AIR, END], 'ended'],
  ['is back in a pause of which the record says nothing', [ON_AIR, PAUSE, END, ON_AIR], 'paused'],
  ['is back in such a pause, which ends for good', [ON_AIR, PAUSE, END, ON_AIR, END], 'ended'],
  ['is back after a pause', [ON_AIR, PAUSE, END, ON_AIR, PICTURE], 'live'],
  ['is back after a pause and stays to the end', [ON_AIR, PAUSE, END, ON_AIR, PICTURE, END], 'ended'],
])('who %s', (_name, happenings, shown) => {
  const { room, live, take, onCountedDown } = open();
  for (const each of happenings) {
    if (typeof each === 'number') take([each]);
    else if (each === PICTURE) live.leavePause();
    else {
      runInAction(() => (room.playState = each === ON_AIR));
      live.doubtPause(room.playState);
    }
  }
  const state = live.isPause ? 'paused' : live.isLiveEnd ? 'ended' : live.isOn ? 'live' : 'off the air';
  expect(state).toBe(shown);
  vi.advanceTimersByTime(5000);
  expect(onCountedDown).toHaveBeenCalledTimes(shown === 'ended' ? 1 : 0);
});

test('counts from 5 to 1, then moves on', () => {
  const { live, take, onCountedDown } = open();
  take([END]);
  const shown = [live.countDownSeconds];
  for (let second = 1; second < 5; second++) {
    vi.advanceTimersByTime(1000);
    shown.push(live.countDownSeconds);
  }
  expect(shown).toEqual([5, 4, 3, 2, 1]);
  expect(onCountedDown).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(onCountedDown).toHaveBeenCalledTimes(1);
});

test('a new start stops the countdown, and the next end goes on from the number left', () => {
  const { live, take, onCountedDown } = open();
  take([END]);
  vi.advanceTimersByTime(2000);
  take([LIVE]);
  vi.advanceTimersByTime(60_000);
  expect(live.countDownSeconds).toBe(3);
  take([END]);
  vi.advanceTimersByTime(2999);
  expect(onCountedDown).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onCountedDown).toHaveBeenCalledTimes(1);
});

test('a pause whose end nobody has told is over when the anchor must have ended it', () => {
  const { room, live, take, onEnd } = open();
  take([PAUSE, END]);
  vi.advanceTimersByTime(300_000);
  expect(live.isPause).toBe(true);
  vi.advanceTimersByTime(60_000);
  expect([live.isPause, room.playState, live.isLiveEnd]).toEqual([false, false, false]);
  expect(onEnd).toHaveBeenCalledTimes(1);
  take([LIVE, PAUSE, LIVE]);
  vi.advanceTimersByTime(600_000);
  expect(live.isOn).toBe(true);
  // Nobody looked at the picture meanwhile.
  take([PAUSE, END]);
  live.doubtPause(true);
  vi.advanceTimersByTime(600_000);
  expect(live.isOn).toBe(true);
});

test('the tabbed room neither pauses nor counts down', () => {
  const { room, live, take, onEnd, onCountedDown } = open('tabbed');
  take([PAUSE]);
  expect(live.isOn).toBe(true);
  take([LIVE, LIVE]);
  expect(live.starts).toBe(1);
  take([END, END]);
  expect(room.playState).toBe(false);
  expect(onEnd).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(10_000);
  expect(onCountedDown).not.toHaveBeenCalled();
});

test('a start after an end that only the record told of', () => {
  const { room, live, take } = open('tabbed');
  take([LIVE]);
  runInAction(() => (room.playState = false));
  take([LIVE]);
  expect([live.isOn, live.starts]).toEqual([true, 2]);
});
