import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { takePlace } from './vite_release';

test('a host that is still running after several builds finds its scripts', async ({ onTestFinished }) => {
  const folder = await mkdtemp(join(tmpdir(), 'builds-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const { handler } = takePlace('app').writeBundle as unknown as {
    handler: (to: { dir: string }) => Promise<void>;
  };
  const dir = join(folder, 'next');
  for (const script of ['start-1.js', 'start-2.js', 'start-3.js']) {
    for (const part of ['built', '.vite']) await mkdir(join(dir, part), { recursive: true });
    await writeFile(join(dir, 'built', script), '');
    await writeFile(join(dir, '.vite/manifest.json'), script);
    await handler({ dir });
  }
  expect(await readdir(join(folder, 'app/built'))).toEqual(['start-1.js', 'start-2.js', 'start-3.js']);
});
