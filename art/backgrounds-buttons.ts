// Button grounds that the app stretches, and small buttons that carry their own words.
import { colour } from './palette';
import type { Picture } from './render';
import { at, box, circle, defs, drawing, linear, shape, stroked, words } from './shapes';
import { line, solid } from './glyphs';
import { coin } from './treasure';

const { white, gold, grey } = colour;
/**
 * Each picture that fills with url(#g) has to carry this definition in its own content, because
 * the reference is looked up inside the picture.
 */
const golden = defs(linear('g', 0, '#F2BA78', '#E2984C'));

/** A ground for any width: its corners are flat enough to look round on short and on long buttons. */
function ground(name: string, fill: string, definitions = ''): Picture {
  const [width, height] = [250, 44];
  // On the 250 by 44 drawing this gives radii of 7.5 and 5.28. Squeezed to a width of 176 at the
  // same height, the horizontal radius becomes 7.5 * 176 / 250 = 5.28 and the corner is a true
  // quarter circle; wider buttons flatten it.
  const corner = `rx="${width * 0.03}" ry="${height * 0.12}"`;
  return drawing(
    name,
    width,
    height,
    `${definitions}<rect width="${width}" height="${height}" ${corner} fill="${fill}"/>`,
  );
}

/**
 * Only the golden grounds pass definitions, as the others have a plain fill. The last picture
 * keeps its box 0.75 away from each side, so that the outline, which straddles the box's edge,
 * isn't cut off.
 */
const grounds = [
  ...['common/button_default', 'common/bigbutton', 'common/bigbutton2', 'mobile_Live/button'].map((name) =>
    ground(name, 'url(#g)', golden),
  ),
  ground('common/button_selected', '#FFF1DE'),
  ground('common/bigbutton_pressed', '#E2BC8F'),
  ground('common/button_forbid', '#C3C8CF'),
  ground('common/bigbutton2_forbid', '#C3C8CF'),
  drawing(
    'mobile_Live/button3',
    210,
    40,
    box(0.75, 0.75, 208.5, 38.5, 4, white, 'fill-opacity=".1" stroke="#fff" stroke-opacity=".7"'),
  ),
];

/**
 * Each look is a key in the three tables inside `button`, for fill, ink and extra attributes, so a
 * new one needs an entry in all of them.
 */
type Look = 'gold' | 'quiet' | 'outline' | 'glass';
/** A button with words, inset where the app gives it room to be touched. */
function button(
  name: string,
  [width, height]: [number, number],
  text: string,
  look: Look,
  options: { inset?: [number, number]; r?: number; size?: number } = {},
): Picture {
  const { inset = [0, 0], r = 4, size = 12 } = options;
  // The inset is taken off both sides: 48 by 30 with [2, 4] leaves a box of 44 by 22, while the
  // picture keeps its full size.
  const [w, h] = [width - 2 * inset[0], height - 2 * inset[1]];
  const fills = { gold: 'url(#g)', quiet: '#E4E7EB', outline: gold, glass: white };
  const inks = { gold: white, quiet: grey, outline: gold, glass: white };
  // Outline and glass reuse a solid colour from `fills` and thin it here, so their words stay
  // opaque while the ground shows through.
  const more = {
    gold: '',
    quiet: '',
    outline: `fill-opacity=".1" stroke="${gold}"`,
    glass: 'fill-opacity=".22"',
  }[look];
  // A stroke one unit wide lies half outside its path. Moving the outlined box in by 0.5 and
  // shrinking it by 1 keeps the line whole: 88 by 32 becomes 87 by 31.
  const edge = look === 'outline' ? 0.5 : 0;
  // The words are centred on the whole picture, which is also the centre of the box because the
  // inset is equal on opposite sides.
  return drawing(
    name,
    width,
    height,
    golden +
      box(inset[0] + edge, inset[1] + edge, w - 2 * edge, h - 2 * edge, r, fills[look], more) +
      words(text, width / 2, height / 2, size, inks[look]),
  );
}

/**
 * The radius is half of the 22 units of height that the inset leaves, so the ends are full half
 * circles. The cast keeps `inset` a pair; otherwise it would be inferred as number[] and refused
 * by `button`.
 */
