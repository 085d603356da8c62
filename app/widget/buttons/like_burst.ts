// The burst around a heart that was just liked: a disc that hollows out, and two rings of dots flying outwards.

export const BURST_SIZE = 80;
export const BURST_DURATION = 500;

const DISC_RADIUS = 14;
const DISC_START = [253, 103, 71];
const DISC_END = [255, 77, 117];
const PALETTE = [
  [255, 193, 7],
  [255, 152, 0],
  [255, 87, 34],
  [244, 67, 54],
];
const DOTS = 7;
const DOT_SIZE = BURST_SIZE * 0.03;
const OUTER_RADIUS = BURST_SIZE / 2 - 2 * DOT_SIZE;
const INNER_RADIUS = 0.8 * OUTER_RADIUS;

/** Where `value` stands between `fromLow` and `fromHigh`, carried over to the second range. */
function mapValueFromRangeToRange(
  value: number,
  fromLow: number,
  fromHigh: number,
  toLow: number,
  toHigh: number,
): number {
  return toLow + ((value - fromLow) / (fromHigh - fromLow)) * (toHigh - toLow);
}

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value));

/** The part of the whole run from `begin` to `end`, as 0 to 1. */
const during = (time: number, begin: number, end: number) => clamp((time - begin) / (end - begin), 0, 1);

/** The curve "ease" of style sheets, whose time has to be searched for. */
function ease(time: number): number {
  const bezier = (first: number, second: number, at: number) =>
    3 * (1 - at) ** 2 * at * first + 3 * (1 - at) * at ** 2 * second + at ** 3;
  let low = 0;
  let high = 1;
  while (high - low > 0.001) {
    const middle = (low + high) / 2;
    if (bezier(0.25, 0.25, middle) < time) low = middle;
    else high = middle;
  }
  return bezier(0.1, 1, high);
}
const decelerate = (time: number) => 1 - (1 - time) ** 2;

type Color = readonly number[];

const blend = (from: Color, to: Color, share: number): Color =>
  from.map((channel, index) => Math.round(channel + ((to[index] ?? 0) - channel) * share));

interface Ring {
  radius: number;
  dotSize: number;
}

/** Both rings of dots at `progress` 0 to 1. The inner one collapses first. */
export function dotRings(progress: number): { outer: Ring; inner: Ring; alpha: number } {
  const map = mapValueFromRangeToRange;
  const isOut = progress >= 0.3;
  const outer = {
    radius: isOut
      ? map(progress, 0.3, 1, 0.8 * OUTER_RADIUS, OUTER_RADIUS)
      : map(progress, 0, 0.3, 0, 0.8 * OUTER_RADIUS),
    dotSize: progress < 0.7 ? DOT_SIZE : map(progress, 0.7, 1, DOT_SIZE, 0),
  };
  const inner = {
    radius: isOut ? INNER_RADIUS : map(progress, 0, 0.3, 0, INNER_RADIUS),
    dotSize:
      progress < 0.5
        ? map(clamp(progress, 0.2, 0.5), 0.2, 0.5, DOT_SIZE, 0.3 * DOT_SIZE)
        : map(progress, 0.5, 1, 0.3 * DOT_SIZE, 0),
  };
  if (progress === 0) outer.dotSize = inner.dotSize = 0;
  return { outer, inner, alpha: map(clamp(progress, 0.6, 1), 0.6, 1, 1, 0) };
}

/** Outer and inner radius of the disc's ring at `time` 0 to 1; nothing is left once they meet. */
export function discRing(time: number): { outer: number; inner: number; color: Color } {
  const grown = 0.1 + 0.9 * ease(during(time, 0, 0.3));
  const hollowed = 0.2 + 0.8 * ease(during(time, 0.2, 0.5));
  return {
    outer: grown * DISC_RADIUS,
    inner: hollowed * DISC_RADIUS + 1,
    color: blend(DISC_START, DISC_END, during(grown, 0.5, 1)),
  };
}

/** Draws the burst at `time` 0 to 1 of its run; at both ends there is nothing to see. */
export function paintBurst(canvas: CanvasRenderingContext2D, time: number): void {
  canvas.clearRect(0, 0, BURST_SIZE, BURST_SIZE);
  paintDots(canvas, decelerate(during(time, 0.1, 1)));
  const { outer, inner, color } = discRing(time);
  if (outer <= inner) return;
  canvas.fillStyle = `rgb(${color.join()})`;
  canvas.beginPath();
  canvas.arc(BURST_SIZE / 2, BURST_SIZE / 2, outer, 0, 2 * Math.PI);
  canvas.arc(BURST_SIZE / 2, BURST_SIZE / 2, inner, 0, 2 * Math.PI, true);
  canvas.fill();
}

function paintDots(canvas: CanvasRenderingContext2D, progress: number): void {
  const { outer, inner, alpha } = dotRings(progress);
  const colors = dotColors(progress).map((color) => `rgba(${color.join()},${alpha})`);
  const between = 360 / DOTS;
  for (let dot = 0; dot < DOTS; dot += 1) {
    paintDot(canvas, outer, dot * between, colors[dot % 4]!);
    paintDot(canvas, inner, dot * (between - 10), colors[(dot + 1) % 4]!);
  }
}

/** The palette turns by one place over the run. */
function dotColors(progress: number): Color[] {
  const turned = progress < 0.5 ? 0 : 1;
  const share = progress * 2 - turned;
  return PALETTE.map((_, slot) =>
    blend(PALETTE[(slot + turned) % 4]!, PALETTE[(slot + turned + 1) % 4]!, share),
  );
}

function paintDot(canvas: CanvasRenderingContext2D, ring: Ring, degrees: number, color: string): void {
  const angle = (degrees * Math.PI) / 180;
  canvas.fillStyle = color;
  canvas.beginPath();
  canvas.arc(
    BURST_SIZE / 2 + ring.radius * Math.cos(angle),
    BURST_SIZE / 2 + ring.radius * Math.sin(angle),
    ring.dotSize,
    0,
    2 * Math.PI,
  );
  canvas.fill();
}
