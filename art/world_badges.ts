// Level badges and gifts of the picture host.
import { quantised } from './emoji';
import { placedGlyph } from './emoji_glyphs';
import { type Picture, svg, toPng } from './render';

/**
 * Included in the range, so levels 0 to 60 give 61 badges of each kind.
 */
const highestLevel = 60;

/** Every five levels a badge takes a richer look: start, end and edge of its colours. */
const tiers = [
  ['#A9B4C2', '#7E8B9C', '#C9D2DD'],
  ['#7CC99A', '#3E9C6C', '#B6EACB'],
  ['#57C4C0', '#23878F', '#A5ECE8'],
  ['#6FB2F5', '#2F72D0', '#B9DBFF'],
  ['#8295F7', '#4651CF', '#C5CEFF'],
  ['#A986F7', '#6C3FCB', '#DCCBFF'],
  ['#E07BE3', '#A03BB5', '#F8C6FA'],
  ['#F77FA4', '#CF3569', '#FFC9DA'],
  ['#FF8A66', '#D8402F', '#FFCDB9'],
  ['#FFAC4D', '#DD6A12', '#FFE0AE'],
  ['#E9B949', '#A36F12', '#FFF0B5'],
  ['#5A4A33', '#17130E', '#F3C97B'],
  ['#8A1F2B', '#3A0710', '#FFCF7A'],
] as const;

/**
 * Levels 0 to 4 share step 0, and 60 reaches step 12, the last tier; `Math.min` keeps anything
 * higher there too. The ids `fill` and `edge` are the same for all tiers, so one SVG can hold only
 * one badge.
 */
function tierOf(level: number) {
  const step = Math.min(tiers.length - 1, Math.floor(level / 5));
  const [from, to, edge] = tiers[step]!;
  const colours =
    `<linearGradient id="fill" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>` +
    `<linearGradient id="edge" x1="0" y1="0" x2="0" y2="1"><stop stop-color="${edge}"/><stop offset=".5" stop-color="${from}"/><stop offset="1" stop-color="${edge}"/></linearGradient>`;
  return { step, edge, colours: `<defs>${colours}</defs>` };
}

/**
 * Drawn about its own middle with a tip one unit above it, so `size` is the distance from the
 * middle to that tip.
 */
const star = (x: number, y: number, size: number, fill: string) =>
  `<path transform="translate(${x} ${y}) scale(${size})" fill="${fill}" d="m0-1 .29.62.68.08-.5.47.13.67L0 .51l-.6.33.13-.67-.5-.47.68-.08z"/>`;

/** 40 × 16; the app writes "LV.n" in the middle, so only the ends are adorned. */
function userBadge(level: number): string {
  const { step, edge, colours } = tierOf(level);
  const shine =
    '<path fill="#fff" fill-opacity=".22" d="M8 2h24c3 0 4.5 1.5 5 4.500C28 8.5 12 8.5 3 6.5 3.5 3.5 5 2 8 2Z"/>';
  // Each third tier goes without stars, beginning with the lowest: levels 0 to 4, 15 to 19, 30 to
  // 34 and so on.
  const stars = step % 3 === 0 ? '' : star(4.4, 8, 1.5, edge) + star(35.6, 8, 1.5, edge);
  // From level 15 on, a small point sticks out at either end. These are painted before the
  // rectangle, which covers their inner edges.
  const points = step >= 3 ? `<path fill="${edge}" d="m0 8 2.6-3v6zM40 8l-2.6-3v6z"/>` : '';
  return svg(
    40,
    16,
    `${colours}${points}<rect x="1.7" y="1" width="36.6" height="14" rx="7" fill="url(#fill)" stroke="url(#edge)"/>${shine}${stars}`,
  );
}

/** 38 × 18; the app writes the number into the right 25 units. */
function anchorBadge(level: number): string {
  const { step, edge, colours } = tierOf(level);
  // Appears from step 6, which is level 30.
  const crown = step >= 6 ? `<path fill="${edge}" d="m5 4 .4-3.300L7.5 2 9 0l1.5 2 2.1-1.300L13 4z"/>` : '';
  const microphone =
    '<rect x="7.2" y="5" width="3.6" height="6" rx="1.8" fill="#fff"/><path fill="none" stroke="#fff" stroke-width="1" stroke-linecap="round" d="M5.7 9.200a3.3 3.3 0 0 0 6.6 0M9 12.500v1.3"/>';
  // The order matters: the shield overlaps the left end of the plate, and microphone and crown
  // come last so that they lie on the shield.
  return svg(
    38,
    18,
    `${colours}<rect x="8" y="3" width="29.3" height="13" rx="4" fill="url(#fill)" stroke="url(#edge)" stroke-width=".8"/>` +
      '<path fill="#fff" fill-opacity=".18" d="M12 3.600h21c2.5 0 3.5 1 3.7 3.6-8 1.5-18 1.5-24.7.6z"/>' +
      `<path fill="url(#fill)" stroke="url(#edge)" d="M9 1.800c2.4 1.3 4.8 1.7 7.5 1.7.4 6.5-1.5 11-7.5 13.700C3 14.5 1.1 10 1.5 3.5 4.2 3.5 6.6 3.1 9 1.800Z"/>${microphone}${crown}`,
  );
}