const follow = { inset: [2, 4] as [number, number], r: 11 };
/**
 * Within a picture, later pieces are painted over earlier ones, so grounds come first and words
 * last. A radius of half the inner height gives round ends: 70 by 40 with inset [5, 7] leaves a
 * height of 26, hence 13.
 */
const written = [
  button('live/buttom_follow', [48, 30], '关注', 'gold', follow),
  button('live/button_followed', [48, 30], '已关注', 'glass', { ...follow, size: 11 }),
  button('live/botton_follow2', [188, 49], '+ 关注', 'gold', { r: 0, size: 16 }),
  button('live/botton_followed2', [188, 49], '已关注', 'quiet', { r: 0, size: 16 }),
  button('live_Horizontal/button_focus', [70, 40], '+ 关注', 'gold', { inset: [5, 7], r: 13 }),
  button('live_Horizontal/icon_focused', [70, 40], '已关注', 'outline', { inset: [5, 7], r: 13 }),
  button('live_Horizontal/button_prediction', [64, 28], '去预言', 'gold', { r: 14 }),
  button('live_Horizontal/button_change_equipment', [88, 32], '更换设备', 'outline'),
  button('live_Horizontal/button_quit', [88, 32], '退出投屏', 'gold'),
  button('live/buttom_send', [60, 32], '发送', 'gold', { size: 14 }),
  button('video_message/buttom_send', [60, 32], '发送', 'gold', { size: 14 }),
  button('mobile_Live/go_on_live', [210, 40], '继续直播', 'gold', { size: 18 }),
  button('task/button_GO', [60, 28], '去完成', 'outline', { r: 14 }),
  button('task/button_wait_for_taking', [60, 28], '领取', 'gold', { r: 14 }),
  button('task/button_finish_taking', [60, 28], '已领取', 'quiet', { r: 14 }),
  button('distribution/button_earn', [84, 32], '去赚钱', 'gold', { r: 16, size: 14 }),
  drawing(
    'sign_in/button_sign_in2',
    76,
    28,
    golden + box(0, 0, 76, 28, 14, 'url(#g)') + at(8, 5, coin, 0.75) + words('签到', 47, 14, 13, white),
  ),
  drawing(
    'task/button_exchange',
    106,
    52,
    defs(linear('t', 90, '#FFFDF8', '#FFE7C4')) +
      shape(
        'M8 6h90a5 5 0 0 1 5 5v9a6 6 0 0 0 0 12v9a5 5 0 0 1-5 5H8a5 5 0 0 1-5-5v-9a6 6 0 0 0 0-12v-9a5 5 0 0 1 5-5z',
        'url(#t)',
      ) +
      stroked('M34 12v28', '#E8B67A', 1.2, 'stroke-dasharray="1 4"') +
      at(9, 16, solid('gift', '#E8833A'), 0.84) +
      words('去兑换', 67, 26, 14, '#A4571B'),
  ),
  drawing('task/make_point_bg', 84, 26, box(0, 0, 84, 26, 13, white, 'fill-opacity=".92"')),
  drawing(
    'competition/button_data',
    85,
    80,
    defs(linear('d', 45, '#F8C78A', '#E39A4A')) +
      shape('M85 16H37a24 24 0 0 0 0 48h48z', '#000', 'opacity=".12" transform="translate(0 2)"') +
      shape('M85 16H37a24 24 0 0 0 0 48h48z', 'url(#d)') +
      circle(37, 40, 18.5, white, 'opacity=".95"') +
      at(25.6, 28.6, solid('chart-2', '#DE8F3C'), 0.95) +
      words('数据', 70, 40, 12, white),
  ),
  drawing(
    'competition/button_back',
    28,
    107.5,
    defs(linear('d', 45, '#F8C78A', '#E39A4A')) +
      shape('M0 0h16a12 12 0 0 1 12 12v83.5a12 12 0 0 1-12 12H0z', 'url(#d)') +
      at(5, 8, line('tv', white), 0.7) +
      ['返', '回', '直', '播'].map((sign, i) => words(sign, 13.5, 38 + i * 15.5, 12, white)).join(''),
  ),
];

export const buttons: Picture[] = [...grounds, ...written];
