// Size and length of an uploaded picture, video or sound.
import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { Refusal } from '../refusal';

const run = promisify(execFile);
/** A playlist under another name would fetch whatever it lists. */
export const ONLY_FILES = ['-v', 'error', '-protocol_whitelist', 'file'];

export interface Measured {
  width: number;
  height: number;
  seconds: number;
}

export async function measure(file: string): Promise<Measured> {
  const shown = 'stream=width,height:stream_side_data=rotation:format=duration';
  try {
    const { stdout } = await run('ffprobe', [...ONLY_FILES, '-show_entries', shown, '-of', 'json', file]);
    const { streams = [], format = {} } = JSON.parse(stdout);
    // A file in which no stream has a width, such as plain sound, measures 0 by 0 instead of being
    // refused.
    const picture = streams.find((stream: { width?: number }) => stream.width) ?? { width: 0, height: 0 };
    // The stored size is the one before turning, so a quarter turn either way swaps the sides:
    // 1920 by 1080 with a rotation of -90 is measured as 1080 by 1920.
    const isTurned = (picture.side_data_list ?? []).some(
      ({ rotation = 0 }: { rotation?: number }) => Math.abs(rotation) === 90,
    );
    const [width, height] = isTurned ? [picture.height, picture.width] : [picture.width, picture.height];
    return { width, height, seconds: Number(format.duration ?? 0) };
  } catch {
    // Whatever fails above ends here, be it ffprobe exiting with an error or output that is no
    // JSON.
    throw new Refusal('文件格式不正确');
  }
}
