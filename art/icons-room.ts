// Icons of live rooms and of the broadcaster's screens: mostly white, over a moving picture.
import { colour } from './palette';
import { picture, svg, type Picture } from './render';
import {
  cropped,
  dot,
  duo,
  gold,
  icons,
  line,
  onDisc,
  onGlass,
  path,
  scaled,
  slashed,
  solid,
  tint,
} from './glyphs';
import { diamond, medal } from './treasure';

/**
 * As gold comes from glyphs as a gradient, it is not taken from the palette here. Entries that
 * need one flat colour, for example the second tone of tint, use colour.gold.
 */
const { dark, grey, greyLight, white, bronze, red, blue } = colour;
/**
 * Its middle is 12, 12, so entries can shrink it freely: at 0.5 it still sits in the centre and
 * keeps its line width, with more empty space around it.
 */
const cross = (paint: string) => path('M5.5 5.5l13 13M18.5 5.5l-13 13', paint);
/**
 * The dots have to stay clear of the grid's edge: the outer ones span 3.1 to 6.9 and 17.1 to 20.9.
 * On glass at 0.56 the whole row shrinks towards the centre, from about 7 to 17.
 */
const dots = (paint: string) => [5, 12, 19].map((x) => dot(x, 12, 1.9, paint)).join('');
/**
 * The factor makes the arrow smaller but not thinner: scaled raises the width to 1.5 / 0.9 = 1.67
 * before shrinking it back to 1.5. Two entries of live_Horizontal share this one drawing.
 */
const backWhite = scaled(path('M14.8 4.5 7.5 12l7.3 7.5', white), 0.9);
/**
 * Made of a single filled path, so no line width is recalculated for it. The left side stands at 6
 * and the rounded tip reaches about 21, which puts the area near the middle of the grid when
 * onDisc shrinks it.
 */
const play = (paint: string) =>
  `<path d="M6 4.6v14.8a1.6 1.6 0 0 0 2.4 1.4l12.3-7.4a1.6 1.6 0 0 0 0-2.8L8.4 3.2A1.6 1.6 0 0 0 6 4.6z" fill="${paint}"/>`;
/** The gift button, the one warm spot among the white controls. */
const giftButton =
  `<defs><linearGradient id="gift" x1=".2" y1="0" x2=".8" y2="1"><stop stop-color="#FFB26B"/><stop offset="1" stop-color="#FF5B5B"/></linearGradient></defs>` +
  onDisc(solid('gift', white), 'url(#gift)', 0.56);
/**
 * Both states differ in shape as well as in colour: a filled gold bell when set, a white outline
 * when not. The callers add the ground, glass in live and none in live_Horizontal.
 */
const bell = (set: boolean) => (set ? solid('bell-ring', gold) : line('bell', white));
/** A barrage: lines of text that fly by. */
const barrage = (paint: string) =>
  `<rect x="2.5" y="4.5" width="19" height="15" rx="4" fill="none" stroke="${paint}" stroke-width="1.5"/>` +
  path('M6.5 9.5h5M14.5 9.5h3M6.5 14.5h3M12 14.5h5.5', paint);
/**
 * The ball ends at 18.2 and the stand begins at 18 and is painted after it, so the two overlap
 * slightly and no gap shows. The four-pointed shine comes last, over the ball, centred on 12.4,
 * 9.6.
 */
const crystalBall = (ball: string, stand: string, shine: string) =>
  `<circle cx="12" cy="10.2" r="8" fill="${ball}"/><path d="M5.8 18h12.4l1.6 2.6a.9.9 0 0 1-.8 1.4H5a.9.9 0 0 1-.8-1.4z" fill="${stand}"/>` +
  `<path d="M12.4 5.6l1.1 2.9 2.9 1.1-2.9 1.1-1.1 2.9-1.1-2.9-2.9-1.1 2.9-1.1z" fill="${shine}"/>`;
/**
 * The ground comes first here, the reverse of onDisc, so swapping the arguments would put markup
 * where a colour belongs; both are strings, and the types don't catch it.
 */
