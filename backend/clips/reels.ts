// The short videos: shots of the same subject, cut together. A shot is a cover that a moving camera films, so every
// video begins with its own cover. Shots are filmed once; cutting takes no time worth speaking of.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { mkdir, rename, rm, writeFile } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { isUprightVideo, picture, pictureCounts, videoCovers, type Subject } from '../pictures/pictures';
import { clipFolder } from './clips';

const pictures = fileURLToPath(new URL('../pictures/', import.meta.url));
const FRAMES_PER_SECOND = 25;
const SHOT_FRAMES = 45;
export const SHOT_SECONDS = SHOT_FRAMES / FRAMES_PER_SECOND;

export const shapes = {
  wide: { width: 640, height: 360 },
  upright: { width: 404, height: 720 },
  square: { width: 480, height: 480 },
};
type Shape = keyof typeof shapes;

interface Reel {
  subject: Subject;
  shape: Shape;
  /** Number of the cover that it begins with. */
  cover: number;
  shots: number;
}

export const reelFile = ({ subject, shape, cover, shots }: Reel) =>
  `reel_${subject}_${shape}_${cover}_${shots}.mp4`;

function readReel(file: string): Reel | null {
  const [, subject, shape, cover, shots] =
    /^reel_(football|basketball|talk)_(wide|upright|square)_(\d{1,2})_(\d{1,2})\.mp4$/.exec(file) ?? [];
  if (!shots || Number(cover) >= pictureCounts.video) return null;
  return { subject: subject as Subject, shape: shape as Shape, cover: Number(cover), shots: Number(shots) };
}

const underWay = new Map<string, Promise<void>>();

/** Makes what the name tells, unless it is there; other names are left alone. */
export async function makeReel(file: string): Promise<void> {
  const reel = readReel(file);
  if (reel) await keep(file, () => cut(reel, file));
}

/** Films what most videos are cut from, so that the first one starts as quickly as the next. */
export async function filmShots(): Promise<void> {
  const covers = Array.from({ length: pictureCounts.video }, (_, cover) => cover);
  const films = covers.map((cover) => film(cover, isUprightVideo(cover) ? 'upright' : 'wide'));
  await Promise.all([...films, ...Array.from({ length: SOUNDS }, (_, kind) => record(kind))]);
}

/** Several may ask for the same file at once, and several backends share the folder. */
function keep(file: string, make: () => Promise<void>): Promise<void> {
  const path = `${clipFolder}/${file}`;
  if (existsSync(path)) return Promise.resolve();
  const running = underWay.get(file) ?? make().finally(() => underWay.delete(file));
  underWay.set(file, running);
  return running;
}

async function cut({ subject, shape, cover, shots }: Reel, file: string) {
  const others = videoCovers(subject).filter(
    (each) => each !== cover && isUprightVideo(each) === (shape !== 'wide'),
  );
  const order = [
    cover,
    ...Array.from({ length: shots - 1 }, (_, i) => others[(cover + i * 3) % others.length] ?? cover),
  ];
  const [sound, ...films] = await Promise.all([record(cover), ...order.map((each) => film(each, shape))]);
  const list = `${clipFolder}/draft-${process.pid}-${file}.txt`;
  await writeFile(list, films.map((each) => `file '${each}'\n`).join(''));
  const output = `-map 0:v -map 1:a -c copy -t ${shots * SHOT_SECONDS} -movflags +faststart`;
  await encode(file, [...'-f concat -safe 0 -i'.split(' '), list, '-i', sound, ...output.split(' ')]);
  await rm(list);
}

const SOUNDS = 5;

/** Stands that murmur and swell, each in another way. */
async function record(number: number): Promise<string> {
  const kind = number % SOUNDS;
  const file = `crowd_${kind}.m4a`;
  const crowd =
    `anoisesrc=color=brown:sample_rate=48000:amplitude=0.5:seed=${kind + 1}:duration=60,lowpass=f=${700 + 120 * kind},` +
    `highpass=f=120,tremolo=f=${0.2 + 0.07 * kind}:d=0.6,volume=0.4`;
  await keep(file, () =>
    inTurn(() => encode(file, ['-f', 'lavfi', '-i', crowd, ...'-c:a aac -b:a 64k -ac 2'.split(' ')])),
  );
  return `${clipFolder}/${file}`;
}

/** Which part of the picture the camera sees at the start and at the end: how much of it, and where. */
const moves: [number, number, number][][] = [
  [
    [1, 0.5, 0.5],
    [0.78, 0.55, 0.4],
  ],
  [
    [0.76, 0, 0.35],
    [0.76, 1, 0.45],
  ],
  [
    [0.7, 0.5, 0.25],
    [0.96, 0.5, 0.5],
  ],
  [
    [0.8, 0.45, 1],
    [0.8, 0.55, 0],
  ],
  [
    [0.95, 0.5, 0.5],
    [0.62, 0.5, 0.35],
  ],
];

function camera([from = [], to = []]: number[][]): string {
  const at = (which: number) => `(${from[which]}+${(to[which] ?? 0) - (from[which] ?? 0)}*on/${SHOT_FRAMES})`;
  const [seen, across, down] = [at(0), at(1), at(2)];
  const left = `W*(1-${seen})*${across}`;
  const top = `H*(1-${seen})*${down}`;
  const [right, bottom] = [`${left}+W*${seen}`, `${top}+H*${seen}`];
  const corners = [left, top, right, top, left, bottom, right, bottom];
  const points = corners.map((each, i) => `${i % 2 ? 'y' : 'x'}${i >> 1}='${each}'`);
  return `perspective=${points.join(':')}:eval=frame:sense=source`;
}

async function film(cover: number, shape: Shape): Promise<string> {
  const file = `shot_${shape}_${cover}.mp4`;
  const { width, height } = shapes[shape];
  await keep(file, () =>
    inTurn(() =>
      encode(file, [
        '-i',
        pictures + picture('video', cover),
        '-vf',
        `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height},setsar=1,` +
          `format=yuv420p,loop=loop=${SHOT_FRAMES - 1}:size=1,${camera(moves[cover % moves.length] ?? [])}`,
        ...`-r ${FRAMES_PER_SECOND} -c:v libx264 -profile:v baseline -preset ultrafast -crf 27 -g 25 -threads 1`.split(
          ' ',
        ),
      ]),
    ),
  );
  return `${clipFolder}/${file}`;
}

/** A part of the processor stays free for whoever uses the app meanwhile. */
const lanes: Promise<unknown>[] = Array.from({ length: Math.ceil(availableParallelism() * 0.75) }, () =>
  Promise.resolve(),
);
let turns = 0;

function inTurn(job: () => Promise<void>): Promise<void> {
  const lane = turns++ % lanes.length;
  const done = (lanes[lane] ?? Promise.resolve()).then(job);
  lanes[lane] = done.catch(() => {});
  return done;
}

async function encode(file: string, options: string[]) {
  await mkdir(clipFolder, { recursive: true });
  const draft = `${clipFolder}/draft-${process.pid}-${file}`;
  const encoder = spawn('ffmpeg', ['-nostdin', '-loglevel', 'error', '-y', ...options, draft], {
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  const [status] = await once(encoder, 'exit');
  if (status !== 0) throw new Error(`ffmpeg could not make ${file}`);
  await rename(draft, `${clipFolder}/${file}`);
}
