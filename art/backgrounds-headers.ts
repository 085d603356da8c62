// Wide pictures behind headers, the launch picture and the default cover.
import { colour } from './palette';
import type { Picture } from './render';
import {
  beam,
  basketball,
  floodlight,
  football,
  goldenPitch,
  nightCourt,
  nightPitch,
  stadium,
  type Ground,
} from './scenery';
import { at, box, circle, defs, drawing, ellipse, linear, radial, shape } from './shapes';

const { gold, white } = colour;

/**
 * One lamp stands a tenth of the width from each side: at 37.5 and 337.5 for a width of 375.
 */
const lights = (width: number, y: number, size: number) =>
  floodlight(width * 0.1, y, size) + floodlight(width * 0.9, y, size);
/** A stadium by night, dimmed so that white words can lie on it. */
const night = (width: number, height: number, look: Ground, horizon?: number, dimmed = 0.34) =>
  stadium(width, height, look, horizon) +
  lights(width, height * 0.2, height * 0.035) +
  box(0, 0, width, height, 0, '#12151C', `opacity="${dimmed}"`);

/** Thin arcs like those on a court, for calm coloured grounds. */
const arcs = (x: number, y: number, paint: string, opacity: number) =>
  [36, 62, 92, 126]
    .map((r) => circle(x, y, r, 'none', `stroke="${paint}" stroke-width="1" opacity="${opacity}"`))
    .join('');

/**
 * The arcs and the ball share a centre given as a share of the size, so it moves with the height:
 * (322.5, 44) at 220 high, (322.5, 33) at 165. The smallest arc, 36, clears the ball's radius of
 * 26.
 */
const goldenHeader = (width: number, height: number) =>
  defs(linear('gh', 35, '#F4BE7E', '#E59C50', '#C97D36')) +
  box(0, 0, width, height, 0, 'url(#gh)') +
  arcs(width * 0.86, height * 0.2, white, 0.22) +
  at(width * 0.86, height * 0.2, football(26, 0.4, 0.6, '#FFE3BD', '#D98C42'), 1);
/**
 * The golden glow is sized by the picture and runs past its right edge, which cuts it: at 375 wide
 * its centre is 337.5 and its radius 187.5. It lies under the arcs.
 */
const darkHeader = (width: number, height: number) =>
  defs(linear('dh', 40, '#4A4F58', '#2C3038', '#23262D'), radial('dg', [0, gold, 0.4], [1, gold, 0])) +
  box(0, 0, width, height, 0, 'url(#dh)') +
  ellipse(width * 0.9, height * 0.1, width * 0.5, height * 0.8, 'url(#dg)') +
  arcs(width * 0.88, height * 0.22, gold, 0.28);

function launch(): string {
  // The same size is given again where `headers` draws this picture, and the two have to agree.
  const [width, height] = [375, 812];
  // Centre and radius of the ball. The trails, the glow and the beams are worked out from them,
  // but the sparks and the shadow's height are fixed and won't follow a move.
  const [x, y, r] = [205, 486, 92];
  // The tail leaves the ball, runs off the left edge to x -60 and comes back. `side` narrows it at
  // the ball, and `tail` lowers its far end: 16 moves that from y 786 to 802. With `side` 1 it
  // starts at (122.2, 504.4) and returns to (255.6, 555), both about 85 from the centre, so the
  // ball of radius 92 covers the blunt end.
  const trail = (side: number, tail: number, opacity: number) =>
    shape(
      `M${x - r * 0.9 * side} ${y + r * 0.2}C${x - 90 * side} ${y + 150} ${60 - tail} ${y + 230} ${-60} ${y + 300 + tail}` +
        `C${90} ${y + 290 + tail} ${x + 40 * side} ${y + 200} ${x + r * 0.55 * side} ${y + r * 0.75}z`,
      'url(#trail)',
      `opacity="${opacity}"`,
    );
  const sparks = [
    [96, 640, 2.4],
    [132, 690, 1.6],
    [60, 700, 1.8],
    [170, 640, 1.4],
    [40, 742, 2.6],
    [118, 742, 1.4],
    [296, 420, 1.6],
    [312, 470, 2.2],
    [92, 560, 1.6],
    [302, 380, 1.2],
  ];
  // The order sets the depth. The dark shade at the top precedes the lamps so they stay bright,
  // and the ball comes last to cover where the trails begin. The look is a copy of nightPitch with
  // another sky, so other pictures keep theirs.
  return (
    stadium(width, height, { ...nightPitch, sky: ['#0E1119', '#1E2432', '#5B4A3C'] }, 0.63) +
    defs(
      linear('trail', -42, [0.05, gold, 0], [0.55, '#F4A94F', 0.5], [1, '#FFE6B8', 0.95]),
      radial('aura', [0, '#FFD9A0', 0.75], [0.45, '#FFB860', 0.25], [1, '#FFB860', 0]),
      radial('under', [0, '#05070B', 0.6], [1, '#05070B', 0]),
      linear('top', 90, [0, '#0B0D13', 0.8], [1, '#0B0D13', 0]),
    ) +
    box(0, 0, width, 240, 0, 'url(#top)') +
    [
      [44, 130],
      [331, 130],
    ]
      .map(([lampX, lampY]) => beam(lampX!, lampY!, x, 640, 130) + floodlight(lampX!, lampY!, 15))
      .join('') +
    ellipse(x + 10, 672, 120, 16, 'url(#under)') +
    circle(x, y, 200, 'url(#aura)') +
    trail(1, 0, 0.75) +
    trail(0.62, 16, 0.8) +
    sparks.map(([sx, sy, size]) => circle(sx!, sy!, size!, '#FFE2AE', 'opacity=".85"')).join('') +
    at(x, y, football(r, 0.42, 0.35, '#FFF9EF', '#26262B'))
  );
}

