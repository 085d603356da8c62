// Turns SVG text into the files that the app and the picture host serve.
import { execFileSync } from 'node:child_process';
import { Resvg } from '@resvg/resvg-js';
import { encodePng } from './png';

/** One file to be made: `path` counts from the repository's root. */
export interface Picture {
  path: string;
  make: () => Buffer | Promise<Buffer>;
}

/** Draws an SVG as PNG, `width` pixels wide; the height follows the SVG's own proportions. */
export function toPng(svg: string, width: number): Buffer {
  const hasText = svg.includes('<text');
  const resvg = new Resvg(svg, {
    fitTo: { mode: 'width', value: Math.round(width) },
    font: { loadSystemFonts: hasText, defaultFontFamily: 'Noto Sans CJK SC' },
  });
  const image = resvg.render();
  return encodePng(image.width, image.height, separated(image.pixels));
}

/** The renderer hands out colours multiplied by their opacity; files hold them apart. */
function separated(pixels: Uint8Array): Uint8Array {
  return pixels.map((value, i) => {
    const opacity = pixels[i | 3]!;
    return opacity === 0 || (i & 3) === 3 ? value : Math.min(255, Math.round((value * 255) / opacity));
  });
}

/** Draws an SVG as JPEG on white. */
export function toJpg(svg: string, width: number, quality = 82): Buffer {
  const args = ['png:-', '-background', 'white', '-flatten', '-strip', '-interlace', 'JPEG'];
  return execFileSync('convert', [...args, '-quality', String(quality), 'jpg:-'], {
    input: toPng(svg, width),
    maxBuffer: 64 << 20,
  });
}

/** A picture whose kind follows from the ending of its path. */
export function picture(path: string, width: number, svg: string | (() => string)): Picture {
  const draw = path.endsWith('.jpg') ? toJpg : toPng;
  return { path, make: () => draw(typeof svg === 'string' ? svg : svg(), width) };
}

/** Wraps shapes in an SVG of the given size. */
export function svg(width: number, height: number, content: string): string {
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ` +
    `width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`
  );
}
