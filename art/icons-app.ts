// Icons of the tabs, lists, user centre, news and tasks: mostly on white.
import { colour } from './palette';
import type { Picture } from './render';
import { dot, duo, gold, icons, line, onDisc, path, scaled, solid, tint } from './glyphs';
import { coin, coinStack, giftBox, points } from './treasure';

/**
 * The name gold is left out here because it already stands for the gradient imported from glyphs.
 * That one paints only where its definition is included, as icons and cropped do; the flat colour
 * is written colour.gold.
 */
const { dark, grey, greyLight, white, like, bronze, red } = colour;
/**
 * The tip lies at 7.5, 12 and the arms end at 4.5 and 19.5, so the arrow is level with the middle
 * of the grid.
 */
const back = path('M14.8 4.5 7.5 12l7.3 7.5', dark);
/**
 * The same outline as back in another paint; a change to one shape has to be made in both.
 */
const backWhite = path('M14.8 4.5 7.5 12l7.3 7.5', white);
/**
 * The strokes run from 5.5 to 18.5 and so cross at 12, 12. This is the point scaled works about,
 * which keeps a smaller cross in the middle.
 */
const cross = (paint: string) => path('M5.5 5.5l13 13M18.5 5.5l-13 13', paint);
/**
 * These are filled circles without a stroke, so the line weights that icons sets don't touch them;
 * they grow and shrink with the picture.
 */
const dots = (paint: string) => [5, 12, 19].map((x) => dot(x, 12, 1.8, paint)).join('');
/**
 * onDisc shrinks the tick to 0.6, but scaled first divides its line width, 1.5 / 0.6 = 2.5, so the
 * line is still 1.5 on the grid. The disc has a radius of 12, which icons looks for in the markup
 * to tell that a picture already fills its box.
 */
const tick = (ground: string) => onDisc(path('M5 12.5l4.8 4.8L19 7.6', white), ground, 0.6);
/** The corner of a chosen tile. */
const cornerTick =
  `<path d="M24 0v20a4 4 0 0 1-4 4H0z" fill="${colour.gold}"/>` +
  scaled(path('M5 12.5l4.8 4.8L19 7.6', white), 0.42, 4.5, 4.8);

/**
 * A bare glyph is shown at the size of its group, a pair brings its own size, and the picture is
 * rendered three times as wide: 24 gives 72. Since icons resets line widths from the shown size
 * and scaled keeps them, a factor such as 0.8 shrinks a shape without thinning its lines. Sizes up
 * to 16 are also enlarged to fill the box, unless the markup holds a circle of radius 12, as label
 * does. The folder '.' writes point_icon directly into gold. The order of the colours in duo
 * decides which part is gold, the main or the quieter one.
 */
