// Points and colours for the small renderer that draws the covers.

export type Vec = readonly [x: number, y: number, z: number];
/** Light, not screen values: 0 to 1 and above. */
export type Rgb = readonly [red: number, green: number, blue: number];

export const add = (a: Vec, b: Vec): Vec => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const minus = (a: Vec, b: Vec): Vec => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const times = (a: Vec, factor: number): Vec => [a[0] * factor, a[1] * factor, a[2] * factor];
export const dot = (a: Vec, b: Vec): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const cross = (a: Vec, b: Vec): Vec => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const length = (a: Vec): number => Math.hypot(a[0], a[1], a[2]);
export const unit = (a: Vec): Vec => times(a, 1 / (length(a) || 1));
export const between = (a: Vec, b: Vec, share: number): Vec => add(times(a, 1 - share), times(b, share));

export const clamp = (value: number, low = 0, high = 1): number => Math.min(high, Math.max(low, value));
export const smooth = (from: number, to: number, value: number): number => {
  const share = clamp((value - from) / (to - from));
  return share * share * (3 - 2 * share);
};

/** The light that a screen colour stands for. */
export function paint(hex: string): Rgb {
  const channel = (at: number) => (parseInt(hex.slice(at, at + 2), 16) / 255) ** 2.2;
  return [channel(1), channel(3), channel(5)];
}

/** Repeatable noise from 0 to 1 for whole numbers. */
export function speckle(x: number, y: number, seed = 0): number {
  let value = Math.imul(x | 0, 0x27d4eb2d) ^ Math.imul(y | 0, 0x165667b1) ^ Math.imul(seed + 1, 0x9e3779b1);
  value = Math.imul(value ^ (value >>> 15), 0x85ebca6b);
  value = Math.imul(value ^ (value >>> 13), 0xc2b2ae35);
  return ((value ^ (value >>> 16)) >>> 0) / 2 ** 32;
}

/** Repeatable noise that changes softly from place to place. */
export function cloud(x: number, y: number, seed = 0): number {
  const [column, row] = [Math.floor(x), Math.floor(y)];
  const [across, down] = [smooth(0, 1, x - column), smooth(0, 1, y - row)];
  const top = speckle(column, row, seed) * (1 - across) + speckle(column + 1, row, seed) * across;
  const bottom = speckle(column, row + 1, seed) * (1 - across) + speckle(column + 1, row + 1, seed) * across;
  return top * (1 - down) + bottom * down;
}

/** How much of a painted line a point sees: 1 on it, 0 beyond its soft edge. */
export const near = (value: number, line: number, half: number, blur: number) =>
  1 - smooth(half, half + blur, Math.abs(value - line));
