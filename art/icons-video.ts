// Icons of short videos, recording and chats.
import { colour } from './palette';
import type { Picture } from './render';
import { cropped, dot, duo, gold, icons, line, onDisc, onGlass, path, scaled, solid, tint } from './glyphs';

/**
 * The palette's gold is left out here because the name gold already comes from ./glyphs; the
 * palette's own is reached as colour.gold. The values of white and like are also spelled out in
 * the pattern of overVideo(), so a change to either in the palette needs the same change there, or
 * the dark copy under a glyph keeps its colour.
 */
const { dark, grey, greyLight, white, like, bronze, red, mist } = colour;
/**
 * The middles at 5, 12 and 19 lie evenly about 12, the centre of the 24-unit grid. join('') is
 * needed because an array put straight into a template would bring commas into the markup.
 */
const dots = (paint: string) => [5, 12, 19].map((x) => dot(x, 12, 1.8, paint)).join('');
/**
 * The tick is white and shows only against a ground, so tick() puts it on a disc.
 */
const check = path('M5 12.5l4.8 4.8L19 7.6', white);
/**
 * The share of 0.6 is also the one that icon_unfollowed gives its plus, so icon_follow and
 * icon_unfollowed put their marks on the disc at the same scale.
 */
const tick = (ground: string) => onDisc(check, ground, 0.6);
/**
 * Half of the stroke falls outside the radius: 10.6 + 0.75 = 11.35, which still fits in the 12
 * units from centre to edge. A radius above 11.25 would be cut off at this width.
 */
const ring = (paint: string) =>
  `<circle cx="12" cy="12" r="10.6" fill="none" stroke="${paint}" stroke-width="1.5"/>`;
/**
 * Both strokes are 14 long and cross at 12, 12, so the sign stays centred when it is scaled.
 */
const plus = (paint: string) => path('M12 5v14M5 12h14', paint);
const back = path('M14.8 4.5 7.5 12l7.3 7.5', dark);
const playing = (paint: string) =>
  `<path d="M6 4.6v14.8a1.6 1.6 0 0 0 2.4 1.4l12.3-7.4a1.6 1.6 0 0 0 0-2.8L8.4 3.2A1.6 1.6 0 0 0 6 4.6z" fill="${paint}"/>`;
/**
 * The bars cover 5.5 to 9.9 and 14.1 to 18.5, mirrored about 12. Their white is written as #fff,
 * which the pattern of overVideo() does not match, so they would get no dark edge from it as they
 * stand.
 */
const pausing = `<rect x="5.5" y="4" width="4.4" height="16" rx="1.6" fill="#fff"/><rect x="14.1" y="4" width="4.4" height="16" rx="1.6" fill="#fff"/>`;
/** White shapes on a moving picture keep an edge on bright scenes. */
const overVideo = (glyph: string) =>
  `<g opacity=".22" transform="translate(0 .7)">${glyph.replace(/#FFFFFF|#FF4D6A/g, '#000000')}</g>${glyph}`;
/**
 * The fill has to stay spelled #FFFFFF in capitals: overVideo() finds exactly that text to blacken
 * the lower copy, and with #fff the copy would be white as well.
 */
const shareArrow = `<path d="M13.6 4.2 21.5 11a1.4 1.4 0 0 1 0 2.1l-7.9 6.7c-.7.6-1.6.1-1.6-.8v-3.5c-4.3 0-7 1.1-9 3.9-.3.5-1 .2-.9-.4C2.9 13 6.1 9.2 12 8.5V5c0-.9.9-1.4 1.6-.8z" fill="#FFFFFF"/>`;
/**
 * speaking() in art/moving.ts draws the same dot and the same two arcs for the moving icon_saying.
 * Change both together, or the icon jumps when the still picture gives way to the loop.
 */
const speaker =
  dot(6.2, 12, 2.2, dark) + path('M10.8 7.6a6.2 6.2 0 0 1 0 8.8M15 4.2a11 11 0 0 1 0 15.6', dark);
/**
 * Each x becomes 24 - x, so the speaker's dot moves from 6.2 to 17.8 and its waves open to the
 * left. The 24 is the width of the grid and holds only for glyphs drawn on it.
 */
const mirrored = (glyph: string) => `<g transform="matrix(-1 0 0 1 24 0)">${glyph}</g>`;
/** A tile of the panel that adds pictures to a chat. */
const tile = (glyph: string) => `<rect width="24" height="24" rx="5" fill="${mist}"/>${scaled(glyph, 0.56)}`;
/**
 * The dashed edge reaches 11.5 + 0.3 = 11.8 units from the centre and so stays inside the grid.
 * The mark is shrunk to 0.42 to leave a wide margin within it.
 */
const cell = (mark: string) =>
  `<circle cx="12" cy="12" r="11.5" fill="${mist}" stroke="${greyLight}" stroke-width=".6" stroke-dasharray="1.4 1.2"/>${scaled(mark, 0.42)}`;

