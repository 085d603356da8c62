// What the points shop has on its shelves: each thing on a lit ground of its own colour.
import { placedGlyph } from './emoji_glyphs';
import { type Picture, picture, svg } from './render';

/**
 * Lists the goods of the points shop and draws a 400 by 260 picture for each, with the ware's two
 * colours setting the wall behind it and the stand beneath it. The row's place in the list gives
 * the file its number, so the first row becomes 01.jpg and the tenth 10.jpg. Moving a row
 * therefore renumbers the pictures after it, while adding one at the end leaves the others alone.
 */
const wares = [
  { glyph: 'mobile-phone', light: '#DCEBFF', dark: '#8DB8F5' },
  { glyph: 'scarf', light: '#FFE3E1', dark: '#F59A94' },
  { glyph: 'soccer-ball', light: '#E0F5E6', dark: '#86CFA0' },
  { glyph: 'basketball', light: '#FFEBD8', dark: '#F5B27C' },
  { glyph: 'cup-with-straw', light: '#E3F4FA', dark: '#8CCBE0' },
  { glyph: 't-shirt', light: '#E4E9FF', dark: '#9DACF0' },
  { glyph: 'megaphone', light: '#FFF2D6', dark: '#F2C772' },
  { glyph: 'trophy', light: '#F7EDDD', dark: '#D9B27C' },
  { glyph: 'gloves', light: '#EBE6FB', dark: '#B3A2E6' },
  { glyph: 'popcorn', light: '#FFE9EC', dark: '#F2A3AF' },
];

/**
 * SVG paints in the order written: wall, lamp glow, stand, shadow, and the glyph last, so that
 * nothing covers the ware.
 */
function shelf({ glyph, light, dark }: (typeof wares)[number]): string {
  return svg(
    400,
    260,
    `<defs><linearGradient id="wall" x2="0" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>` +
      `<radialGradient id="lamp"><stop stop-color="#fff" stop-opacity=".85"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>` +
      `<path fill="url(#wall)" d="M0 0h400v260H0z"/><circle cx="200" cy="112" r="150" fill="url(#lamp)"/>` +
      `<ellipse cx="200" cy="216" rx="118" ry="20" fill="${dark}"/><ellipse cx="200" cy="209" rx="118" ry="20" fill="#fff" fill-opacity=".8"/>` +
      `<ellipse cx="200" cy="207" rx="62" ry="9" fill="#000" fill-opacity=".14"/>${placedGlyph(glyph, 122, 46, 156)}`,
  );
}

export const warePictures = (): Picture[] =>
  wares.map((ware, index) =>
    picture(`backend/pictures/images/shop/${String(index + 1).padStart(2, '0')}.jpg`, 600, () => shelf(ware)),
  );
