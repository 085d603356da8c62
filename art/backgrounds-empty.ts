// What empty lists and notices show: the ball, with what the screen is about.
import { mascot } from './mascot';
import type { Picture } from './render';
import { at, box, circle, drawing, ellipse, shape, stroked } from './shapes';
import { star } from './treasure';

/**
 * The scene helpers take their colours from here, so one scene can be drawn on a light or a dark
 * page.
 */
interface Tones {
  ground: string;
  line: string;
  fill: string;
  accent: string;
}
const day: Tones = { ground: '#EEF0F4', line: '#D3D8E0', fill: '#F6F7FA', accent: '#FBD9AE' };
/**
 * Used for a single picture, the blank of live_Horizontal, which repeats the day scene of
 * home/img_blank.
 */
const night: Tones = { ground: '#3A3B40', line: '#56585F', fill: '#46484E', accent: '#7C6543' };

/**
 * The coordinates below are written for a square of 135; changing this number alone would resize
 * the canvas and leave the drawings where they are.
 */
const size = 135;
/**
 * The left cloud is filled with the ground tone. The right one is paler and needs an outline in
 * that tone to stand out; only `papers` asks for it.
 */
const clouds = ({ fill, ground }: Tones, right = false) =>
  shape('M14 40a6 6 0 0 1 6-6 9 9 0 0 1 17-1 6 6 0 0 1 2 12H19a5 5 0 0 1-5-5z', ground) +
  (right
    ? shape(
        'M96 27a5 5 0 0 1 5-5 7 7 0 0 1 13-1 5 5 0 0 1 2 10h-15a4 4 0 0 1-5-4z',
        fill,
        `stroke="${ground}"`,
      )
    : '');
const ground = ({ ground }: Tones) => ellipse(67.5, 113, 56, 10, ground);
/**
 * Three blades spring from one foot at (x, 114), just below the middle of the ground's ellipse.
 */
const grass = (x: number, { accent }: Tones) =>
  stroked(`M${x} 114c0-5-2-8-4-9M${x} 114c0-6 0-9 1-12M${x} 114c1-4 3-7 5-7`, accent, 1.8);

function goal(tones: Tones): string {
  // Posts and cross lines are joined into one path, so the whole net is a single stroke.
  const net =
    [30, 40, 50, 60, 70, 80, 90, 100].map((x) => `M${x} 52v56`).join('') +
    [62, 72, 82, 92, 102].map((y) => `M24 ${y}h87`).join('');
  // The net goes first so that the thicker frame lies over it. Comparing the ground colour tells
  // day from night: by day the net is paler than the frame, by night it shares the frame's tone.
  return (
    stroked(net, tones.ground === day.ground ? '#E6E9EE' : tones.line, 1) +
    stroked('M21 110V50h93v60', tones.line, 4)
  );
}
const snores = stroked('M91 37h5l-5 6h5', '#F6B265', 1.8) + stroked('M102 22h8l-8 9h8', '#F6B265', 2.3);

/**
 * A function, unlike the other scenes, because it is drawn in both tones. The ground follows the
 * goal and hides the feet of its posts, which end at y 110 inside the ellipse.
 */
const noMatches = (tones: Tones) =>
  clouds(tones) +
  goal(tones) +
  ground(tones) +
  grass(22, tones) +
  grass(110, tones) +
  at(67, 86, mascot({ mood: 'asleep' }), 1, -8) +
  snores;

/**
 * The board is painted over the top of its pole. The magnifier comes last and is placed to meet
 * the mascot's `right` point: 52 + 33 * 0.95 = 83.4 and 76 - 8 * 0.95 = 68.4, where the handle
 * begins. Moving one means moving the other.
 */
const nothingFound =
  clouds(day) +
  ground(day) +
  grass(28, day) +
  stroked('M104 112V40', day.line, 4) +
  box(82, 26, 40, 28, 3, '#fff', `stroke="${day.line}" stroke-width="3"`) +
  box(95, 35, 14, 11, 1, 'none', `stroke="${day.line}" stroke-width="2"`) +
  stroked('M93 55h18', '#F2574E', 3) +
  stroked('M94 57l3 11h10l3-11M98 57l6 11M106 57l-6 11', day.line, 1.3) +
  at(52, 76, mascot({ mood: 'look', left: [-30, 16], right: [33, -8], stands: true }), 0.95) +
  at(
    90,
    62,
    circle(0, 0, 9.5, '#DFF1FF', 'opacity=".75"') +
      circle(0, 0, 9.5, 'none', 'stroke="#3F454B" stroke-width="2.6"') +
      stroked('M-6.8 6.8-11.5 12', '#3F454B', 3.4),
    0.9,
  );

/**
 * The three dots are spaced around x -2, the middle of a bubble that reaches from -29 to 25. The
 * envelope is painted after the mascot, over its `right` point.
 */
