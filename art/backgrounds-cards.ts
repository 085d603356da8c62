// Cards, tiles, bars and frames that the app writes on or stretches.
import { colour, radius } from './palette';
import type { Picture } from './render';
import { football } from './scenery';
import {
  at,
  box,
  circle,
  defs,
  drawing,
  ellipse,
  linear,
  radial,
  shape,
  stroked,
  within,
  words,
} from './shapes';
import { solid } from './glyphs';
import { star } from './treasure';

const { gold, white } = colour;

/** One of a prediction's two answers; the slant at its end points at the other. */
const tile = (name: string, from: string, to: string) =>
  drawing(
    `live_Horizontal/prediction_${name}`,
    150,
    59,
    defs(linear('t', 20, from, to)) +
      box(0, 0, 150, 59, 5, 'url(#t)') +
      shape('M104 0h20l-24 59H80z', white, 'opacity=".09"') +
      shape('M132 0h8l-24 59h-8z', white, 'opacity=".09"'),
  );
/**
 * The pale strip over the top 5 of 14 units is painted after the gradient and lightens it. Corners
 * are square, with radius 0. Orange starts from its stronger colour and blue ends on it, so the
 * order of `from` and `to` matters; grey passes the same colour twice and comes out flat.
 */
const bar = (name: string, from: string, to: string) =>
  drawing(
    `live_Horizontal/progressbar_${name}`,
    150,
    14,
    defs(linear('p', 0, from, to)) +
      box(0, 0, 150, 14, 0, 'url(#p)') +
      box(0, 0, 150, 5, 0, white, 'opacity=".14"'),
  );

/**
 * Two popups share this string: the prediction popup fills with `pu`, and the popup's top with
 * `pt`. Each takes both definitions and leaves one unused. The ids must stay in step with the
 * url(#pu) and url(#pt) written in those pictures, since nothing checks them.
 */
const popup = defs(linear('pu', 90, '#FFF1DA', '#FFFFFF'), linear('pt', 20, '#F6C488', '#E59C50'));

/**
 * The outline is 300 wide and runs from y 16 to y 80, so the top 16 units of the picture stay
 * empty. Only the upper corners are rounded, by 12: the top edge is 12 + 276 + 12. It serves
 * twice, as the painted band and as the outline given to `within` for the rings, the largest of
 * which would otherwise reach x 258 + 50 = 308, past the right edge.
 */
const head = 'M0 80V28a12 12 0 0 1 12-12h276a12 12 0 0 1 12 12v52z';

/**
 * Pieces are painted in the order they are joined, so a ground must precede what lies on it.
 * Gradient stops are plain colours or [offset, colour, opacity], and an opacity of 0 lets a side
 * fade out. The corner arcs in BG2 and popup_bg are quarter circles around the picture's corner:
 * radius 40 runs from (311, 150) to (351, 110). In task/level, `side` mirrors seven leaves about x
 * 148; they rise 16 units a step and draw inwards, from 68 away at i = 0 to 68 - 27 = 41 at i = 6,
 * before the shield covers the middle.
 */
