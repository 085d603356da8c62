// Stadiums and balls: what the app's larger pictures are put together from.
import { circle, defs, ellipse, linear, radial, shape, stroked } from './shapes';

/**
 * Coordinates x, y and z. The first two go into the SVG as they are, so y points down, and
 * positive z counts as facing the viewer.
 */
type Point = [number, number, number];
/**
 * Goes the share `t` of the way from `a` to `b` rather than summing them: 0 gives `a`, 1 gives
 * `b`, and 0.36 a point 36% along the edge.
 */
const add = (a: Point, b: Point, t: number): Point => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
];
/**
 * Needs a point away from the origin, as a length of zero would give NaN.
 */
const onSphere = (p: Point): Point => {
  const length = Math.hypot(...p);
  return [p[0] / length, p[1] / length, p[2] / length];
};
/**
 * Turns by `ax` about the x axis first and then by `ay` about the y axis, both in radians.
 * Swapping the two would show another side of the ball.
 */
function turned([x, y, z]: Point, ax: number, ay: number): Point {
  const [y1, z1] = [y * Math.cos(ax) - z * Math.sin(ax), y * Math.sin(ax) + z * Math.cos(ax)];
  return [x * Math.cos(ay) + z1 * Math.sin(ay), y1, -x * Math.sin(ay) + z1 * Math.cos(ay)];
}
/**
 * Flattens by dropping z, and scales the unit sphere to radius `r`. Callers put the leading M in
 * front and decide beforehand what is visible.
 */
const trace = (points: Point[], r: number) =>
  points.map(([x, y]) => `${(x * r).toFixed(1)} ${(y * r).toFixed(1)}`).join('L');

/** A football, seen from any side: the twelve corners of an icosahedron carry its black patches. */
export function football(r: number, ax = 0.35, ay = 0.5, light = '#FFFFFF', patch = '#2A2D33'): string {
  const g = (1 + Math.sqrt(5)) / 2;
  const corners = [-1, 1].flatMap((a) =>
    [-g, g].flatMap((b): Point[] => [
      [0, a, b],
      [a, b, 0],
      [b, 0, a],
    ]),
  );
  // With corners built from 1 and the golden ratio, neighbours lie 2 apart, like [0, 1, g] and [0,
  // -1, g], and the next nearest about 3.24. This holds only for the raw corners, not for points
  // already passed through `onSphere`.
  const joined = (a: Point, b: Point) =>
    Math.abs(Math.hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]) - 2) < 0.01;
  // Five points on the straight line are pushed out to the sphere before turning, so that edges
  // bow with the ball.
  const arc = (from: Point, to: Point) =>
    [0, 0.25, 0.5, 0.75, 1].map((t) => turned(onSphere(add(from, to, t)), ax, ay));
  let patches = '';
  let seams = '';
  for (const corner of corners) {
    const around = corners.filter((other) => joined(corner, other));
    // The five neighbours come in the order of `corners`, not around the patch. Each step picks an
    // unused one that touches the last, otherwise the outline would cross itself.
    const ring = [around[0]!];
    while (ring.length < 5)
      ring.push(around.find((next) => !ring.includes(next) && joined(next, ring.at(-1)!))!);
    // A patch corner sits 36% of the way to each neighbour. `% 5` leads from the last neighbour
    // back to the first and closes the pentagon.
    const edge = ring.flatMap((other, i) =>
      arc(add(corner, other, 0.36), add(corner, ring[(i + 1) % 5]!, 0.36)),
    );
    if (edge.some(([, , z]) => z > 0)) {
      // Points on the far side move out to the ball's rim, so a patch that is half hidden ends at
      // the outline instead of folding back over the front.
      const rim = edge.map((p): Point => (p[2] >= 0 ? p : onSphere([p[0], p[1], 0])));
      patches += `M${trace(rim, r)}Z`;
    }
    for (const other of around) {
      // The seam fills the middle 28% between two patches. Each is found from both its ends, but
      // as all seams share one path, the overlap does not darken under the opacity.
      const line = arc(add(corner, other, 0.36), add(corner, other, 0.64));
      if (line.every(([, , z]) => z > 0)) seams += `M${trace(line, r)}`;
    }
  }
  return (
    defs(
      `<radialGradient id="fb${r}" cx=".36" cy=".3" r=".78"><stop offset=".1" stop-color="#fff" stop-opacity=".3"/>` +
        `<stop offset=".45" stop-color="#3A3F52" stop-opacity=".02"/><stop offset=".8" stop-color="#20243A" stop-opacity=".42"/>` +
        `<stop offset="1" stop-color="#10121F" stop-opacity=".72"/></radialGradient>`,
    ) +
    circle(0, 0, r, light) +
    stroked(seams, patch, r * 0.024, 'opacity=".55"') +
    shape(patches, patch) +
    circle(0, 0, r, `url(#fb${r})`)
  );
}