const noMessages =
  clouds(day) +
  ground(day) +
  grass(112, day) +
  at(
    94,
    40,
    shape(
      'M-22-14h40a7 7 0 0 1 7 7V7a7 7 0 0 1-7 7H-8l-9 8v-8h-5a7 7 0 0 1-7-7V-7a7 7 0 0 1 7-7z',
      '#fff',
      `stroke="${day.line}" stroke-width="2.5"`,
    ) + [-13, -2, 9].map((x) => circle(x, 0, 2.6, day.accent)).join(''),
  ) +
  at(57, 76, mascot({ mood: 'smile', left: [-31, -4], right: [30, 14], stands: true }), 0.95) +
  at(
    93,
    93,
    box(-15, -10, 30, 20, 3, '#fff', 'stroke="#3F454B" stroke-width="2"') +
      stroked('M-14-8 0 3 14-8', '#3F454B', 2) +
      circle(0, 3, 3.4, '#F2574E'),
    1,
    8,
  );

/**
 * Each row is x, y, colour and turn. The slip is drawn around the origin, so it turns about its
 * own middle. `as const` keeps the rows as tuples, so that x stays a number and the colour a
 * string.
 */
const confetti = (
  [
    [18, 38, '#F2574E', 20],
    [32, 22, '#6FB1FF', -30],
    [106, 24, '#F6B265', 40],
    [118, 46, '#5CCB9A', 10],
    [50, 14, '#F6B265', 70],
    [88, 12, '#F2574E', -20],
    [12, 62, '#5CCB9A', 50],
    [122, 70, '#6FB1FF', -50],
  ] as const
)
  .map(([x, y, paint, turn]) => at(x, y, box(-3, -1.5, 6, 3, 1, paint), 1, turn))
  .join('');

const approved =
  ground(day) +
  confetti +
  at(67, 76, mascot({ mood: 'laugh', left: [-32, -20], right: [32, -20], stands: true }), 0.95) +
  at(
    99,
    50,
    box(-3, -2, 6, 16, 3, '#3F454B') + circle(0, -6, 6, '#8A9098') + stroked('M-5-6H5', '#C6CAD0', 1.2),
    1,
    20,
  ) +
  star(36, 48, 6, '#FFC23D');

const papers =
  clouds(day, true) +
  ground(day) +
  grass(24, day) +
  at(
    91,
    72,
    box(-22, -32, 44, 60, 5, '#fff', `stroke="${day.line}" stroke-width="2.5"`) +
      box(-9, -36, 18, 8, 3, '#F6B265') +
      circle(-9, -13, 6, day.accent) +
      stroked('M2-16h12M2-10h8M-14 2h28M-14 10h28M-14 18h16', day.line, 2.6),
    1,
    6,
  ) +
  at(50, 77, mascot({ mood: 'smile', left: [-30, 14], right: [31, 2], stands: true }), 0.95) +
  at(
    83,
    74,
    shape('M-2.5-16h5V4L0 10l-2.5-6z', '#F2574E') +
      shape('M-2.5 4h5L0 10z', '#FFE2B8') +
      shape('M-2.5-16h5v3.5h-5z', '#3F454B'),
    1,
    32,
  );

/**
 * The headset sits in the same group as the mascot, so both shrink by 0.95 together and its cups
 * stay even, from 23 to 31 on either side.
 */
const service =
  clouds(day) +
  ground(day) +
  grass(26, day) +
  grass(114, day) +
  at(
    101,
    40,
    shape(
      'M-16-12h32a6 6 0 0 1 6 6V6a6 6 0 0 1-6 6H-4l-8 7v-7h-4a6 6 0 0 1-6-6V-6a6 6 0 0 1 6-6z',
      '#FBD9AE',
    ) + stroked('M-11-3h22M-11 4h13', '#fff', 3),
  ) +
  at(
    62,
    76,
    mascot({ mood: 'smile', left: [-31, -6], right: [31, 8], stands: true }) +
      stroked('M-27-2C-29-39 29-39 27-2', '#3F454B', 3.6) +
      box(-31, -8, 8, 16, 4, '#3F454B') +
      box(23, -8, 8, 16, 4, '#3F454B') +
      stroked('M-27 8c0 8 6 12 14 13', '#3F454B', 2.2) +
      circle(-11.5, 21, 2.8, '#F2574E'),
    0.95,
  );

const empty = (name: string, content: string): Picture => drawing(name, size, size, content);

export const emptyStates: Picture[] = [
  empty('home/img_blank', noMatches(day)),
  empty('live_Horizontal/blank', noMatches(night)),
  empty('common/img_blank', nothingFound),
  empty('video_message/blank_message', noMessages),
  empty('personal_center/blank', approved),
  empty('personal_center/blank_write', papers),
  empty('personal_center/blank_service', service),
];