export const cards: Picture[] = [
  tile('orange', '#FF9A4D', '#FF6F3D'),
  tile('blue', '#58A6FF', '#3A74F5'),
  tile('grey', '#A9B0BA', '#8B939E'),
  bar('orange_max', '#FF6F3D', '#FFA05A'),
  bar('blue_max', '#6FB1FF', '#3A74F5'),
  bar('grey_max2', '#B6BCC5', '#B6BCC5'),
  drawing(
    'live/present_background',
    263,
    76,
    defs(
      linear('pb', 0, [0, '#E8833A', 0.92], [0.55, '#C9553D', 0.72], [1, '#7A2F3A', 0]),
      linear('pe', 0, [0, '#FFE2AE', 0.9], [1, '#FFE2AE', 0]),
    ) +
      shape('M32 12h231v52H32a26 26 0 0 1 0-52z', 'url(#pb)') +
      stroked('M263 12.5H32a25.5 25.5 0 0 0 0 51h231', 'url(#pe)', 1) +
      star(150, 20, 2.4, '#FFE2AE') +
      star(170, 55, 1.8, '#FFE2AE') +
      star(128, 57, 1.5, '#FFE2AE'),
  ),
  drawing(
    'live_Horizontal/TV_bg',
    300,
    70,
    defs(linear('tv', 0, [0, '#000', 0], [0.25, '#000', 0.6], [0.75, '#000', 0.6], [1, '#000', 0])) +
      box(0, 0, 300, 70, 0, 'url(#tv)'),
  ),
  drawing(
    'live_Horizontal/LOGO',
    135,
    25,
    at(13, 12.5, football(11, 0.4, 0.6, '#FFE9CC', '#9A6A35')) +
      stroked('M29 7h9M31.5 12.5H41M29 18h7', gold, 1.8) +
      words('体育直播', 88, 12.5, 19, gold, 'letter-spacing="2"'),
  ),
  drawing(
    'live_Horizontal/popup_prediction',
    280,
    200,
    popup +
      box(0, 0, 280, 200, radius, 'url(#pu)') +
      within(
        box(0, 0, 280, 200, radius, white),
        circle(246, 34, 44, '#FBD9AE', 'opacity=".35"') + circle(246, 34, 28, '#FBD9AE', 'opacity=".45"'),
      ) +
      at(232, 20, solid('target', gold), 1.2),
  ),
  drawing(
    'live_Horizontal/popup_top',
    300,
    80,
    popup +
      shape(head, 'url(#pt)') +
      within(
        shape(head, white),
        [20, 34, 50].map((r) => circle(258, 34, r, 'none', `stroke="#fff" opacity=".25"`)).join(''),
      ) +
      words('我的预言', 150, 48, 20, white) +
      star(88, 48, 4, '#FFF1DA') +
      star(212, 48, 4, '#FFF1DA'),
  ),
  drawing(
    'mobile_Live/bg_decoration',
    280,
    50,
    defs(radial('de', [0, '#FBD3A0', 0.75], [0.6, '#FDE6C8', 0.35], [1, '#FFF4E4', 0])) +
      ellipse(140, 4, 138, 44, 'url(#de)') +
      star(64, 18, 3, '#F6C284') +
      star(80, 32, 1.8, '#F6C284') +
      star(216, 18, 3, '#F6C284') +
      star(200, 32, 1.8, '#F6C284'),
  ),
  drawing(
    'personal_center/BG_no_effect',
    120,
    74,
    box(0, 0, 120, 74, 0, '#E6E9EE') +
      at(48, 14, solid('videocamera-off', '#B3BAC4')) +
      words('视频已失效', 60, 52, 10, '#8A9098'),
  ),
  drawing(
    'distribution/BG2',
    351,
    150,
    defs(linear('b2', 90, '#FFFFFF', '#FFF8EE')) +
      box(0, 0, 351, 150, radius, 'url(#b2)') +
      [40, 64, 90]
        .map((r) => stroked(`M${351 - r} 150A${r} ${r} 0 0 1 351 ${150 - r}`, '#FBD9AE', 1, 'opacity=".7"'))
        .join(''),
  ),
  drawing(
    'video_message/popup_bg',
    262,
    319,
    defs(linear('pv', 90, [0, '#FFE7C7'], [0.36, '#FFFFFF'])) +
      box(0, 0, 262, 319, radius, 'url(#pv)') +
      [26, 42, 60]
        .map((r) => stroked(`M${262 - r} 0A${r} ${r} 0 0 0 262 ${r}`, '#F6C284', 1, 'opacity=".45"'))
        .join('') +
      words('审核失败', 60, 44, 20, '#7A5428'),
  ),
  drawing(
    'video_message/icon_back',
    42,
    42,
    box(1, 1, 40, 40, 6, '#000', 'fill-opacity=".12" stroke="#fff" stroke-width="2"'),
  ),
  drawing(
    'video_message/button',
    55,
    55,
    defs(linear('vb', 60, '#FBCB8C', '#E08E3E'), radial('vs', [0.6, '#7A4A18', 0.35], [1, '#7A4A18', 0])) +
      circle(27.5, 29.5, 25.5, 'url(#vs)') +
      circle(27.5, 26.5, 23.5, 'url(#vb)') +
      at(14.3, 13.3, solid('videocamera-add', white), 1.1),
  ),
  drawing(
    'video_message/button_camera',
    85,
    85,
    defs(linear('vc', 60, '#FFB26B', '#FF4D5E')) +
      circle(42.5, 42.5, 39, white, 'fill-opacity=".25" stroke="#fff" stroke-width="4"') +
      circle(42.5, 42.5, 30, 'url(#vc)'),
  ),
  drawing(
    'task/level',
    296,
    296,
    defs(
      radial('lg', [0, gold, 0.4], [0.55, gold, 0.12], [1, gold, 0]),
      linear('lr', 60, '#FFE9C6', '#E9A456', '#B67432'),
      linear('lf', 70, '#5A5448', '#2E2D30'),
    ) +
      circle(148, 148, 146, 'url(#lg)') +
      [-1, 1]
        .map((side) =>
          [0, 1, 2, 3, 4, 5, 6]
            .map((i) =>
              at(
                148 + side * (68 - i * i * 0.75),
                186 - i * 16,
                ellipse(0, 0, 4.6, 12, 'url(#lr)'),
                1,
                side * (58 - i * 13),
              ),
            )
            .join(''),
        )
        .join('') +
      shape('M148 84l48 16v44c0 30-20 50-48 64-28-14-48-34-48-64v-44z', 'url(#lr)') +
      shape('M148 93l40 13.5V144c0 25-16 42-40 54-24-12-40-29-40-54v-37.5z', 'url(#lf)') +
      star(148, 84, 9, '#FFE9C6') +
      star(122, 90, 5.5, '#FFD79B') +
      star(174, 90, 5.5, '#FFD79B'),
  ),
];
