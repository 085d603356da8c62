// The places in the sources that ask the backend for a change, and those that the table of writes has been through.
import { readFileSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';

const APP = resolve('app');
const tried = new Set<string>();

/** To be called by what stands in for `write`. */
export function noteCaller(): void {
  const [, ...callers] = new Error().stack?.split(`${APP}/`) ?? [];
  const place = callers.find((each) => !/^(http|pages\/writes)\//.test(each));
  if (place) tried.add(/^[^:]+:\d+/.exec(place)![0]);
}

/** As "file:line". */
export function untriedPlaces(): string[] {
  const files = readdirSync(APP, { recursive: true, encoding: 'utf8' });
  const sources = files.filter((file) => /\.tsx?$/.test(file) && !/test\.tsx?$|^http/.test(file));
  return sources
    .flatMap((file) =>
      readFileSync(join(APP, file), 'utf8')
        .split('\n')
        .flatMap((line, index) => (/\bask\.(post|put|delete)\b/.test(line) ? `${file}:${index + 1}` : [])),
    )
    .filter((place) => !tried.has(place));
}
