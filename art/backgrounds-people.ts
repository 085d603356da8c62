// Stand-ins for faces, crests and papers, and the pictures that explain things in words.
import { colour, radius } from './palette';
import type { Picture } from './render';
import { at, box, circle, defs, drawing, ellipse, linear, shape, stroked, words } from './shapes';
import { line, solid } from './glyphs';
import { star } from './treasure';

const { gold, white, dark, grey, greyLight, bronze } = colour;

/** A head and shoulders that fill a round frame of 60. */
const bust = (paint: string, shirt: string) =>
  circle(30, 24, 10.5, paint) + shape('M9.5 60c0-13 8-21.5 20.5-21.5S50.5 47 50.5 60z', shirt);

/**
 * The white card runs from 21, 16 to 145, 93 and is centred on the sheet. The content comes last
 * and so lies on top, but its coordinates count from the corner of the sheet: a line at x 31
 * begins 10 inside the card.
 */
const idCard = (content: string) =>
  box(0, 0, 166, 109, radius, '#F3F5F8') +
  box(21, 16, 124, 77, 6, white, `stroke="${greyLight}" stroke-width="1.2"`) +
  content;
const rows = (x: number, y: number, ...widths: number[]) =>
  widths.map((width, i) => stroked(`M${x} ${y + i * 10}h${width}`, '#CDD3DB', 3.4)).join('');

/** One step of going live: its number, what to do, and a picture of it. */
const step = (number: number, title: string, text: string, icon: string) =>
  drawing(
    `personal_center/STEP${number}`,
    375,
    130,
    defs(linear('st', 20, '#FFF8EE', '#FFEBD0'), linear('sn', 45, '#F6C284', '#E0954A')) +
      box(12, 6, 351, 118, radius, 'url(#st)') +
      circle(40, 34, 12, 'url(#sn)') +
      words(String(number), 40, 33.6, 14, white) +
      words(title, 60, 34, 16, dark).replace('"middle"', '"start"') +
      words(text, 30, 62, 12, '#7B828B').replace('"middle"', '"start"').replace('"700"', '"400"') +
      circle(304, 66, 38, white, 'opacity=".75"') +
      at(304 - 26.4, 66 - 26.4, icon, 2.2),
  );

/**
 * Turns the centred, bold text from words into text that begins at x, by rewriting the finished
 * markup. It relies on words writing "middle" and "700" in double quotes; if that markup changes,
 * replace finds nothing and the text stays centred or bold without an error. Only the first match
 * is replaced. A weight of 700 leaves the text bold.
 */
const left = (text: string, x: number, y: number, size: number, paint: string, weight = 400) =>
  words(text, x, y, size, paint).replace('"middle"', '"start"').replace('"700"', `"${weight}"`);

/**
 * Returns bare markup, which the last entry of people wraps into a picture. It runs while that
 * list is being built, so the constants it uses, such as left, must be set before the list.
 */
function levels(): string {
  // The last entry of people repeats these two numbers, and both places must change together. The
  // width also sets the margins: the sheet is width - 24 wide from 12, and the rows are width - 60
  // wide from 30, so both sides match.
  const [width, height] = [351, 415];
  // The third item is a glyph name without its style; solid appends "-bold" and an unknown name
  // throws. The sheet has room for four rows: a fifth would start at 394 and end at 446, below the
  // height of 415.
  const ways = [
    ['每日签到', '连续签到，奖励更多', 'calendar-mark'],
    ['观看直播', '看得越久，经验越多', 'play-circle'],
    ['参与互动', '发弹幕、评论和点赞', 'chat-round-dots'],
    ['赠送礼物', '支持喜欢的主播', 'gift'],
  ] as const;
  // The gradient lv is defined once and paints the heading bars and the discs of the rows. Later
  // shapes cover earlier ones, so the white sheet has to precede the text. A bar shares the middle
  // of its heading: 24 plus half of 16 gives 32, and 114 plus 8 gives 122.
  return (
    defs(linear('lv', 45, '#F6C284', '#E0954A')) +
    box(12, 0, width - 24, height, radius, white) +
    left('什么是用户等级', 44, 32, 16, dark, 700) +
    box(30, 24, 4, 16, 2, 'url(#lv)') +
    left('等级代表您在平台的活跃程度，经验值越高，', 30, 62, 13, '#606972') +
    left('等级越高，等级标识也越闪亮。', 30, 83, 13, '#606972') +
    left('如何提升等级', 44, 122, 16, dark, 700) +
    box(30, 114, 4, 16, 2, 'url(#lv)') +
    ways
      .map(([title, text, glyph], i) => {
        // Rows are 52 tall with gaps of 10, so they start at 146, 208, 270 and 332, and the last
        // ends at 384.
        const y = 146 + i * 62;
        // The glyph's 24-unit grid starts at 46, y + 14, which puts its centre at 58, y + 26,
        // exactly that of the disc. Moving one means moving the other.
        return (
          box(30, y, width - 60, 52, 6, '#FFF8EE') +
          circle(58, y + 26, 17, 'url(#lv)') +
          at(46, y + 14, solid(glyph, white)) +
          left(title, 88, y + 17.5, 14, dark, 700) +
          left(text, 88, y + 36, 12, grey)
        );
      })
      .join('')
  );
}