export const appIcons: Picture[] = [
  ...icons('home', 24, {
    tabar_home_normal: line('home-2', dark),
    tabar_home_selected: scaled(solid('home-2', gold), 1.07),
    tabar_video_normal: line('clapperboard-play', dark),
    tabar_video_selected: scaled(solid('clapperboard-play', gold), 1.07),
    tabar_message_normal: line('chat-round-dots', dark),
    tabar_message_selected: scaled(solid('chat-round-dots', gold), 1.07),
    tabar_mine_normal: line('user', dark),
    tabar_mine_selected: scaled(solid('user', gold), 1.12),
    home_icon_search: [15, line('magnifier', grey)],
    home_icon_search2: [28, scaled(line('magnifier', dark), 0.86)],
    icon_delete1: [20, scaled(cross(grey), 0.8)],
    icon_delete2: [20, line('trash-bin-minimalistic', grey)],
    icon_play2: [55, playDisc()],
    icon_user: [8, solid('user', white)],
    label: [16, onDisc(solid('microphone-3', white), gold, 0.66)],
  }),
  ...icons('competition', 24, {
    tabar_game_normal: line('cup-star', dark),
    tabar_game_selected: scaled(solid('cup-star', gold), 1.07),
    icon_selected: [28, scaled(line('tuning-2', white), 0.9)],
    icon_date2: duo('calendar', dark),
    icon_delete: [
      32,
      `<circle cx="12" cy="12" r="11.3" fill="#000" opacity=".25"/><circle cx="12" cy="12" r="11.2" fill="none" stroke="#fff" stroke-width="1"/>${scaled(cross(white), 0.55)}`,
    ],
    icon_heart: line('heart', greyLight),
    icon_heart_selected: solid('heart', like),
    icon_heart_forbid: solid('heart', '#E6E8EC'),
  }),
  ...icons('common', 24, {
    icon_more: dots(grey),
    icon_more2: [28, dots(dark)],
    icon_comment: line('chat-round-dots', dark),
    icon_heart: line('heart', dark),
    icon_heart_selected: solid('heart', like),
    icon_star: line('star', dark),
    icon_star_selected: solid('star', like),
    icon_delete: [20, scaled(cross(dark), 0.85)],
    icon_delete_white: cross(white),
    icon_fullscreen: line('full-screen', dark),
    icon_return: backWhite,
    icon_screen: line('quit-full-screen', white),
    icon_livemessage: [20, tint('videocamera-record', bronze, colour.gold)],
    pressed: [20, tick(gold)],
    unpressed: [
      20,
      `<circle cx="12" cy="12" r="10.6" fill="none" stroke="${greyLight}" stroke-width="1.5"/>`,
    ],
    titleicon_rise: [20, tint('graph-up', bronze, colour.gold)],
    titleicon_man: [20, tint('users-group-rounded', bronze, colour.gold)],
    titleicon_more: [20, tint('widget-5', bronze, colour.gold)],
  }),
  ...icons('personal_center', 22, {
    icon_return: [18, back],
    icon_enter: [20, scaled(path('M9 5l7 7-7 7', greyLight), 0.85)],
    icon_down: [
      9.5,
      `<path d="M4 8h16a1 1 0 0 1 .8 1.7l-8 8.5a1.1 1.1 0 0 1-1.6 0l-8-8.5A1 1 0 0 1 4 8z" fill="${grey}"/>`,
    ],
    icon_delete: [15, solid('close-circle', red)],
    icon_delete2: [18, solid('close-circle', greyLight)],
    icon_waiting: [15, solid('clock-circle', gold)],
    icon_eyesopen: [20, line('eye', grey)],
    icon_eyesclosed: [20, line('eye-closed', grey)],
    icon_locked: [20, line('lock-keyhole-minimalistic', dark)],
    icon_cellphone: [20, line('smartphone', dark)],
    icon_phone: [20, solid('phone-rounded', gold)],
    icon_wechat: [20, solid('dialog', '#2DC16B')],
    selected: [24, cornerTick],
    status_completed: [21, tick(gold)],
    img_erase: [18, line('trash-bin-minimalistic', dark)],
    icon_level: [32, tint('medal-ribbons-star', '#E58A2E', '#FBCB8C')],
    icon_task: [32, tint('clipboard-check', '#E58A2E', '#FBCB8C')],
    icon_recharge2: [32, tint('wallet-money', '#E58A2E', '#FBCB8C')],
    icon_store: [32, tint('shop-2', '#E58A2E', '#FBCB8C')],
    icon_remind: duo('bell-ring', dark),
    icon_history: duo('clock-circle', colour.gold, dark),
    icon_collect: duo('star-circle', colour.gold, dark),
    icon_prediction: duo('target', dark),
    icon_home: duo('home-2', colour.gold, dark),
    icon_paylist: duo('bill-list', colour.gold, dark),
    icon_apply: duo('videocamera-add', dark),
    icon_anchor: duo('microphone-3', dark),
    mycreate: duo('clapperboard-play', dark),
    icon_service: duo('headphones-round-sound', dark),
    icon_setting: duo('settings', colour.gold, dark),
  }),
  ...icons('search_result', 15, {
    icon_hot: solid('fire', '#FF6A3D'),
    icon_history: line('history', dark),
  }),
  ...icons('NEWS', 24, {
    icon_comment: [20, tint('chat-round-line', bronze, colour.gold)],
    icon_comment2: scaled(line('chat-round-dots', grey), 0.8),
    icon_heart: scaled(line('heart', grey), 0.8),
    icon_heart_selected: scaled(solid('heart', like), 0.8),
    icon_heart2: [26, line('heart', dark)],
    icon_heart2_selected: [26, solid('heart', like)],
    icon_share: [26, line('square-share-line', dark)],
    icon_emoji: [28, line('smile-circle', dark)],
    icon_more: scaled(dots(greyLight), 0.8),
    icon_more2: [28, scaled(dots(dark), 0.85)],
    icon_view: [16, line('eye', grey)],
  }),
  ...icons('sign_in', 24, {
    icon_coin: coin,
    icon_finished: tick(gold),
    status_finished: [28, tick(gold)],
    present: [36, giftBox(false)],
    present_open2: [36, giftBox(true)],
  }),
  ...icons('task', 20, {
    icon_coin2: [16, coinStack],
    icon_present3: tint('gift', bronze, colour.gold),
    icon_order: [14, sortArrows()],
  }),
  ...icons('.', 24, { point_icon: points }),
  ...icons('distribution', 40, {
    icon_member: onDisc(solid('users-group-rounded', white), 'url(#gold)'),
    icon_detail: onDisc(solid('chart-2', white), '#FF8F6B'),
    icon_detail2: onDisc(solid('bill-list', white), '#6FA8FF'),
    icon_card: onDisc(solid('user-id', white), '#5CCB9A'),
  }),
];

/**
 * A function declaration, not a constant, because the list above calls it while the module is
 * still loading; a constant at this place would not be set yet. The same holds for sortArrows.
 */
function playDisc(): string {
  // The ring has a radius of 11.2, which leaves 0.8 of the grid for the outer half of its line,
  // whose width icons recalculates. The triangle reaches from 9.7 to about 17 and looks shifted to
  // the right by its outline, but its centre of area lies near 12, so it appears centred in the
  // ring.
  return (
    `<circle cx="12" cy="12" r="11.3" fill="#000" opacity=".38"/>` +
    `<circle cx="12" cy="12" r="11.2" fill="none" stroke="#fff" stroke-width=".9"/>` +
    `<path d="M9.7 7.9v8.2a.7.7 0 0 0 1.1.6l6-4.1a.7.7 0 0 0 0-1.2l-6-4.1a.7.7 0 0 0-1.1.6z" fill="#fff"/>`
  );
}

/**
 * Shown at 14 and without a circle of radius 12, this drawing falls under the rule in icons that
 * enlarges small pictures.
 */
function sortArrows(): string {
  // The arrows mirror each other about y 12: tips at 3 and 21, bases at 10 and 14, with a gap of 4
  // between them. The colours are fixed, gold above and light grey below, so the picture can't
  // show which direction is chosen.
  return `<path d="M12 3l5.5 7h-11z" fill="${colour.gold}"/><path d="M12 21l5.5-7h-11z" fill="${greyLight}"/>`;
}
