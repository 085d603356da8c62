// What storages answer to a download, and what is kept of it.
import { beforeAll, expect, test, vi } from 'vitest';
import { SpUtil } from '../platform/sp_util';
import { send } from '../platform/transport';
import { DioManager } from './dio_manager';

const kept = vi.hoisted(() => new Map<string, Blob>());
vi.mock('../platform/debug_log');
vi.mock('../platform/files', () => ({
  files: { write: async (path: string, file: Blob) => void kept.set(path, file) },
}));
vi.mock('../platform/transport', async (original) => ({ ...(await original<object>()), send: vi.fn() }));
const answer = (body: string) =>
  vi.mocked(send).mockResolvedValue({ status: 200, contentType: '', body: new Blob([body]) });

beforeAll(() => SpUtil.getInstance());

test('files that are called the same are kept apart, also when they come at once', async () => {
  answer('\u0000picture');
  const download = (id: number) => DioManager.getInstance().downloadFile(`https://cdn/${id}/image.jpg`);
  await Promise.all([1, 2, 3].map(download));
  expect(kept.size).toBe(3);
});

test.each(['', '<!doctype html><h1>Back soon', ' {"code":401}'])(
  '%j isn’t kept as the file',
  async (page) => {
    kept.clear();
    answer(page);
    expect(await DioManager.getInstance().downloadFile('https://cdn/a.mp3')).toMatchObject({ ok: false });
    expect(kept.size).toBe(0);
  },
);
