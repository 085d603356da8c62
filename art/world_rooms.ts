// Indoor sets: walls of screens and light above a glossy floor.
import { type Backdrop } from './world_places';
import { type Rgb, add, times, between, clamp, smooth, paint, cloud, near } from './world_space';
/** A picture on a screen: `across` and `up` run from 0 to 1. */
export type Screen = (across: number, up: number) => Rgb;

/** A field seen from above, out of focus, as studios show it. */
export const pitchScreen: Screen = (across, up) => {
  const ground: Rgb = Math.floor(across * 14) % 2 ? [0.05, 0.3, 0.08] : [0.04, 0.23, 0.06];
  const line =
    near(across, 0.5, 0.004, 0.006) + near(Math.hypot((across - 0.5) * 1.8, up - 0.45), 0.2, 0.005, 0.008);
  return up > 0.82
    ? [0.25 * cloud(across * 40, up * 40), 0.3 * cloud(across * 40, up * 40, 2), 0.5]
    : between(ground, [0.8, 0.9, 0.8], clamp(line));
};

/** Slanted bands of light in two colours. */
export const bandScreen =
  (from: string, to: string): Screen =>
  (across, up) => {
    const [a, b] = [paint(from), paint(to)];
    const band = Math.abs(((across * 1.7 + up * 0.7) * 3.2) % 1);
    return times(between(a, b, clamp(across + (up - 0.5) * 0.4)), 0.35 + 0.75 * smooth(0.55, 0.95, band));
  };

interface RoomLooks {
  /** Middle and half size of each screen on the back wall, in metres. */
  screens: { at: [x: number, y: number]; half: [number, number]; show: Screen; light?: number }[];
  wall: string;
  floor: string;
  /** Lines of light in the wall. */
  lines: string;
  depth?: number;
}

/** A studio or stage: a glossy floor and a back wall of screens and light. */
export function room({ screens, wall, floor, lines, depth = 4 }: RoomLooks): Backdrop {
  const [back, ground, glow] = [paint(wall), paint(floor), paint(lines)];
  const onWall = (x: number, y: number): Rgb => {
    for (const { at, half, show, light = 0.9 } of screens) {
      const [across, up] = [(x - at[0]) / half[0], (y - at[1]) / half[1]];
      if (Math.abs(across) < 1 && Math.abs(up) < 1) return times(show(across / 2 + 0.5, up / 2 + 0.5), light);
      const edge = Math.max((Math.abs(across) - 1) * half[0], (Math.abs(up) - 1) * half[1]);
      if (edge < 0.05) return times(glow, 2.6);
    }
    const strip = Math.abs(((x + 50) % 1.9) - 0.95);
    const light = Math.exp(-strip * 5) * 0.5;
    return add(times(back, 0.5 + 0.3 * clamp(y / 3)), times(glow, strip < 0.025 ? 2.2 : light * 0.35));
  };
  return (eye, direction) => {
    const far = direction[2] > 0 ? (depth - eye[2]) / direction[2] : Infinity;
    const down = direction[1] < 0 ? -eye[1] / direction[1] : Infinity;
    if (down >= far) {
      const distance = Math.min(far, 60);
      return { colour: onWall(eye[0] + direction[0] * distance, eye[1] + direction[1] * distance), distance };
    }
    const [x, z] = [eye[0] + direction[0] * down, eye[2] + direction[2] * down];
    const behind = depth - z;
    const image = onWall(
      x + (direction[0] / Math.max(0.1, direction[2])) * behind,
      (-direction[1] / Math.max(0.1, direction[2])) * behind,
    );
    return { colour: add(times(ground, 0.6), times(image, 0.28)), distance: down, shaded: 0.3, mirror: 0.25 };
  };
}
