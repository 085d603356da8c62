// Shapes that larger drawings share: gradients, boxes, lettering. Sizes are the app's logical pixels.
import { pixelsPerUnit } from './palette';
import { picture, svg, type Picture } from './render';

/** A picture of the app's own, `width` × `height` as shown. */
export function drawing(
  name: string,
  width: number,
  height: number,
  content: string,
  density = pixelsPerUnit,
): Picture {
  // A name without a dot becomes a PNG. One that ends in .jpg keeps its ending, by which `picture`
  // chooses JPEG.
  const file = name.includes('.') ? name : `${name}.png`;
  // Only the pixel width grows with `density`; the SVG keeps logical units, so 100 wide at density
  // 3 gives 300 pixels.
  return picture(`app/public/assets/images/gold/${file}`, width * density, svg(width, height, content));
}

type Stop = string | [offset: number, colour: string, opacity?: number];
/**
 * Bare colours are spread evenly by their place in the list: three land at 0, 0.5 and 1.
 * `Math.max` keeps a single colour from dividing zero by zero.
 */
const stopsOf = (stops: Stop[]) =>
  stops
    .map((stop, i) =>
      typeof stop === 'string' ? ([i / Math.max(1, stops.length - 1), stop] as const) : stop,
    )
    .map(
      ([offset, paint, opacity = 1]) =>
        `<stop offset="${offset}" stop-color="${paint}" stop-opacity="${opacity}"/>`,
    )
    .join('');

/** A gradient along `angle` degrees, 0 being rightwards and 90 downwards. */
export function linear(id: string, angle: number, ...stops: Stop[]): string {
  // Half the gradient's length to either side of the middle, in shares of the painted shape's box.
  // At 90 degrees it runs from 0.5, 0 to 0.5, 1.
  const [x, y] = [Math.cos((angle * Math.PI) / 180) / 2, Math.sin((angle * Math.PI) / 180) / 2];
  const at = (value: number) => +value.toFixed(3);
  return `<linearGradient id="${id}" x1="${at(0.5 - x)}" y1="${at(0.5 - y)}" x2="${at(0.5 + x)}" y2="${at(0.5 + y)}">${stopsOf(stops)}</linearGradient>`;
}
export const radial = (id: string, ...stops: Stop[]): string =>
  `<radialGradient id="${id}">${stopsOf(stops)}</radialGradient>`;
export const defs = (...parts: string[]): string => `<defs>${parts.join('')}</defs>`;

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  r: number,
  fill: string,
  more = '',
): string => `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${r}" fill="${fill}" ${more}/>`;
export const circle = (x: number, y: number, r: number, fill: string, more = ''): string =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" ${more}/>`;
export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, more = ''): string =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;
export const shape = (d: string, fill: string, more = ''): string =>
  `<path d="${d}" fill="${fill}" ${more}/>`;
export const stroked = (d: string, paint: string, width: number, more = ''): string =>
  `<path d="${d}" fill="none" stroke="${paint}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;
/**
 * SVG applies these from right to left: the content is scaled, then turned about its own origin,
 * then moved.
 */
export const at = (x: number, y: number, content: string, scale = 1, turn = 0): string =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${content}</g>`;

/** Only what lies inside the frame. One a drawing. */
export const within = (frame: string, content: string): string =>
  `<clipPath id="within">${frame}</clipPath><g clip-path="url(#within)">${content}</g>`;

/** Lettering centred on x, y. */
export function words(text: string, x: number, y: number, size: number, paint: string, more = ''): string {
  // SVG places text by its baseline, hence the shift by 0.36 of the size: size 20 at y 50 is
  // written at 57.2. `text` goes in as markup, so `&` and `<` must arrive escaped.
  return (
    `<text x="${x}" y="${+(y + size * 0.36).toFixed(2)}" font-family="Noto Sans CJK SC" font-weight="700" ` +
    `font-size="${size}" fill="${paint}" text-anchor="middle" ${more}>${text}</text>`
  );
}
