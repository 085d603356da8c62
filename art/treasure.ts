// Coins, gems, medals and gift boxes, on the glyphs' 24-unit grid.
import { colour } from './palette';
import type { Glyph } from './glyphs';

const gradient = (id: string, from: string, to: string) =>
  `<linearGradient id="${id}" x1=".2" y1="0" x2=".8" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`;

/** A five-pointed star with soft corners. */
export function star(x: number, y: number, r: number, paint: string): Glyph {
  // Tips and notches alternate every 36 degrees. The quarter turn subtracted puts the first tip
  // straight above the middle, at y − r.
  const points = Array.from({ length: 10 }, (_, i) => {
    const radius = i % 2 === 0 ? r : r * 0.48;
    const angle = (Math.PI * i) / 5 - Math.PI / 2;
    return `${(x + radius * Math.cos(angle)).toFixed(2)} ${(y + radius * Math.sin(angle)).toFixed(2)}`;
  });
  // The stroke in the same paint, with round joins, is what softens the corners. It also makes the
  // star reach about 0.09 r beyond its points.
  return `<path d="M${points.join('L')}Z" fill="${paint}" stroke="${paint}" stroke-width="${r * 0.18}" stroke-linejoin="round"/>`;
}

/**
 * `id` begins both gradient ids, so coins with different ids can share a drawing without taking
 * each other's colours. The radii 10.5 and 8.1 leave a rim 2.4 units wide.
 */
function coinOf(id: string, rim: [string, string], face: [string, string], mark: string): Glyph {
  return (
    `<defs>${gradient(`${id}r`, ...rim)}${gradient(`${id}f`, ...face)}</defs>` +
    `<circle cx="12" cy="12" r="10.5" fill="url(#${id}r)"/><circle cx="12" cy="12" r="8.1" fill="url(#${id}f)"/>` +
    star(12, 12.2, 5.1, mark)
  );
}

export const coin = coinOf('coin', ['#FFD97A', '#F09A28'], ['#F6A531', '#FFCB5C'], '#FFF6DC');
/** The points mark, for the look without money. */
export const points = coinOf('points', ['#FFB79A', '#F0623A'], ['#F26A41', '#FF9A70'], '#FFF3EA');
/** For coloured headers as well as for white rows. */
export const coinStack: Glyph =
  `<defs>${gradient('stack', '#FFE39A', '#F2A02E')}</defs>` +
  [17.6, 13.8]
    .map(
      (y) =>
        `<path d="M3 ${y - 3}v3c0 2.2 4 4 9 4s9-1.8 9-4v-3z" fill="#DB8A22"/><ellipse cx="12" cy="${y - 3}" rx="9" ry="4" fill="#FFD06A"/>`,
    )
    .join('') +
  `<path d="M3 6.6v3.4c0 2.2 4 4 9 4s9-1.8 9-4V6.6z" fill="#E2942B"/><ellipse cx="12" cy="6.6" rx="9" ry="4.4" fill="url(#stack)"/>` +
  `<ellipse cx="12" cy="6.6" rx="5.2" ry="2.3" fill="#FFF3CF" opacity=".85"/>`;

/**
 * The first path is the whole outline; the eight facets after it cover it completely and share
 * their corners. Move a corner in all the paths that use it, or the base colour shows through.
 */
export const diamond: Glyph =
  `<path d="M6.2 3.5h11.6L23 9.6 12 21.8 1 9.6z" fill="#3FB6F5"/>` +
  `<path d="M6.2 3.5 1 9.6h6.6z" fill="#7AD7FF"/><path d="M6.2 3.5h5.8L7.6 9.6z" fill="#B9ECFF"/>` +
  `<path d="M12 3.5h5.8l-1.4 6.1z" fill="#8FDEFF"/><path d="M12 3.5 7.6 9.6h8.8z" fill="#E4F8FF"/>` +
  `<path d="M17.8 3.5 23 9.6h-6.6z" fill="#57C4FA"/><path d="M1 9.6h6.6L12 21.8z" fill="#4FBDF8"/>` +
  `<path d="M7.6 9.6h8.8L12 21.8z" fill="#8EDCFF"/><path d="M16.4 9.6H23L12 21.8z" fill="#2796E4"/>`;

