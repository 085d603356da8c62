// Small looped GIFs: live badges, loading marks and sound waves.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { colour } from './palette';
import { type Picture, svg, toPng } from './render';

/**
 * One entry describes one GIF: toGif() calls draw once per frame, renders the markup at width by
 * height and joins the frames. A loop lasts frames times delay, so 12 frames of 8 take 0.96
 * seconds.
 */
interface Loop {
  /** Path under the folder of the app's pictures. */
  name: string;
  /** Size in the app's logical pixels. */
  width: number;
  height: number;
  /** GIF knows no half transparency: edges are blended into this colour, the ground on which the picture lies. */
  ground: string;
  frames: number;
  /** Hundredths of a second. */
  delay: number;
  /** `turn` runs from 0 to 1 over one loop. */
  draw: (turn: number) => string;
}

/**
 * This gives 0 at turn 0, 1 at 0.5 and 0 again at 1. It repeats for every whole turn, so callers
 * may add an offset that goes past 1 and the loop still closes without a jump.
 */
const wave = (turn: number) => 0.5 - 0.5 * Math.cos(2 * Math.PI * turn);

/** Bars that rise and fall like a voice. */
function bars(
  turn: number,
  place: { x: number; base: number; gap: number; width: number },
  heights: number[],
) {
  return heights
    .map((height, bar) => {
      // A bar moves between 0.35 and 1 times its height, so one of 8 runs from 2.8 to 8 and does
      // not vanish. The offset of 0.37 per bar keeps neighbours out of step.
      const grown = height * (0.35 + 0.65 * wave(turn + bar * 0.37));
      // y counts downward, so taking the grown height from the base keeps the foot still while the
      // top moves.
      return `<rect x="${place.x + bar * place.gap}" y="${place.base - grown}" width="${place.width}" height="${grown}" rx="${place.width / 2}" fill="#fff"/>`;
    })
    .join('');
}

/**
 * The size is fixed once and the returned function serves as draw. At height 16 the base is 12, so
 * the tallest bar, 8, fills 4 to 12 and is centred.
 */
function liveBadge(width: number, height: number): (turn: number) => string {
  return (turn) =>
    `<defs><linearGradient id="live" x2="1" y2=".4"><stop stop-color="#FF8A4C"/><stop offset="1" stop-color="#F2433F"/></linearGradient></defs>` +
    `<rect width="${width}" height="${height}" rx="4" fill="url(#live)"/>` +
    bars(turn, { x: 5, base: height / 2 + 4, gap: 2.7, width: 1.6 }, [6, 8, 7]) +
    `<text x="${width / 2 + 5.6}" y="${height / 2 + 3.4}" font-size="9.4" font-weight="700" font-family="Noto Sans CJK SC" text-anchor="middle" fill="#fff">直播中</text>`;
}

/** A voice message being played: its waves leave the speaker one after the other. */
function speaking(turn: number): string {
  // With three frames this yields no wave, then one, then two. The small addition to the frame
  // number in toGif() keeps turn * 3 from rounding to just below a whole number, which would drop
  // a wave.
  const waves = ['M10.8 7.6a6.2 6.2 0 0 1 0 8.8', 'M15 4.2a11 11 0 0 1 0 15.6'].slice(
    0,
    Math.floor(turn * 3),
  );
  // The inner svg has no size of its own and fills the picture, so its view box fits the 24-unit
  // drawing to 14 pixels and trims 0.85 from each side.
  return (
    `<svg viewBox=".85 .85 22.3 22.3"><circle cx="6.2" cy="12" r="2.2" fill="${colour.dark}"/>` +
    `<path d="${waves.join('')}" fill="none" stroke="${colour.dark}" stroke-width="2.3" stroke-linecap="round"/></svg>`
  );
}

