// What a finger does besides tapping, which is all that Playwright's can.
import { setTimeout } from 'node:timers/promises';
import type { Locator, Page } from 'playwright-core';

type Point = [x: number, y: number];

async function fingerOf(page: Page) {
  const tools = await page.context().newCDPSession(page);
  const send = (type: string, points: Point[], timestamp?: number) =>
    tools.send('Input.dispatchTouchEvent', {
      type: type as 'touchStart',
      touchPoints: points.map(([x, y]) => ({ x, y })),
      timestamp,
    });
  return {
    put: (point: Point, timestamp?: number) => send('touchStart', [point], timestamp),
    move: (point: Point, timestamp?: number) => send('touchMove', [point], timestamp),
    lift: (timestamp?: number) => send('touchEnd', [], timestamp),
  };
}

async function middleOf(target: Locator): Promise<Point> {
  // Waits until it stands still and nothing covers it.
  await target.tap({ trial: true });
  const box = await target.boundingBox();
  if (!box) throw new Error('nothing to touch');
  return [box.x + box.width / 2, box.y + box.height / 2];
}

/** From a point, so far to the right and down; something may happen before the finger lets go. */
export async function drag(
  page: Page,
  [x, y]: Point,
  [across, down]: Point,
  beforeEnd?: () => Promise<unknown>,
): Promise<void> {
  const finger = await fingerOf(page);
  await finger.put([x, y]);
  for (let part = 0.05; part <= 1; part += 0.05) await finger.move([x + across * part, y + down * part]);
  await beforeEnd?.();
  await finger.lift();
}

/** So often, in milliseconds, a phone with much to do tells a page where the finger is. */
const INTERVAL = 40;

/**
 * Takes as long as it should also on a slow machine, for the page goes by the time of each touch. The first move comes
 * after `phase` milliseconds: finger and phone keep no common time.
 */
export async function swipe(
  page: Page,
  place: (time: number) => Point,
  duration: number,
  phase = INTERVAL,
): Promise<void> {
  const finger = await fingerOf(page);
  const start = Date.now();
  const at = (time: number) => (start + time) / 1000;
  await finger.put(place(0), at(0));
  for (let time = phase; time < duration; time += INTERVAL) await finger.move(place(time), at(time));
  await finger.lift(at(duration));
}

/** Until what the finger waits for is there; something may happen meanwhile. */
export async function hold(
  target: Locator,
  awaited: Locator,
  meanwhile?: () => Promise<unknown>,
): Promise<void> {
  const finger = await fingerOf(target.page());
  await finger.put(await middleOf(target));
  await meanwhile?.();
  await awaited.waitFor();
  await finger.lift();
}

/** So long, in milliseconds, a finger is on the screen. */
const REST = 50;

/** One tap after another. Fingers that tap one thing twice come down `apart` (px). */
export async function tapInTurn(targets: Locator[], interval: number, apart = 0): Promise<void> {
  const points: Point[] = [];
  for (const target of targets) {
    const [x, y] = await middleOf(target);
    points.push([x + (points.length % 2 ? apart : -apart) / 2, y]);
  }
  await touchInTurn(targets[0]!.page(), points, interval);
}

/**
 * Taps at those points, with no touch before them: looking whether a control can be tapped makes one that never clicks.
 * They don't wait for a slow phone, which has to go by the time of each touch: on a busy machine that of its arrival
 * tells nothing.
 */
export async function touchInTurn(page: Page, points: Point[], interval: number): Promise<void> {
  const finger = await fingerOf(page);
  const touches: Promise<unknown>[] = [];
  const start = Date.now();
  const at = async (later: number) => {
    await setTimeout(start + later - Date.now());
    return (start + later) / 1000;
  };
  for (const [nth, point] of points.entries()) {
    touches.push(finger.put(point, await at(nth * interval)));
    touches.push(finger.lift(await at(nth * interval + REST)));
  }
  await Promise.all(touches);
}

export const tapThreeTimes = (target: Locator, interval: number) =>
  tapInTurn([target, target, target], interval);
