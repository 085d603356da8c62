// Pictures out of a clip that isn't published yet.
import { ask } from '../../../http/ask';
import { firstFrame } from '../../../platform/media';
import type { Answer } from '../../../platform/transport';

const FRAMES = '/clip/frames';
/** The beginning of a clip is often dark or shaken. */
const COVER_AT = 1;

/** Most browsers cut it themselves; the host knows more formats. Null where neither can. */
export async function cutCover(clip: Blob): Promise<Blob | null> {
  const frame = await firstFrame(clip, COVER_AT);
  if (frame) return frame.file;
  const frames = await cutFrames(clip);
  return frames.ok ? toBlob(frames.value[0]) : null;
}

/** Lest the same clip is sent again for each look at its frames. */
const known = new WeakMap<Blob, string[]>();

/** One for every ten seconds, from the beginning on, as addresses that hold the picture. At least one. */
export async function cutFrames(clip: Blob): Promise<Answer<string[]>> {
  const value = known.get(clip);
  if (value) return { ok: true, value };
  const frames = await ask.upload(FRAMES, clip, readFrames);
  if (frames.ok) known.set(clip, frames.value);
  return frames;
}

export async function toBlob(frame: string): Promise<Blob> {
  return (await fetch(frame)).blob();
}

function readFrames(json: unknown): string[] {
  const isFrame = (frame: unknown) => typeof frame === 'string' && frame.startsWith('data:image/');
  if (!Array.isArray(json) || json.length === 0 || !json.every(isFrame)) throw new TypeError('no frames');
  return json;
}