export function basketball(r: number): string {
  // Cuts the unit sphere with a plane `offset` from its centre, across x for axis 0 and across y
  // for 1. An offset of 0.62 leaves a circle of radius √(1 − 0.3844) ≈ 0.78.
  const circleAt = (offset: number, axis: 0 | 1): string => {
    const radius = Math.sqrt(1 - offset * offset);
    let path = '';
    let drawn = false;
    // Steps of 5 degrees; the 73rd point repeats the first and closes the circle.
    for (let i = 0; i <= 72; i++) {
      const [c, s] = [radius * Math.cos((i * Math.PI) / 36), radius * Math.sin((i * Math.PI) / 36)];
      const [x, y, z] = turned(axis === 0 ? [offset, c, s] : [c, offset, s], 0.4, 0.5);
      // After a hidden point the path starts anew with M, so the far side stays a gap and is not
      // bridged by a straight line.
      if (z >= 0) path += `${drawn ? 'L' : 'M'}${(x * r).toFixed(1)} ${(y * r).toFixed(1)}`;
      drawn = z >= 0;
    }
    return path;
  };
  const seams = circleAt(0, 0) + circleAt(0, 1) + circleAt(0.62, 0) + circleAt(-0.62, 0);
  return (
    defs(linear(`bb${r}`, 60, '#FFB25E', '#E9772B', '#B74B17')) +
    circle(0, 0, r, `url(#bb${r})`) +
    stroked(seams, '#4A2413', r * 0.045) +
    ellipse(-r * 0.38, -r * 0.5, r * 0.3, r * 0.16, '#fff', 'opacity=".22" transform="rotate(-35)"')
  );
}

/** A row of lamps on a mast, with its glow. */
export function floodlight(x: number, y: number, size: number): string {
  const glow = '#FFE8C0';
  // Four columns by two rows centred on x, y: the outer columns lie 0.75 of `size` to either side.
  const lamps = [0, 1, 2, 3].flatMap((column) =>
    [0, 1].map((row) =>
      circle(x + (column - 1.5) * size * 0.5, y + (row - 0.5) * size * 0.5, size * 0.17, '#FFFDF5'),
    ),
  );
  return (
    defs(radial(`fl`, [0, glow, 0.75], [0.35, glow, 0.22], [1, glow, 0])) +
    circle(x, y, size * 5, 'url(#fl)') +
    lamps.join('')
  );
}

/** A beam from a lamp at x, y towards a spot on the ground. */
export const beam = (x: number, y: number, toX: number, toY: number, width: number): string =>
  defs(linear('beam', 90, [0, '#FFE2B0', 0.26], [1, '#FFE2B0', 0])) +
  shape(`M${x - 3} ${y}h6L${toX + width} ${toY}H${toX - width}z`, 'url(#beam)');

/** Spectators as points of light, the same on every run. */
function crowd(
  x: number,
  y: number,
  width: number,
  height: number,
  step: number,
  paints: string[],
  bow = 0,
): string {
  let seed = 7;
  // The product stays below 2^53, so the arithmetic is exact. The seed starts afresh in each call,
  // and equal arguments give equal dots.
  const next = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
  const dots = paints.map(() => '');
  for (let row = 0; row * step < height; row++) {
    for (let column = 0; column * step < width; column++) {
      // The factor 1.7 leaves seats empty: with four paints the pick runs from 0 to 6, and 4 to 6
      // draw nothing, so about 59% are filled.
      const pick = Math.floor(next() * paints.length * 1.7);
      const jitter = next() * step * 0.4;
      if (pick >= paints.length) continue;
      const px = x + column * step + jitter;
      const across = (px - x) / width - 0.5;
      // Lowers the row by the full `bow` in the middle and by nothing at the sides, to follow the
      // curved edge of the stand.
      const py = y + row * step + bow * (0.25 - across * across) * 4;
      // A line of almost no length, which the round caps of `stroked` turn into a dot.
      dots[pick] += `M${px.toFixed(1)} ${py.toFixed(1)}h.01`;
    }
  }
  return dots.map((d, i) => stroked(d, paints[i]!, step * 0.5)).join('');
}

