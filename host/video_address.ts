// Signs the addresses of short videos, which the video host plays only for a while.
import { createHash, randomInt } from 'node:crypto';

/** A path without the numbers that go into the signature comes back as it is. */
export function signVideoPath(path: string, key: string, now = Date.now()) {
  const [, first, second, word] = /\/(\d+)\/(\d+)\/(\w+)/.exec(`/${path}`) ?? [];
  if (!word) return path;
  const difference = BigInt(first) - BigInt(second);
  const time = String(now).slice(0, 10);
  const digest = createHash('md5').update(`${difference}${time}${key}${word}`).digest('hex');
  return `${path}?auth_key=${time}-${randomInt(1, 10)}-${digest}&rnd=${randomInt(100_000, 1_000_000)}`;
}