const loops: Loop[] = [
  {
    name: 'home/animation_tab_live',
    width: 43.5,
    height: 16,
    ground: '#5A3A38',
    frames: 12,
    delay: 8,
    draw: liveBadge(43.5, 16),
  },
  {
    name: 'home/animation_tab_live2',
    width: 47.5,
    height: 17,
    ground: '#F8B9A8',
    frames: 12,
    delay: 8,
    draw: liveBadge(47.5, 17),
  },
  {
    name: 'live_Horizontal/LOADING2',
    width: 60,
    height: 16,
    ground: '#1E1E21',
    frames: 16,
    delay: 6,
    draw: (turn) =>
      [0, 1, 2, 3, 4]
        .map((ball) => {
          // The lower half of the sine is cut to 0, so each ball rests for half the loop. The cut
          // has to come before the power, because a negative number to the power of 1.5 is NaN.
          const lift = Math.max(0, Math.sin(2 * Math.PI * (turn - ball * 0.11))) ** 1.5;
          const paint = lift > 0.4 ? colour.goldLight : colour.gold;
          return `<circle cx="${8 + ball * 11}" cy="${12 - 7.5 * lift}" r="2.7" fill="${paint}" fill-opacity="${0.55 + 0.45 * lift}"/>`;
        })
        .join(''),
  },
  {
    name: 'video_message/voice',
    width: 44,
    height: 44,
    ground: '#4A4C50',
    frames: 14,
    delay: 7,
    draw: (turn) =>
      [10, 20, 30, 18, 24, 12]
        .map((height, bar) => {
          // Bars are 5 to 35 tall and are centred on 22, the middle of the 44-pixel picture, so
          // they grow both ways.
          const grown = 5 + height * wave(turn + bar * 0.29);
          return `<rect x="${4 + bar * 6.4}" y="${22 - grown / 2}" width="3.4" height="${grown}" rx="1.7" fill="#fff"/>`;
        })
        .join(''),
  },
  {
    name: 'video_message/icon_saying',
    width: 14,
    height: 14,
    ground: '#FFFFFF',
    frames: 3,
    delay: 30,
    draw: speaking,
  },
  {
    name: 'video_message/icon_saying2',
    width: 14,
    height: 14,
    ground: '#FFDF9B',
    frames: 3,
    delay: 30,
    // The mirror lies outside the inner svg and therefore works in picture pixels: its 14 is the
    // width of this loop, not the 24 of the glyph grid.
    draw: (turn) => `<g transform="matrix(-1 0 0 1 14 0)">${speaking(turn)}</g>`,
  },
];

/**
 * This needs ImageMagick's convert on the path. A failing call throws, and the folder of frames is
 * still removed.
 */
function toGif({ width, height, ground, frames, delay, draw }: Loop): Buffer {
  const folder = mkdtempSync(join(tmpdir(), 'frames-'));
  try {
    const files = Array.from({ length: frames }, (_, frame) => {
      const file = join(folder, `${String(frame).padStart(2, '0')}.png`);
      // The last of 12 frames is drawn at about 0.917, not at 1, which would repeat the first
      // frame and make the loop stutter.
      writeFileSync(file, toPng(svg(width, height, draw((frame + 0.001) / frames)), width * 3));
      return file;
    });
    // A copy of the frame is flattened onto the ground, a second becomes a mask that is either on
    // or off at 35% opacity, and the mask is then set on the flattened copy. The original must be
    // deleted before composing, so that just those two remain.
    const solid = ['(', '-clone', '0', '-background', ground, '-alpha', 'remove', ')'];
    const mask = ['(', '-clone', '0', '-alpha', 'extract', '-threshold', '35%', ')'];
    const cut = ['-delete', '0', '-alpha', 'off', '-compose', 'CopyOpacity', '-composite'];
    for (const file of files) execFileSync('convert', [file, ...solid, ...mask, ...cut, file]);
    const out = join(folder, 'loop.gif');
    // Delay and disposal apply to the images read after them, so they must stand before the files.
    // Clearing each frame keeps a lowered bar from leaving its taller shape behind.
    const looped = ['-delay', String(delay), '-dispose', 'Background', ...files, '-loop', '0'];
    execFileSync('convert', [...looped, '+dither', '-colors', '64', '-layers', 'OptimizeTransparency', out]);
    return readFileSync(out);
  } finally {
    rmSync(folder, { recursive: true });
  }
}

export async function loopPictures(): Promise<Picture[]> {
  return loops.map((loop) => ({
    path: `app/public/assets/images/gold/${loop.name}.gif`,
    // Nothing is drawn until make is called, so art/make.ts can filter by path without starting
    // convert.
    make: () => toGif(loop),
  }));
}
