/*
 * Drives a Barrage by hand, with fake timers for the clock and a draw step in place of the screen.
 * Lines are heard, launched into free lanes, and move on once they have been drawn, because fly is
 * what starts the timers that free a lane and land a bullet.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RoomMessage } from '../../../model/room_message';
import { ChatLine } from '../chat/chat_line';
import { Barrage } from './barrage';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const says = (content: string, userid = 'other', type = 1) =>
  new ChatLine(RoomMessage.create({ type, content, userid }));

/** With room for so many lines under each other. */
function open(lanes: number) {
  const barrage = new Barrage();
  const lines = [says('早')];
  barrage.start(lines);
  barrage.resize(600, lanes * barrage.laneHeight);
  // splice refills the same array and returns what it removed, which is truthy, so follow gets the
  // whole history again and has to find the new lines itself.
  const hear = (...more: ChatLine[]) =>
    barrage.follow(lines.splice(0, lines.length, ...lines, ...more) && lines, 'me');
  const flying = () => barrage.bullets.map(({ line, lane }) => `${lane}${line.message.content}`);
  /** As the screen does with what it hasn't drawn yet. */
  const draw = (width: number) => barrage.bullets.forEach((bullet) => barrage.fly(bullet, width));
  return { barrage, hear, flying, draw };
}

test('new lines fly once each, and never into one another', () => {
  const { hear, flying, draw, barrage } = open(2);
  hear(says('a'), says('公告', 'other', 7), says('b'), says('c'));
  hear();
  expect(flying()).toEqual(['0a', '1b']);
  // 100 wide and 24 apart: the next may start after 1.24 s, and a flight takes 7 s.
  draw(100);
  vi.advanceTimersByTime(1200);
  expect(flying()).toEqual(['0a', '1b']);
  vi.advanceTimersByTime(100);
  expect(flying()).toEqual(['0a', '1b', '0c']);
  // 7.1 s after drawing, a and b have landed. c was never drawn, so no timer ends its flight.
  vi.advanceTimersByTime(5800);
  expect(flying()).toEqual(['0c']);
  barrage.dispose();
  expect(vi.getTimerCount()).toBe(0);
});

test('in a flood old lines give way, but the viewer sees their own', () => {
  const { hear, flying, draw } = open(1);
  hear(...Array.from({ length: 100 }, (_, index) => says(`第${index}`)), says('我', 'me'));
  // 20 old lines and 100 new ones are cut to the last 20, so 再80 is next.
  hear(...Array.from({ length: 100 }, (_, index) => says(`再${index}`)));
  expect(flying()).toEqual(['0我']);
  draw(100);
  vi.advanceTimersByTime(1300);
  expect(flying()).toEqual(['0我', '0再80']);
});

test('a text of several lines has as many lanes to itself, or all that there are', () => {
  const { hear, flying, draw } = open(3);
  hear(says('a'), says('b1\nb2'), says('c'));
  expect(flying()).toEqual(['0a', '1b1\nb2']);
  draw(100);
  vi.advanceTimersByTime(1300);
  expect(flying()).toEqual(['0a', '1b1\nb2', '0c']);
  // Four lines are cut to the three lanes there are, so this text waits until all three are free.
  hear(says('d1\nd2\nd3\nd4'));
  expect(flying()).toHaveLength(3);
  draw(100);
  vi.advanceTimersByTime(1300);
  expect(flying()).toContain('0d1\nd2\nd3\nd4');
});