/** A table's or a dialog's head in a side's colour. */
const sideBand = (name: string, width: number, height: number, from: string, to: string, r: number) =>
  drawing(
    `competition/${name}`,
    width,
    height,
    defs(linear('sb', 0, from, to)) +
      shape(
        `M0 ${height}V${r}a${r} ${r} 0 0 1 ${r}-${r}h${width - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${height - r}z`,
        'url(#sb)',
      ) +
      shape(
        `M${width * 0.55} 0h${width * 0.12}L${width * 0.6} ${height}h-${width * 0.12}z`,
        white,
        'opacity=".08"',
      ) +
      shape(
        `M${width * 0.72} 0h${width * 0.05}L${width * 0.7} ${height}h-${width * 0.05}z`,
        white,
        'opacity=".08"',
      ),
  );

/**
 * The cover passes 0 for `dimmed` and so keeps its full brightness, while the two match pictures
 * use 0.46 and differ only in court and ball. Where no horizon is given, `stadium` receives
 * undefined. distribution/BG_content has no ground, so whatever lies behind it shows through. The
 * gradient of distribution/BG ends at 0.42, about y 341 of 812, and its last colour fills the
 * rest. The side bands round only their upper corners, so they can sit flush on what follows.
 */
export const headers: Picture[] = [
  drawing('load', 375, 812, launch(), 2),
  drawing(
    'cover.jpg',
    320,
    180,
    night(320, 180, nightPitch, 0.66, 0) +
      ellipse(160, 150, 34, 5, '#000', 'opacity=".4"') +
      at(160, 116, football(34, 0.4, 0.5)),
    2,
  ),
  drawing(
    'home/BG2',
    375,
    100,
    defs(linear('hb', 90, '#FFE9CB', '#FFF6EA', '#FFFFFF')) +
      box(0, 0, 375, 100, 0, 'url(#hb)') +
      arcs(330, 8, '#F6C284', 0.3),
    2,
  ),
  drawing('live/BG', 375, 200, night(375, 200, goldenPitch), 2),
  drawing('mobile_Live/bg_personal', 375, 140, night(375, 140, goldenPitch), 2),
  // Most of it lies under the lists, and a button where the lamps would hang.
  drawing(
    'competition/bg_competition',
    375,
    150,
    stadium(375, 150, goldenPitch, 0.44) + box(0, 0, 375, 150, 0, '#12151C', 'opacity="0.45"'),
    2,
  ),
  drawing(
    'competition/bg_soccer',
    375,
    250,
    night(375, 250, nightPitch, 0.66, 0.46) + at(187, 214, football(15)),
    2,
  ),
  drawing(
    'competition/bg_basketball',
    375,
    250,
    night(375, 250, nightCourt, 0.66, 0.46) + at(187, 214, basketball(15)),
    2,
  ),
  drawing('personal_center/bg', 375, 210, darkHeader(375, 210), 2),
  drawing('task/BG2', 375, 220, goldenHeader(375, 220), 2),
  drawing('task/BG_market', 375, 165, goldenHeader(375, 165), 2),
  drawing('task/BG', 375, 400, darkHeader(375, 400), 2),
  drawing(
    'distribution/BG',
    375,
    812,
    defs(linear('db', 90, [0, '#F5C387'], [0.22, '#FBE3C4'], [0.42, '#F7F7F9'])) +
      box(0, 0, 375, 812, 0, 'url(#db)'),
    1,
  ),
  drawing(
    'distribution/BG_content',
    375,
    180,
    arcs(318, 40, white, 0.5) + at(318, 40, football(22, 0.4, 0.6, '#FFF1DD', '#EDB06A')),
    2,
  ),
  drawing(
    'distribution/BG3',
    375,
    200,
    defs(linear('d3', 90, [0, '#F2B873'], [0.5, '#F8D6AB'], [1, '#F8D6AB', 0])) +
      box(0, 0, 375, 200, 0, 'url(#d3)') +
      arcs(330, 20, white, 0.4),
    2,
  ),
  sideBand('bg_red', 351, 40, '#FF3F51', '#FF7A80', 4),
  sideBand('bg_blue', 351, 40, '#2B75FF', '#6BA0FF', 4),
  sideBand('bg_red2', 300, 60, '#FF3F51', '#FF7A80', 8),
  sideBand('bg_blue2', 300, 60, '#2B75FF', '#6BA0FF', 8),
];