export interface Ground {
  sky: [string, string, string];
  /** Two tones of the mown stripes or floorboards. */
  field: [string, string];
  lines: string;
  crowd: string[];
  glow: string;
}
export const nightPitch: Ground = {
  sky: ['#14171F', '#262B38', '#4A4A4E'],
  field: ['#2B5A45', '#33694F'],
  lines: '#CFE8D8',
  crowd: ['#8C93A6', '#E9B77D', '#6B7286', '#C9CCD6'],
  glow: '#FFE8C0',
};
export const nightCourt: Ground = {
  ...nightPitch,
  sky: ['#17151C', '#30272C', '#5A4337'],
  field: ['#A8683A', '#B87644'],
  lines: '#FFE9CF',
};
export const goldenPitch: Ground = {
  ...nightPitch,
  sky: ['#1B1D24', '#3A3330', '#8A6437'],
  field: ['#6B4F2E', '#7A5B36'],
  lines: '#FFDDAE',
};

/** A full stadium seen from behind the goal line; the field begins at `horizon`. */
export function stadium(width: number, height: number, look: Ground, horizon = 0.72): string {
  const far = height * horizon;
  const stand = height * 0.26;
  const middle = width / 2;
  const seat = Math.min(height * 0.022, width * 0.0125);
  const deep = height - far;
  // `spread` places stripe edges along the bottom of the picture and `near` along the horizon.
  // Both reach past the sides, so the field leaves no gaps there, and their different widths give
  // the perspective.
  const spread = (share: number) => middle + (share - 0.5) * width * 2.4;
  const near = (share: number) => middle + (share - 0.5) * width * 1.16;
  const stripes = Array.from({ length: 12 }, (_, i) =>
    shape(
      `M${near(i / 12)} ${far}L${near((i + 1) / 12)} ${far}L${spread((i + 1) / 12)} ${height}L${spread(i / 12)} ${height}z`,
      look.field[i % 2]!,
    ),
  ).join('');
  // Painted from back to front, with the shade last over the whole field. The gradient ids are
  // fixed, so a drawing should hold only one stadium.
  return (
    defs(
      linear('sky', 90, look.sky[0], look.sky[1], look.sky[2]),
      linear('haze', 90, [0, look.glow, 0], [0.75, look.glow, 0.16], [1, look.glow, 0]),
      linear('shade', 90, [0, '#10131A', 0.15], [1, '#10131A', 0.6]),
    ) +
    shape(`M0 0h${width}v${height}H0z`, 'url(#sky)') +
    shape(
      `M0 ${far - stand * 1.35}Q${middle} ${far - stand * 0.75} ${width} ${far - stand * 1.35}V${far}H0z`,
      '#1D2029',
    ) +
    crowd(0, far - stand * 1.22, width, stand * 0.62, seat, look.crowd, stand * 0.26) +
    shape(
      `M0 ${far - stand * 0.5}Q${middle} ${far - stand * 0.08} ${width} ${far - stand * 0.5}V${far}H0z`,
      '#262A35',
    ) +
    crowd(0, far - stand * 0.4, width, stand * 0.22, seat * 1.2, look.crowd, stand * 0.18) +
    shape(`M0 ${far - stand}h${width}v${stand}H0z`, 'url(#haze)') +
    stripes +
    stroked(`M0 ${far}H${width}`, look.lines, 1, 'opacity=".7"') +
    stroked(
      `M${middle - width * 0.2} ${far}l${-width * 0.07} ${deep * 0.34}h${width * 0.54}l${-width * 0.07} ${-deep * 0.34}`,
      look.lines,
      1,
      'opacity=".6"',
    ) +
    ellipse(
      middle,
      height,
      width * 0.26,
      deep * 0.3,
      'none',
      `stroke="${look.lines}" stroke-width="1.2" opacity=".6"`,
    ) +
    shape(`M0 ${far}h${width}v${deep}H0z`, 'url(#shade)')
  );
}
