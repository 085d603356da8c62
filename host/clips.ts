// Short videos on their way from a phone: /clip/frames cuts pictures to choose a cover from, and /clip/upload hands
// the clip on to the backend, as an MP4 that every phone plays.
import { openAsBlob } from 'node:fs';
import { appendFile, readFile, writeFile } from 'node:fs/promises';
import { FormData } from 'undici';
import { fetchFor } from './caller';
import { MB, type MediaWork, type Sent } from './media/media_work';
import { Refused } from './refused';
import { tokenOf } from './signed_in';

const BETWEEN_FRAMES = 10;
const MOST_FRAMES = 60;
const LIMITS = {
  largest: 500 * MB,
  // On a slow network most of it is the phone's sending.
  longest: 20 * 60_000,
  plays: BETWEEN_FRAMES * MOST_FRAMES,
};
const FRAME = ['-frames:v', '1', '-vf', "scale='min(1080,iw)':-2", '-q:v', '3', '-an'];

const FITTED =
  "scale='min(1280,iw)':'min(1280,ih)':force_original_aspect_ratio=decrease:force_divisible_by=2";
const MP4 = [
  ['-map', '0:v:0', '-map', '0:a:0?', '-map_metadata', '-1'],
  ['-vf', `fps=30,${FITTED},setsar=1`],
  ['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '23', '-pix_fmt', 'yuv420p'],
  ['-c:a', 'aac', '-b:a', '128k', '-ar', '44100', '-movflags', '+faststart'],
].flat();
/** Of the backend's kinds of uploads. */
const SHORT_VIDEO = '12';

export function clipRoutes(media: MediaWork, apiUrl: string) {
  // At 0, 10, 20 … seconds, as a list of data addresses. Which second is the last, only reading on tells.
  media.post('/clip/frames', LIMITS, async (clip) => {
    const list = `${clip.file}.json`;
    let count = 0;
    for (; count < MOST_FRAMES; count++) {
      const frame = await frameAt(clip, count * BETWEEN_FRAMES);
      if (!frame) break;
      // Not kept in memory: a clip decides how large its pictures are.
      await appendFile(list, `${count ? ',' : '['}"data:image/jpeg;base64,${frame.toString('base64')}"`);
    }
    if (count === 0) throw new Refused(400);
    await appendFile(list, ']');
    return { file: list, type: 'application/json' };
  });

  media.post('/clip/upload', LIMITS, async (clip, request) => {
    const mp4 = await clip.make('clip.mp4', { write: MP4 });
    const form = new FormData();
    form.set('type', SHORT_VIDEO);
    form.set('uFile', await openAsBlob(mp4, { type: 'video/mp4' }), 'clip.mp4');
    const taken = await fetchFor(request.raw, `${apiUrl}common/upload`, {
      method: 'POST',
      headers: { authorization: tokenOf(request.raw) },
      body: form,
      signal: clip.signal,
    });
    // The app knows what it means, also where it is a refusal.
    await writeFile(`${clip.file}.json`, await taken.text());
    return { file: `${clip.file}.json`, type: 'application/json', status: taken.status };
  });
}

/** Null after the clip's end, where ffmpeg writes nothing. */
async function frameAt(clip: Sent, second: number): Promise<Buffer | null> {
  try {
    return await readFile(await clip.make(`${second}.jpg`, { read: ['-ss', `${second}`], write: FRAME }));
  } catch (fault) {
    // It is none, or too long.
    if (second === 0 && fault instanceof Refused) throw fault;
    return null;
  }
}
