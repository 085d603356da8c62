import { expect, test, vi } from 'vitest';
import { files } from './files';
import { temporaryFiles } from './temporary_files';

vi.mock('./files');

test('clearing goes on after a file that stays, and tells of it', async () => {
  const kept = new Set(['/temporary/1', '/temporary/stuck', '/temporary/2']);
  vi.mocked(files.list).mockImplementation(async () => [...kept]);
  vi.mocked(files.remove).mockImplementation(async (path) => {
    if (path === '/temporary/stuck') throw new Error('in use');
    kept.delete(path);
  });
  expect(await temporaryFiles.clear()).toBe(false);
  expect([...kept]).toEqual(['/temporary/stuck']);
  kept.clear();
  expect(await temporaryFiles.clear()).toBe(true);
});