/** A gift box; open, light and confetti come out of it. */
export function giftBox(open: boolean): Glyph {
  // The lid is painted after the body. Closed, it spans y 7 to 12 and overlaps the body, which
  // starts at 11, by one unit; open, the flaps lie over the light and stars.
  const lid = open
    ? `<path d="M4.5 8.6 12 2l7.5 6.6-3 4h-9z" fill="#FFE9A8" opacity=".8"/>` +
      star(12, 6.4, 2.6, '#FFB52E') +
      star(6.3, 4.4, 1.2, '#FF8A5C') +
      star(18, 3.8, 1.3, '#6FC3FF') +
      `<path d="m1.8 10.6 3.6-2.9 2 1.3-2.7 3.8z" fill="#F0533F"/><path d="m22.2 10.6-3.6-2.9-2 1.3 2.7 3.8z" fill="#F0533F"/>`
    : `<path d="M12 7.3C9.8 2.2 5.4 2.4 5.6 5.2c.1 1.9 3.2 2.6 6.4 2.1 3.2.5 6.3-.2 6.4-2.1.2-2.8-4.2-3-6.4 2.1z" fill="none" stroke="#FFC24A" stroke-width="1.7"/>` +
      `<rect x="2" y="7" width="20" height="5" rx="1.4" fill="#FF7159"/><rect x="10" y="7" width="4" height="5" fill="#FFD36E"/>`;
  return (
    `<defs>${gradient('box', '#FF7F63', '#EE4B3A')}</defs>` +
    `<path d="M3.5 11h17v8.5a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2z" fill="url(#box)"/>` +
    `<path d="M10 11h4v10.5h-4z" fill="#FFC95C"/><path d="M3.5 11h17v1.8h-17z" fill="#C93427" opacity=".35"/>${lid}`
  );
}

/** A winner's medal between wings of laurel, 31 × 24. */
export function medal(place: number): string {
  // `place` must be 1, 2 or 3. Any other value finds no row, and taking the colours apart throws.
  const [light, mid, deep] = [
    ['#FFE9A3', '#FFC23D', '#E88F12'],
    ['#F4F7FC', '#C3CDDB', '#8C9AB0'],
    ['#FFD9BC', '#E9A377', '#B96F41'],
  ][place - 1]!;
  // The digits are stroked lines rather than text, so the medal needs no font.
  const digit = [
    'M14 10.7 16 9.4v7.4',
    'M13.5 10.9c.3-2.2 4.2-2.1 4.1.2-.1 1.8-2.9 2.9-4.2 5.5h4.4',
    'M13.6 9.6h3.9l-2.3 2.9c3.6-.1 3.3 4.4.1 4.3-.9 0-1.6-.4-2-1.1',
  ][place - 1]!;
  // Three leaves, each 4 units higher than the last and turned 14 degrees further; the middle one
  // takes the deep tone to stand apart.
  const wing = [0, 1, 2]
    .map(
      (i) =>
        `<path d="M${9 - i * 0.2} ${17.5 - i * 4}c-4.2 1.4-7-.2-8.4-3 3.8-.9 7 .1 8.4 3z" fill="${i === 1 ? deep : mid}" transform="rotate(${i * 14} 9 ${17 - i * 4})"/>`,
    )
    .join('');
  // The matrix mirrors the wing by sending x to 31 − x, so a leaf's foot at 9 lands at 22. The
  // gradient id `m` is the same for each place, so medals of different places in one SVG would
  // clash.
  return (
    `<defs>${gradient('m', light!, mid!)}</defs><g>${wing}</g><g transform="matrix(-1 0 0 1 31 0)">${wing}</g>` +
    `<path d="m10.8 3.2 2.4 2 2.3-3.7 2.3 3.7 2.4-2-.8 4.3h-7.8z" fill="${mid}"/>` +
    `<circle cx="15.5" cy="13.1" r="7.9" fill="${deep}"/><circle cx="15.5" cy="13.1" r="6.7" fill="url(#m)"/>` +
    `<path d="${digit}" fill="none" stroke="${place === 2 ? '#5D6B82' : colour.bronze}" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round"/>`
  );
}
