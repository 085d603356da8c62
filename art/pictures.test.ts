// Every picture that the app's code names must have been drawn.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const root = join(import.meta.dirname, '..');
const drawn = readdirSync(join(root, 'app/public/assets'), { recursive: true, encoding: 'utf8' }).map(
  (file) => `assets/${file}`,
);

/** What a call's brackets hold, from just behind the opening one. */
function argumentsFrom(code: string, start: number): string {
  let depth = 1;
  let end = start;
  for (; end < code.length && depth > 0; end++) {
    if (code[end] === '(') depth++;
    if (code[end] === ')') depth--;
  }
  return code.slice(start, end - 1);
}

/** The pictures that a source names; a `*` stands for what is put in while the app runs. */
function namedPictures(code: string): string[] {
  const names: string[] = [];
  const filled = (text: string) => text.replace(/\$\{(?:[^{}]|\{[^{}]*\})*\}/g, '*');
  for (const [path] of filled(code).matchAll(/assets\/[\w/*]+\.(?:png|jpg|gif|zip|json)\b/g))
    names.push(path);

  const own = (name: string) => `assets/images/gold/${name}${name.includes('.') ? '' : '.png'}`;
  for (const call of code.matchAll(/\bownPicture\(/g)) {
    const texts = [...filled(argumentsFrom(code, call.index + call[0].length)).matchAll(/(['"`])(.*?)\1/g)];
    // A picture in a folder has a slash; other texts there are compared with, unless the text stands alone.
    const named = texts.map(([, , text]) => text!).filter((text) => text.includes('/') || texts.length === 1);
    names.push(...named.map(own));
  }
  // Names kept in tables and handed to ownPicture() later, some without their ending such as _selected.
  const folders =
    'home|common|competition|live|live_Horizontal|mobile_Live|personal_center|video_message|NEWS|sign_in|task|search_result|distribution';
  const picturelike =
    'Icon_|icon|img_|button|buttom|botton|label|titleicon|tabar|blank|share_|prediction_|bg_|BG';
  for (const [, name] of code.matchAll(
    new RegExp(`['"]((?:${folders})/(?:${picturelike})[\\w.]*)['"]`, 'g'),
  )) {
    names.push(/\.\w+$/.test(name!) ? own(name!) : `assets/images/gold/${name}*`);
  }
  return [...new Set(names)];
}

function isDrawn(name: string): boolean {
  if (!name.includes('*')) return drawn.includes(name);
  const pattern = new RegExp(`^${name.replaceAll('.', '\\.').replaceAll('*', '[^/]*(?:/[^/]*)?')}$`);
  return drawn.some((file) => pattern.test(file));
}

test('finds the names in code', () => {
  const code =
    "ownPicture(on ? 'a/x' : 'a/y.gif'); ownPicture('load'); ownPicture(`a/${n(1)}_z`); see('assets/file/r.zip'); const icon = 'home/icon_q';";
  expect(namedPictures(code)).toEqual([
    'assets/file/r.zip',
    'assets/images/gold/a/x.png',
    'assets/images/gold/a/y.gif',
    'assets/images/gold/load.png',
    'assets/images/gold/a/*_z.png',
    'assets/images/gold/home/icon_q*',
  ]);
});

test('every picture that the app names is drawn', () => {
  const sources = readdirSync(join(root, 'app'), { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.(tsx?|css|html)$/.test(file) && !file.includes('.test.') && !file.startsWith('public'),
  );
  const missing = sources.flatMap((file) =>
    namedPictures(readFileSync(join(root, 'app', file), 'utf8'))
      .filter((name) => !isDrawn(name))
      .map((name) => `${file}: ${name}`),
  );
  expect(missing).toEqual([]);
});