/**
 * The spread puts the pictures from icons() behind the cropped one in a single flat list. An entry
 * is either bare markup or a pair of a number and markup. The heart and collect icons over video
 * use the same solid glyph for both states and change only the paint, so the outline stays put
 * when one is pressed.
 */
export const videoIcons: Picture[] = [
  cropped('video_message/icon_recommend', [16, 19], [1.8, 0, 20.4], tint('like', colour.gold, bronze)),
  ...icons('video_message', 24, {
    return: [20, back],
    icon_return_white: [28, scaled(path('M14.8 4.5 7.5 12l7.3 7.5', white), 0.9)],
    icon_stop: scaled(pausing, 0.85),
    player_play: scaled(playing(white), 0.85),
    icon_fullscreen: scaled(line('full-screen', white), 0.88),
    icon_expand: [28, scaled(line('square-share-line', white), 0.88)],
    emoji: [28, line('smile-circle', dark)],

    icon_heart: [36, overVideo(solid('heart', white))],
    icon_heart_pressed: [36, overVideo(solid('heart', like))],
    icon_collect: [36, overVideo(solid('star', white))],
    icon_collect_pressed: [36, overVideo(solid('star', like))],
    icon_comment2: [36, overVideo(solid('chat-round-dots', white))],
    icon_share2: [36, overVideo(shareArrow)],
    icon_follow: tick(gold),
    icon_unfollowed: onDisc(plus(white), like, 0.6),
    heart2: [70, solid('heart', white)],

    icon2_collect: [28, line('star', dark)],
    icon2_collect_pressed: [28, solid('star', like)],
    icon2_heart: [28, line('heart', dark)],
    icon2_heart_pressed: [28, solid('heart', like)],
    icon2_share: [28, line('square-share-line', dark)],
    icon_collect2: [16, line('star', grey)],
    icon_more: scaled(dots(grey), 0.85),
    icon_report: [40, onDisc(line('danger-triangle', dark), mist, 0.58)],

    icon_voice: [30, line('soundwave-circle', dark)],
    icon_keyboard: [30, line('keyboard', dark)],
    icon_add: [30, line('add-circle', dark)],
    icon_delete2: [30, line('close-circle', dark)],
    icon_add2: plus(dark),
    icon_add3: [55, cell(plus(grey))],
    icon_decrease: [55, cell(path('M5 12h14', grey))],
    icon_add4: [50, scaled(plus(greyLight), 0.8)],
    icon2_camera: [45, tile(duo('camera', dark))],
    icon2_photo: [45, tile(duo('gallery', dark))],
    icon2_video: [45, tile(duo('videocamera', dark))],
    icon_camera: [28, line('camera', dark)],
    icon_photos: [28, line('gallery', dark)],
    icon_live: [28, line('videocamera', dark)],
    icon_chat: [20, line('chat-round-dots', dark)],
    icon_comment: [28, scaled(tint('chat-round-dots', bronze, colour.gold), 0.85)],
    icon_play2: [
      32,
      onGlass(playing(white), 0.45) + `<circle cx="12" cy="12" r="11.3" fill="none" stroke="#fff"/>`,
    ],
    icon_refresh: [20, solid('refresh-circle', red)],
    icon_blacklist: [20, solid('danger-circle', red)],
    icon_saying: [14, speaker],
    icon_saying2: [14, mirrored(speaker)],
    icon_select: ring(greyLight),
    icon_selected: tick(gold),
    icon_uncheck: [
      14,
      `<circle cx="12" cy="12" r="9.6" fill="none" stroke="${greyLight}" stroke-width="1.5"/>`,
    ],
    icon_fans: [40, onDisc(solid('user-heart-rounded', white), '#FF8C7A')],
    icon_inform: [40, onDisc(solid('bell-ring', white), 'url(#gold)')],

    icon_complete: [14, solid('check-circle', colour.green)],
    icon_fail: [14, solid('close-circle', red)],
    icon_waiting: [14, solid('clock-circle', colour.gold)],
    icon_warning: [14, solid('danger-circle', red)],
    combined_edit: [24, duo('checklist-minimalistic', dark)],
    combined_shape: [24, duo('filter', dark)],
    deleteSelect: `<circle cx="12" cy="12" r="10.6" fill="#000" fill-opacity=".3" stroke="#fff" stroke-width="1.5"/>`,
    deleteSelectCheck: `<circle cx="12" cy="12" r="11.2" fill="#fff"/>${scaled(tick(gold), 0.86)}`,

    icon_countdown: [32, overVideo(line('stopwatch', white))],
    icon_countdown_pressed: [32, solid('stopwatch', gold)],
    icon_flash: [32, solid('bolt', gold)],
    icon_flash_closed: [32, overVideo(line('bolt', white))],
    icon_flip: [32, overVideo(line('camera-rotate', white))],
    icon_screenshots: [16, duo('scissors', dark)],
    icon_local: [16, duo('gallery', dark)],
    microphone: [44, solid('microphone-3', white)],
  }),
];
