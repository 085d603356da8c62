// Films that lack something.
import { execFile } from 'node:child_process';
import { parse } from 'node:path';
import { promisify } from 'node:util';
import { clipFile, makeClips } from '../backend/clips/clips';

const { dir, base: clip } = parse(clipFile('football'));

async function film(how: string): Promise<Buffer> {
  await makeClips();
  const args = `-loglevel error -i ${clip} ${how} -c copy pipe:1`.split(' ');
  const options = { cwd: dir, encoding: 'buffer', maxBuffer: Infinity } as const;
  return (await promisify(execFile)('ffmpeg', args, options)).stdout;
}

/** A stream that has no more sound after three seconds. */
export const filmFallingSilent = () => film(`-t 3 -i ${clip} -map 0:v -map 1:a -f flv`);

/** Browsers play what they can't decode the picture of in the same way. */
export const filmWithoutPicture = () => film('-t 2 -vn -movflags empty_moov -f mp4');
