// Pixels of one frame, and small pictures that are laid over them.
import { Resvg } from '@resvg/resvg-js';

export interface Sprite {
  width: number;
  height: number;
  /** One number a pixel, as memory holds red, green, blue and opacity; colours are multiplied by their opacity. */
  pixels: Uint32Array;
}

/** Draws SVG shapes; one unit is one pixel, times `scale`. */
export function drawSprite(width: number, height: number, shapes: string, scale = 1): Sprite {
  const text = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${shapes}</svg>`;
  const image = new Resvg(text, {
    font: { loadSystemFonts: false },
    fitTo: { mode: 'zoom', value: scale },
  }).render();
  const { width: wide, height: high } = image;
  return { width: wide, height: high, pixels: new Uint32Array(new Uint8Array(image.pixels).buffer) };
}

export class Canvas {
  readonly pixels: Uint32Array;

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.pixels = new Uint32Array(width * height);
  }

  get bytes() {
    return new Uint8Array(this.pixels.buffer);
  }

  /** Fills the frame with the part of a wider picture that begins `left` pixels from its edge. */
  show(background: Sprite, left = 0) {
    for (let y = 0; y < this.height; y++) {
      const start = y * background.width + Math.round(left);
      this.pixels.set(background.pixels.subarray(start, start + this.width), y * this.width);
    }
  }

  lay(sprite: Sprite, left: number, top: number) {
    const x0 = Math.round(left);
    const y0 = Math.round(top);
    const from = Math.max(0, -x0);
    const to = Math.min(sprite.width, this.width - x0);
    for (let y = Math.max(0, -y0); y < Math.min(sprite.height, this.height - y0); y++) {
      let source = y * sprite.width + from;
      let target = (y + y0) * this.width + from + x0;
      for (let x = from; x < to; x++, source++, target++) {
        const colour = sprite.pixels[source];
        const opacity = colour >>> 24;
        if (opacity === 255) this.pixels[target] = colour;
        else if (opacity > 0) this.pixels[target] = over(colour, this.pixels[target], 255 - opacity);
      }
    }
  }
}

/** Lays a see-through colour over an opaque one, red and blue in one step. */
function over(colour: number, below: number, rest: number) {
  const redBlue = (((below & 0xff00ff) * rest) >>> 8) & 0xff00ff;
  const green = (((below & 0x00ff00) * rest) >>> 8) & 0x00ff00;
  return ((colour & 0xffffff) + redBlue + green) | 0xff000000;
}

const digits: Record<string, string> = {
  '0': 'M0 0H6V10H0Z',
  '1': 'M1 1L4 0V10',
  '2': 'M0 0H6V5H0V10H6',
  '3': 'M0 0H6V10H0M1 5H6',
  '4': 'M0 0V5H6M6 0V10',
  '5': 'M6 0H0V5H6V10H0',
  '6': 'M6 0H0V10H6V5H0',
  '7': 'M0 0H6L2.5 10',
  '8': 'M0 0H6V10H0ZM0 5H6',
  '9': 'M6 5H0V0H6V10H0',
  ':': 'M3 3V3.2M3 7V7.2',
  '-': 'M1 5H5',
  "'": 'M2 0V2.5',
};

/** Figures drawn as lines, so that no font is needed. */
export const figures = (text: string, x: number, y: number, size: number, colour: string) =>
  [...text]
    .map(
      (sign, i) =>
        `<path transform="translate(${x + i * size * 0.9} ${y}) scale(${size / 10})" d="${digits[sign] ?? ''}" ` +
        `fill="none" stroke="${colour}" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round"/>`,
    )
    .join('');
