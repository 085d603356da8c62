// Glyphs on a 24-unit grid: the open icon set, coloured, and ways to set them on a ground.
import { icons as solar } from '@iconify-json/solar';
import { colour, stroke } from './palette';
import { picture, svg, type Picture } from './render';

/** The body of an SVG on the 24-unit grid. */
export type Glyph = string;

export const gold = 'url(#gold)';
const gradients =
  `<defs><linearGradient id="gold" gradientUnits="userSpaceOnUse" x1="4" y1="2" x2="18" y2="23">` +
  `<stop stop-color="#FBCB8C"/><stop offset="1" stop-color="#E39A4A"/></linearGradient></defs>`;

function body(name: string): string {
  const icon = solar.icons[name];
  if (!icon) throw new Error(`no such glyph: ${name}`);
  return icon.body;
}

/** Two-tone glyphs mark their quieter half with half opacity; that half takes the second colour. */
function twoTone(source: string, main: string, second: string, attribute: 'fill' | 'stroke'): Glyph {
  return source
    .replace(/<[^>]* opacity=".5"[^>]*>/g, (tag) => {
      const solid = tag.replace(' opacity=".5"', '');
      return solid.includes('currentColor')
        ? solid.replaceAll('currentColor', second)
        : solid.replace(/(\/?>)$/, ` ${attribute}="${second}"$1`);
    })
    .replaceAll('currentColor', main);
}

/** Outlined. */
export const line = (name: string, paint: string): Glyph =>
  body(`${name}-linear`).replaceAll('currentColor', paint);
/** Outlined in two colours. */
export const duo = (name: string, main: string, second: string = colour.gold): Glyph =>
  twoTone(body(`${name}-line-duotone`), main, second, 'stroke');
/** Filled. */
export const solid = (name: string, paint: string): Glyph =>
  body(`${name}-bold`).replaceAll('currentColor', paint);
/** Filled in two colours. */
export const tint = (name: string, main: string, second: string): Glyph =>
  twoTone(body(`${name}-bold-duotone`), main, second, 'fill');

/** An own outline in the set's manner. */
export const path = (d: string, paint: string): Glyph =>
  `<path d="${d}" fill="none" stroke="${paint}" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"/>`;
export const dot = (x: number, y: number, r: number, paint: string): Glyph =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${paint}"/>`;

/** Scales a glyph about its centre. */
export const scaled = (glyph: Glyph, factor: number, dx = 0, dy = 0): Glyph => {
  const thinner = glyph.replace(
    /stroke-width="([\d.]+)"/g,
    (_, width) => `stroke-width="${+(width / factor).toFixed(2)}"`,
  );
  const shift = 12 - 12 * factor;
  return `<g transform="translate(${shift + dx} ${shift + dy}) scale(${factor})">${thinner}</g>`;
};
/** Sets a glyph on a round ground. */
export const onDisc = (glyph: Glyph, ground: string, factor = 0.58, opacity = 1): Glyph =>
  `<circle cx="12" cy="12" r="12" fill="${ground}" opacity="${opacity}"/>${scaled(glyph, factor)}`;
/** The dark glass under controls that lie on a moving picture. */
export const onGlass = (glyph: Glyph, factor = 0.6): Glyph => onDisc(glyph, '#000', factor, 0.32);
/** Crossed out; the line is cut free from the glyph under it. */
export const slashed = (glyph: Glyph, paint: string): Glyph =>
  `<mask id="cut"><rect width="24" height="24" fill="#fff"/>` +
  `<path d="M5 2 22 19" stroke="#000" stroke-width="2.2"/></mask><g mask="url(#cut)">${glyph}</g>` +
  path('M3.5 3.5 20.5 20.5', paint);

/**
 * A row of pictures in one folder. Lines keep the same width on the screen whatever size the icon is
 * shown at, and small icons fill their box.
 */
export function icons(
  folder: string,
  size: number,
  entries: Record<string, Glyph | [number, Glyph]>,
): Picture[] {
  return Object.entries(entries).map(([name, entry]) => {
    const [shown, glyph] = typeof entry === 'string' ? [size, entry] : entry;
    const weight = Math.min(2.3, ((stroke + shown / 90) * 24) / shown);
    const content = glyph.replace(
      /stroke-width="([\d.]+)"/g,
      (_, width) => `stroke-width="${+((width / stroke) * weight).toFixed(2)}"`,
    );
    const fillsBox = content.includes('r="12"');
    const full = shown <= 16 && !fillsBox ? scaledWhole(content, 12 / (10 + weight / 2)) : content;
    return picture(
      `app/public/assets/images/gold/${folder}/${name}.png`,
      shown * 3,
      svg(24, 24, gradients + full),
    );
  });
}

/** A glyph in a box that isn't square; `view` is the part of the grid that fills it. */
export const cropped = (
  path: string,
  [width, height]: [number, number],
  [x, y, extent]: [number, number, number],
  glyph: Glyph,
): Picture => {
  const factor = width / extent;
  const body = `<g transform="scale(${factor}) translate(${-x} ${-y})">${gradients}${glyph}</g>`;
  return picture(`app/public/assets/images/gold/${path}.png`, width * 3, svg(width, height, body));
};

const scaledWhole = (content: string, factor: number): string =>
  `<g transform="translate(${12 - 12 * factor} ${12 - 12 * factor}) scale(${factor})">${content}</g>`;
