// Pictures out of a clip that isn't published yet.
import { ask } from '../../../http/ask';
import { firstFrame } from '../../../platform/media';
import type { Answer } from '../../../platform/transport';

const FRAMES = '/clip/frames';
/** The beginning of a clip is often dark or shaken. */
const COVER_AT = 1;

/** Most browsers cut it themselves; the host knows more formats. */
export async function cutCover(clip: Blob): Promise<Answer<Blob>> {
  const frame = await firstFrame(clip, COVER_AT);
  if (frame) return { ok: true, value: frame.file };
  const frames = await cutFrames(clip);
  return frames.ok ? { ok: true, value: await toBlob(frames.value[0]) } : frames;
}

/** One for every ten seconds, from the beginning on, as addresses that hold the picture. At least one. */
export function cutFrames(clip: Blob): Promise<Answer<string[]>> {
  return ask.upload(FRAMES, clip, readFrames);
}

export async function toBlob(frame: string): Promise<Blob> {
  return (await fetch(frame)).blob();
}

function readFrames(json: unknown): string[] {
  const isFrame = (frame: unknown) => typeof frame === 'string' && frame.startsWith('data:image/');
  if (!Array.isArray(json) || json.length === 0 || !json.every(isFrame)) throw new TypeError('no frames');
  return json;
}