const share = (ground: string, glyph: string) => onDisc(glyph, ground, 0.6);

/**
 * The three medals are 31 by 24 and are rendered at 93, three times as wide, with medal receiving
 * 1 to 3. In cropped the first two numbers of the view are its corner and the third its width,
 * while the height follows from the box: 11 by 8 with a width of 22 halves the glyph and shows 16
 * units of height, from 4 to 20. The group common also writes into a folder that appIcons fills,
 * so a new name there must be free in both lists.
 */
export const roomIcons: Picture[] = [
  ...icons('live', 36, {
    icon_extra: onGlass(dots(white), 0.56),
    icon_alert: onGlass(bell(false)),
    icon_alert_press: onGlass(bell(true)),
    icon_comment: onGlass(line('chat-round-dots', white)),
    icon_comment_forbbid: onGlass(slashed(line('chat-round', white), white)),
    icon_bulletscreen: onGlass(barrage(white)),
    icon_bulletscreen_off: onGlass(slashed(barrage(greyLight), white)),
    icon_fullscreen: onGlass(line('full-screen', white), 0.54),
    icon_present: [45, giftButton],
    icon_close: [32, onGlass(cross(white), 0.5)],
    icon_return_to_screen: [32, onGlass(line('quit-full-screen', white), 0.56)],
    icon_locked: [32, onGlass(solid('lock-keyhole-minimalistic', gold), 0.58)],
    icon_unlock: [32, onGlass(line('lock-keyhole-minimalistic-unlocked', white), 0.58)],
    icon_emoji: [28, line('smile-circle', white)],
    icon_delete2: [16, cross(greyLight)],
    icon_hot2: [8, solid('fire', '#FF8A4C')],
    icon_time: [12, line('clock-circle', grey)],
    icon_play3: [12, line('play-circle', grey)],
    icon_share: [40, onDisc(line('square-share-line', white), '#4A4B50', 0.55)],
    icon_line: [40, onDisc(line('routing-2', white), '#4A4B50', 0.55)],
    icon_imform: [40, onDisc(line('danger-triangle', white), '#4A4B50', 0.55)],
    share_wechat: [48, share('#2DC16B', solid('dialog', white))],
    share_moments: [48, share('#FF9F43', solid('album', white))],
    share_QQ: [48, share('#3E9BF7', solid('chat-round-like', white))],
    share_izone: [48, share('#FFC02E', solid('star-shine', white))],
    share_microblog: [48, share('#F2574E', solid('mention-circle', white))],
  }),
  ...(['first', 'second', 'third'] as const).map((name, i) =>
    picture(`app/public/assets/images/gold/live/icon_${name}.png`, 93, svg(31, 24, medal(i + 1))),
  ),
  cropped('live/icon_inform', [16, 12], [0.5, 2.5, 26], solid('volume-loud', colour.gold)),
  cropped(
    'mobile_Live/icon_wifi_good',
    [11, 8],
    [1, 4, 22],
    line('wi-fi', '#5DE0A0').replace('"1.5"', '"2.2"'),
  ),
  ...icons('common', 36, { icon_present: giftButton }),
  ...icons('live_Horizontal', 28, {
    Icon_return_white: backWhite,
    icon_return: backWhite,
    icon_share: scaled(line('square-share-line', white), 0.88),
    icon_more: scaled(dots(white), 0.88),
    icon_TV: [32, scaled(line('screencast', white), 0.85)],
    icon_alert: [32, scaled(bell(false), 0.85)],
    icon_alert_press: [32, scaled(bell(true), 0.85)],
    icon_fullscreen: [32, scaled(line('full-screen', white), 0.8)],
    icon_TV2: [20, tint('screencast', bronze, colour.gold)],
    icon_refresh: [20, line('refresh', dark)],
    icon_question: [16, line('question-circle', grey)],
    icon_light: [40, onDisc(line('sun-2', dark), colour.mist, 0.58)],
    icon_dark: [40, onDisc(line('moon', dark), colour.mist, 0.58)],
    icon_diamond: [14, diamond],
    icon_explain: [12, line('question-circle', colour.gold)],
    icon_prediction2: [12, line('target', colour.gold)],
    icon_prediction: [22, crystalBall('url(#gold)', '#C98B43', '#FFF6E4')],
    icon_popup_delete: [
      32,
      `<circle cx="12" cy="12" r="11.2" fill="#000" fill-opacity=".25" stroke="#fff"/>` +
        scaled(cross(white), 0.5),
    ],
    selected: [22, tickBadge()],
    prediction_win: [24, resultBadge('M6.5 12.5l3.9 3.9 7.3-7.9', red)],
    prediction_lose: [24, resultBadge('M8 8l8 8M16 8l-8 8', grey)],
  }),
  ...icons('mobile_Live', 28, {
    icon_delete: cross(white),
    icon_delete2: [34, scaled(cross(grey), 0.5)],
    icon_delete3: cross(dark),
    icon_classify: [20, line('widget-5', white)],
    icon_setting: [20, line('settings', white)],
    guide: [12, path('M9 5l7 7-7 7', white)],
    icon_shotturn: [36, onGlass(line('camera-rotate', white))],
    icon_quality: [36, onGlass(line('high-definition', white))],
    icon_forbid: [36, onGlass(line('chat-round-dots', white))],
    icon_forbid_closed: [36, onGlass(slashed(line('chat-round', white), gold))],
    icon_share: [36, onGlass(line('square-share-line', white))],
    icon_comment: scaled(line('chat-round-dots', white), 0.88),
    icon_shotturn2: scaled(line('camera-rotate', white), 0.88),
    icon_present: scaled(line('gift', white), 0.88),
    icon_message: scaled(line('letter', white), 0.88),
    icon_share2: scaled(line('square-share-line', white), 0.88),
    icon_more: scaled(line('menu-dots-circle', white), 0.88),
    icon_stop: scaled(line('power', '#FF7171'), 0.88),
    icon_livemessage: [20, tint('videocamera-record', bronze, colour.gold)],
    icon_message2: [20, tint('letter', bronze, colour.gold)],
    icon_present2: [20, tint('gift', bronze, colour.gold)],
    icon_more2: [20, tint('widget-5', white, colour.gold)],
    icon_begin: [40, onDisc(play(white), '#4A4B50', 0.46)],
    icon_pause: [40, onDisc(solid('pause', white), '#4A4B50', 0.5)],
    icon_announcement: [40, onDisc(line('document-add', white), '#4A4B50', 0.55)],
    icon_forbidlist: [40, onDisc(line('user-block-rounded', white), '#4A4B50', 0.55)],
    icon_voice: [40, onDisc(line('volume-loud', white), '#4A4B50', 0.55)],
    icon_voice_forbid: [40, onDisc(line('volume-cross', white), '#4A4B50', 0.55)],
    icon_link: duo('link-minimalistic-2', colour.gold, dark),
  }),
];

/**
 * Called from the list above while the module loads, which works because function declarations are
 * available from the start.
 */
function tickBadge(): string {
  // At 0.6 the tick spans about 7.8 to 16.2 across and 9.4 to 15.2 down, well inside the blue
  // disc.
  return `<circle cx="12" cy="12" r="11" fill="#fff"/>${onDisc(path('M5 12.5l4.8 4.8L19 7.6', white), blue, 0.6)}`;
}

/**
 * The mark is path data, not a finished glyph, and it isn't scaled as onDisc would do. It must
 * therefore keep its own distance from the rim: the tick runs from 6.5 to 17.7, the cross from 8
 * to 16.
 */
function resultBadge(mark: string, ground: string): string {
  // The mark follows the disc so that it lies on top. Its line starts at 1.5, and icons then
  // adjusts it to the shown size of 24 like that of the other icons.
  return `<circle cx="12" cy="12" r="12" fill="${ground}"/>${path(mark, white)}`;
}
