// Small labels, tags and marks that carry a word or a figure.
import { colour } from './palette';
import type { Picture } from './render';
import { at, box, defs, drawing, linear, shape, stroked, words } from './shapes';
import { star } from './treasure';

const { white, gold, red, blue, grey } = colour;
/**
 * Skewing by -12 degrees moves a point left by about 0.21 of its y, so drawings under it must make
 * up for the shift. In PK the word stands at x 14, y 7 and lands near 12.5, the middle of 25; in
 * home/news x 17, y 7.5 lands near 15.4 of 31.
 */
const slanted = 'transform="skewX(-12)"';

/** A tag over the upper left corner of a tile. */
const cornerTag = (name: string, [width, height]: [number, number], text: string, from: string, to: string) =>
  drawing(
    name,
    width,
    height,
    defs(linear('c', 0, from, to)) +
      shape(`M0 4a4 4 0 0 1 4-4h${width - 4}v${height - 6}a6 6 0 0 1-6 6H0z`, 'url(#c)') +
      words(text, width / 2, height / 2, 9, white),
  );

/** The kind of a piece of match news: a ribbon that fades away. */
const newsKind = (name: string, text: string, from: string, to: string) =>
  drawing(
    `competition/${name}`,
    66.5,
    22.5,
    defs(linear('k', 0, from, to)) +
      shape('M0 0h66.5l-6 11.25 6 11.25H4a4 4 0 0 1-4-4z', 'url(#k)') +
      words(text, 30, 11.2, 11, white),
  );

/**
 * The same paint serves twice: a wash over the whole 28 by 19 that starts at opacity 0.32 on the
 * left and fades to nothing, then a solid bar 3 wide. The bar comes second so that it lies over
 * the strongest part of the wash.
 */
const sideMark = (name: string, paint: string) =>
  drawing(
    `competition/${name}`,
    28,
    19,
    defs(linear('s', 0, [0, paint, 0.32], [1, paint, 0])) +
      box(0, 0, 28, 19, 0, 'url(#s)') +
      box(0, 0, 3, 19, 1, paint),
  );

/**
 * The inner shift acts before the skew. The S begins at 13.3, 2.9, moves to 15.6 and is skewed
 * back to about 15, which leaves 1 unit up to the edge at 16, just half of its stroke of 2. A
 * larger shift would cut the letter off.
 */
const versus = (name: string) =>
  drawing(
    name,
    16,
    11,
    `<g ${slanted}><g transform="translate(2.3 0)">` +
      stroked('M1.5 2 4 9 6.5 2', '#FF5A5F', 2) +
      stroked('M13.3 2.9c-.7-1.3-4-1.3-4 .5 0 2.1 4.1 1.5 4.1 3.7 0 2.2-3.6 2.4-4.5.7', '#3D86FF', 2) +
      `</g></g>`,
  );

/**
 * The box is drawn around 0, 0, from -4 to 4 and from -6.5 to 6.5, so that 6, 8 puts its middle on
 * the middle of the 12 by 16 picture.
 */
const card = (name: string, from: string, to: string) =>
  drawing(
    `competition/${name}`,
    12,
    16,
    defs(linear('c', 60, from, to)) + at(6, 8, box(-4, -6.5, 8, 13, 1.5, 'url(#c)'), 1, 10),
  );

/**
 * A name carries its folder, which is how label_hot can occur twice. Gradient ids such as c and r
 * return in several entries and need to differ only within one drawing, as p and q do in PK. Words
 * are centred on the visible shape, not on the picture: newsKind sets them at 30 because its notch
 * cuts in to 60.5, and task/label at 12.6 because its upper edge sags to 8 in the middle of a
 * height of 18.
 */
export const labels: Picture[] = [
  cornerTag('live/label_hot', [25, 14], '热门', '#FF8A4C', '#FF4D5E'),
  cornerTag('personal_center/label_hot', [24, 14], '推荐', '#FF8A4C', '#FF4D5E'),
  newsKind('label_good', '有利情报', '#FF3F51', '#FF7A80'),
  newsKind('label_bad', '不利情报', '#2B75FF', '#6BA0FF'),
  newsKind('label_neutral', '中立情报', '#969EA7', '#B4BCC4'),
  sideMark('label_red2', red),
  sideMark('label_blue2', blue),
  versus('competition/VS'),
  versus('live_Horizontal/VS'),
  card('yellowcard', '#FFD84D', '#FFB400'),
  card('redcard', '#FF6B6B', '#F03A46'),
  drawing(
    'competition/corner',
    12,
    16,
    stroked('M3 1.5v13', grey, 1.5) +
      shape('M3.6 1.8 11 4.7 3.6 7.8z', '#F2574E') +
      stroked('M3 14.5h4.5', grey, 1.5),
  ),
  drawing(
    'live_Horizontal/PK',
    25,
    14,
    defs(linear('p', 0, '#FF8B3D', '#FFB23D'), linear('q', 0, '#4A9BFF', '#2B6BFF')) +
      shape('M4 0h11.5l-5 14H0z', 'url(#p)') +
      shape('M14.5 0H25l-4 14H9.5z', 'url(#q)') +
      `<g ${slanted}>${words('PK', 14, 7, 10, white)}</g>`,
  ),
  drawing(
    'live/label',
    20.5,
    20.5,
    // A text begins 8 from its left edge.
    box(0.5, 3, 3.5, 14.5, 1.75, gold),
  ),
  drawing('home/news', 31, 15, `<g ${slanted}>${words('头条', 17, 7.5, 14, '#E2903B')}</g>`),
  drawing(
    'home/tab_new',
    30,
    16,
    defs(linear('n', 0, '#FFA65C', '#FF6A5A')) +
      box(0, 0, 30, 16, 3, 'url(#n)') +
      words('最新', 15, 8, 10, white),
  ),
  drawing(
    'home/tab_live_not_start',
    47.5,
    17,
    box(0, 0, 47.5, 17, 3, '#000', 'opacity=".48"') + words('未开播', 23.75, 8.5, 10, white),
  ),
  drawing(
    'task/label',
    44,
    18,
    defs(linear('r', 0, '#FF8A5C', '#F0533F')) +
      shape('M0 5c14 4 30 4 44 0v9a4 4 0 0 1-4 4H4a4 4 0 0 1-4-4z', 'url(#r)') +
      words('大礼包', 22, 12.6, 9, white),
  ),
  drawing(
    'distribution/title',
    96,
    24,
    defs(linear('r', 0, '#F8CC92', '#E7A459')) +
      shape('M0 0h96v4c-9 0-8 20-22 20H22C8 24 9 4 0 4z', 'url(#r)') +
      star(25, 11, 3.4, '#FFF6E4') +
      star(71, 11, 3.4, '#FFF6E4') +
      words('新成员', 48, 11, 11, white),
  ),
];