/** The gifts by id, with the colour of the light behind each. */
const gifts = [
  { name: '玫瑰', glyph: 'rose', light: '#FF5C7A' },
  { name: '足球', glyph: 'soccer-ball', light: '#62B7FF' },
  { name: '篮球', glyph: 'basketball', light: '#FF9A3D' },
  { name: '鼓掌', glyph: 'clapping-hands', light: '#FFD23F' },
  { name: '爱心', glyph: 'sparkling-heart', light: '#FF6FAE' },
  { name: '啤酒', glyph: 'clinking-beer-mugs', light: '#FFC247' },
  { name: '喇叭', glyph: 'postal-horn', light: '#FFC94D' },
  { name: '奖牌', glyph: 'sports-medal', light: '#FFB93D' },
  { name: '战靴', glyph: 'running-shoe', light: '#5EC8F2' },
  { name: '礼花', glyph: 'party-popper', light: '#B78BFF' },
  { name: '拳套', glyph: 'boxing-glove', light: '#FF5D5D' },
  { name: '钻石', glyph: 'gem-stone', light: '#4FC9FF' },
  { name: '皇冠', glyph: 'crown', light: '#FFC83A' },
  { name: '奖杯', glyph: 'trophy', light: '#FFCB45' },
  { name: '赛车', glyph: 'racing-car', light: '#FF5B4D' },
  { name: '火箭', glyph: 'rocket', light: '#FF7A59' },
  { name: '雄狮', glyph: 'lion', light: '#FFB347' },
  { name: '烟花', glyph: 'sparkler', light: '#8E7BFF' },
  { name: '游艇', glyph: 'speedboat', light: '#4DB8FF' },
  { name: '球场', glyph: 'stadium', light: '#6EE7A8' },
];

function giftPicture(gift: (typeof gifts)[number]): string {
  // Twelve wedges, 30 degrees apart, from the middle to the edge of the circle. Each reaches 0.1
  // radians to both sides of its angle, about 11 degrees in all; the first runs between 39.9, 18
  // and 39.9, 22.
  const rays = Array.from({ length: 12 }, (_, ray) => {
    const angle = (ray * Math.PI) / 6;
    const edge = (turn: number) => `${20 + 20 * Math.cos(angle + turn)} ${20 + 20 * Math.sin(angle + turn)}`;
    return `M20 20L${edge(-0.1)}L${edge(0.1)}Z`;
  }).join('');
  const sparkle = (x: number, y: number, size: number) =>
    `<path transform="translate(${x} ${y}) scale(${size})" fill="#fff" d="M0-2.200C.3-.5.5-.3 2.2 0 .5.3.3.5 0 2.2-.3.5-.5.3-2.2 0-.5-.3-.3-.5 0-2.200Z"/>`;
  // The light and its rays lie at the back, the glyph over them, and the sparkles on top.
  return svg(
    40,
    40,
    `<defs><radialGradient id="light"><stop stop-color="#fff" stop-opacity=".75"/><stop offset=".35" stop-color="${gift.light}" stop-opacity=".6"/><stop offset="1" stop-color="${gift.light}" stop-opacity="0"/></radialGradient></defs>` +
      `<circle cx="20" cy="20" r="20" fill="url(#light)"/><path d="${rays}" fill="url(#light)"/>` +
      placedGlyph(gift.glyph, 4.5, 4.5, 31) +
      sparkle(33, 8, 1.1) +
      sparkle(7, 29, 0.8) +
      sparkle(30, 33.5, 0.6),
  );
}

/**
 * The widths are whole multiples of the drawings' units: 120 for 40 and 114 for 38 are threefold,
 * 160 for 40 is fourfold. Keep that ratio when a drawing changes size.
 */
export function badgePictures(): Picture[] {
  const levels = Array.from({ length: highestLevel + 1 }, (_, level) => level);
  // Nothing is drawn yet: `drawing` runs only when `make` is called, so listing the pictures stays
  // cheap.
  const draw = (path: string, width: number, drawing: () => string): Picture => ({
    path: `backend/pictures/images/${path}.png`,
    make: () => quantised(toPng(drawing(), width)),
  });
  // A gift's file number is its position in `gifts` counted from 1, so the rose is `gift/1`.
  // Inserting or moving an entry renumbers those after it; add new gifts at the end. Levels, by
  // contrast, keep their own number, starting at 0.
  return [
    ...levels.map((level) => draw(`userLevel/${level}`, 120, () => userBadge(level))),
    ...levels.map((level) => draw(`anchorLevel/${level}`, 114, () => anchorBadge(level))),
    ...gifts.map((gift, index) => draw(`gift/${index + 1}`, 160, () => giftPicture(gift))),
  ];
}
