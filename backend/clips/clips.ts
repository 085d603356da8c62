// The clips that live streams and short videos show. They are drawn once and kept in the cache folder.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { mkdir, rename } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { Canvas } from './canvas';
import { phoneScene, studioScene } from './host';
import { basketballScene, footballScene } from './match';
import { FRAMES_PER_SECOND, SECONDS, type Scene } from './scene';

/** Raised when the drawings change, so that kept clips are drawn anew. */
const EDITION = 2;

/** Outside of what is kept under version control. */
export const clipFolder = fileURLToPath(
  new URL(`../../node_modules/.cache/clips-${EDITION}`, import.meta.url),
);

const scenes = {
  football: footballScene,
  basketball: basketballScene,
  studio: studioScene,
  phone: phoneScene,
};
type ClipName = keyof typeof scenes;
export const clipNames = Object.keys(scenes) as ClipName[];

export const clipFile = (name: string) => `${clipFolder}/${name}.mp4`;

export async function makeClips() {
  await mkdir(clipFolder, { recursive: true });
  const missing = clipNames.filter(
    (name) => !existsSync(clipFile(name)) || !existsSync(clipFile(`${name}_sd`)),
  );
  await Promise.all(missing.map((name) => makeClip(name, scenes[name]())));
}

const flags = (text: string) => text.split(/\s+/);

const MURMUR =
  'anoisesrc=color=brown:sample_rate=48000:amplitude=0.5:seed=3,' +
  'lowpass=f=900,highpass=f=120,tremolo=f=0.25:d=0.5,volume=0.35';
// A whole picture twice a second lets players begin at once.
const PICTURE = '-c:v libx264 -profile:v baseline -preset superfast -pix_fmt yuv420p -g 12 -sc_threshold 0';
const SOUND = `-map 1:a -c:a aac -b:a 64k -ac 2 -t ${SECONDS} -movflags +faststart`;

/** In full and, as "_sd", at half the size. */
async function makeClip(name: string, { width, height, draw }: Scene) {
  const drafts = [name, `${name}_sd`].map((each) => `${clipFolder}/draft-${process.pid}-${each}.mp4`);
  const encoder = spawn(
    'ffmpeg',
    [
      ...flags(
        `-loglevel error -f rawvideo -pix_fmt rgba -s ${width}x${height} -r ${FRAMES_PER_SECOND} -i pipe:0`,
      ),
      ...flags(`-f lavfi -i ${MURMUR} -filter_complex [0:v]split[hd][copy];[copy]scale=iw/2:ih/2[sd]`),
      ...flags(`-map [hd] ${PICTURE} -crf 25 ${SOUND}`),
      drafts[0],
      ...flags(`-map [sd] ${PICTURE} -crf 28 ${SOUND}`),
      drafts[1],
    ],
    { stdio: ['pipe', 'ignore', 'inherit'] },
  );
  const ended = once(encoder, 'exit');
  const canvas = new Canvas(width, height);
  const frames = FRAMES_PER_SECOND * SECONDS;
  for (let i = 0; i < frames; i++) {
    draw(canvas, i / frames);
    await new Promise((written) => encoder.stdin.write(canvas.bytes, written));
  }
  encoder.stdin.end();
  const [status] = await ended;
  if (status !== 0) throw new Error(`ffmpeg could not make the clip ${name}`);
  await rename(drafts[0], clipFile(name));
  await rename(drafts[1], clipFile(`${name}_sd`));
}