/**
 * A step scales its glyph by 2.2 to 52.8, so it takes off half, 26.4, to centre it on the disc at
 * 304, 66. The picture of the card in the hand can't use idCard, because a person stands there
 * instead of the large card. Its clip path cuts the shoulders, which are drawn down to 112 on a
 * sheet of 109, and the hands come last so that they overlap the card's edges at 58 and 108.
 */
export const people: Picture[] = [
  drawing(
    'personal_center/origin_profile',
    60,
    60,
    defs(linear('op', 60, '#FFE3BD', '#F3BC7C')) + box(0, 0, 60, 60, 0, 'url(#op)') + bust(white, white),
  ),
  drawing(
    'competition/player_default',
    60,
    60,
    defs(linear('pd', 90, '#EEF1F5', '#D7DCE4')) +
      box(0, 0, 60, 60, 0, 'url(#pd)') +
      bust('#AEB6C2', '#8F99A8') +
      shape('M24 38.8c2 4.5 10 4.5 12 0l2.5.9c-3 7-14 7-17 0z', white, 'opacity=".8"') +
      stroked('M16 47v13M44 47v13', white, 2, 'opacity=".6"'),
  ),
  drawing(
    'competition/team_logo_default.jpg',
    64,
    64,
    box(0, 0, 64, 64, 0, '#F0F2F5') +
      defs(linear('tl', 60, '#C9D0DA', '#9CA6B4')) +
      shape('M32 11l18 5.5v15.5c0 11-7.5 17.5-18 22.5-10.5-5-18-11.5-18-22.5V16.5z', 'url(#tl)') +
      shape('M32 15.5l14 4.2V32c0 8.5-5.5 13.5-14 17.7z', white, 'opacity=".2"') +
      star(32, 32, 8.5, white),
  ),
  drawing(
    'personal_center/img_add',
    166,
    109,
    box(0, 0, 166, 109, radius, '#F6F7FA') +
      box(
        0.75,
        0.75,
        164.5,
        107.5,
        radius,
        'none',
        `stroke="${greyLight}" stroke-width="1.5" stroke-dasharray="5 4"`,
      ) +
      circle(83, 54.5, 18, 'none') +
      stroked('M83 40v29M68.5 54.5h29', '#B3BAC4', 2.4),
  ),
  drawing(
    'personal_center/img_IDcard_front',
    166,
    109,
    idCard(
      rows(31, 32, 34, 50, 42) +
        stroked('M31 80h74', '#CDD3DB', 3.4) +
        box(108, 27, 28, 34, 3, '#FFE9CC') +
        at(108.5, 30, bust(gold, bronze), 0.45) +
        box(108, 57, 28, 4, 0, '#FFE9CC'),
    ),
  ),
  drawing(
    'personal_center/img_IDcard_back',
    166,
    109,
    idCard(
      circle(45, 38, 12, '#FFE3DD') +
        star(45, 38, 7, '#F2574E') +
        stroked('M68 33h62M76 44h46', '#CDD3DB', 4) +
        stroked('M56 72h20M56 82h20M86 72h40M86 82h40', '#CDD3DB', 3.4),
    ),
  ),
  drawing(
    'personal_center/img_IDcard_in_hand',
    166,
    109,
    box(0, 0, 166, 109, radius, '#F3F5F8') +
      `<clipPath id="ih"><rect width="166" height="109" rx="${radius}"/></clipPath><g clip-path="url(#ih)">` +
      shape('M46 112c0-27 15-42 37-42s37 15 37 42z', '#F0B56F') +
      box(76, 55, 14, 18, 6, '#F6CFA6') +
      ellipse(83, 42, 17, 20, '#FBDDBB') +
      shape('M65 42c-3-24 39-26 36-1-4-4-6-9-7-13-8 5-19 5-25 4-2 3-3 6-4 10z', dark) +
      circle(77, 43, 1.6, dark) +
      circle(90, 43, 1.6, dark) +
      stroked('M79 51c2.5 2 6 2 8.5 0', dark, 1.5) +
      at(
        83,
        88,
        box(-25, -15, 50, 31, 3, white, `stroke="${grey}" stroke-width="1.2"`) +
          box(8, -9, 11, 13, 1, '#FFE3BD') +
          rows(-19, -8, 18, 22) +
          stroked('M-19 9h34', '#CDD3DB', 3),
      ) +
      ellipse(57, 94, 7, 5, '#FBDDBB') +
      ellipse(109, 94, 7, 5, '#FBDDBB') +
      `</g>`,
  ),
  step(1, '登录主播中心', '用电脑打开下方网址，登录您的账号', line('laptop-minimalistic', '#D98C42')),
  step(2, '设置推流软件', '复制推流地址和密钥，填入推流软件', line('link-round', '#D98C42')),
  step(3, '开始直播', '在推流软件中点击开始，观众就能看到您', line('videocamera-record', '#D98C42')),
  drawing('task/BG_level', 351, 415, levels()),
];
