import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ARRIVED } from './publish_protocol';
import { UploadLine } from './upload_line';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const KB = 1024;

/** A line to a host that takes `taken` bytes a second, 100 ms away. */
function setUp(taken: number) {
  let freeAt = 0;
  let underWay = 0;
  const send = (data: unknown) => {
    const size = data instanceof Blob ? data.size : 0;
    underWay += size;
    freeAt = Math.max(freeAt, Date.now()) + (1000 * size) / taken;
    const arrive = () => {
      underWay -= size;
      if (data === ARRIVED) line.noteArrival();
    };
    setTimeout(arrive, freeAt - Date.now() + 100);
  };
  const line = new UploadLine({ send });
  const record = (seconds: number, bytesPerSecond: number) => {
    for (let piece = 0; piece < 10 * seconds; piece++) {
      line.add(new Blob([new Uint8Array(bytesPerSecond / 10)]));
      vi.advanceTimersByTime(100);
    }
  };
  return { line, record, underWay: () => underWay };
}

test.each([
  ['fast', 2000 * KB, 800 * KB],
  ['slow', 70 * KB, 60 * KB],
])('a %s network brings all that it can take at once', (_name, taken, recorded) => {
  const { line, record } = setUp(taken);
  record(10, recorded);
  expect(line.delay).toBeLessThan(1000);
});

test("of what a network can't take, seconds wait on the phone and no more than two on its way", () => {
  const { line, record, underWay } = setUp(70 * KB);
  record(8, 500 * KB);
  expect(line.delay).toBeGreaterThan(4000);
  line.measure();
  expect(line.rate).toBeUndefined();
  vi.advanceTimersByTime(3000);
  expect(line.rate).toBeGreaterThan(60 * KB);
  expect(line.rate).toBeLessThan(75 * KB);
  line.drop();
  expect(underWay()).toBeLessThan(2 * 70 * KB);
  vi.advanceTimersByTime(2200);
  expect([underWay(), line.delay]).toEqual([0, 0]);
});
