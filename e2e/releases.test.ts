// While the hosts are updated one after another, a page comes from one release and its scripts from the other.
import { cp, mkdtemp, readFile, readdir, rm } from 'node:fs/promises';
import { type RequestListener, createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { basename, join, resolve } from 'node:path';
import { build } from 'vite';
import { expect, vi } from 'vitest';
import { createHost } from '../host/server';
import { readSettings } from '../host/settings';
import { builtSite } from '../host/site';
import { scriptsOf } from '../scripts/vite_app';
import { test } from './app';

const BUILT = resolve('dist/app');

/** Builds the app with another word in it, where the present release was. */
async function nextRelease(folder: string) {
  await cp(BUILT, join(folder, 'app'), { recursive: true });
  vi.stubEnv('NODE_ENV', 'production');
  await build({
    configFile: 'vite.config.ts',
    logLevel: 'error',
    build: { outDir: join(folder, 'next') },
    plugins: [
      {
        name: 'another-word',
        enforce: 'pre',
        transform: (code, id) => (id.endsWith('/index_page.tsx') ? code.replace('首页', '主页') : undefined),
      },
    ],
  });
  return join(folder, 'app');
}

/** Hands pages to the two ports by turns, and whatever a page asks for first to the other one. */
function balance(ports: readonly [number, number]): RequestListener {
  let pages = 0;
  let others = 0;
  return ({ method, url = '', headers }, response) => {
    const turn = url === '/' ? pages++ : url.includes('?again=') ? others++ : pages;
    request({ port: ports[turn % 2], method, path: url, headers }, (answer) => {
      response.writeHead(answer.statusCode ?? 502, answer.headers);
      answer.pipe(response);
    })
      .on('error', () => response.destroy())
      .end();
  };
}

test('two releases behind one address: every visit starts, and what a phone keeps starts too', async ({
  takePhone,
  servers,
  complaints,
  onTestFinished,
}) => {
  complaints.areExpected = true;
  const folder = await mkdtemp(join(tmpdir(), 'releases-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const next = await nextRelease(folder);

  const scripts = async (release: string) =>
    (await readdir(join(release, 'built'))).filter((name) => name.endsWith('.js'));
  const before = await scripts(BUILT);
  const added = (await scripts(next)).filter((name) => !before.includes(name));
  expect(added).toEqual([expect.stringMatching(/^start-/)]);
  const shown = scriptsOf(await readFile(join(BUILT, 'index.html'), 'utf8')).map((path) => basename(path));
  expect(await scripts(next)).toEqual(expect.arrayContaining(shown));

  const settings = readSettings({ PORT: new URL(servers.address).port });
  const start = async (release: string) => {
    const host = await createHost(settings, builtSite(release, settings.shown));
    onTestFinished(() => host.close());
    await host.listen({ port: 0, host: '127.0.0.1' });
    return (host.server.address() as AddressInfo).port;
  };
  const balancer = createServer(balance([await start(BUILT), await start(next)])).listen(0);
  onTestFinished(() => void balancer.close().closeAllConnections());
  const baseURL = `http://localhost:${(balancer.address() as AddressInfo).port}`;

  for (const tab of ['首页', '主页']) {
    const page = await takePhone({ baseURL });
    await page.goto('/');
    await page.getByRole('button', { name: tab }).waitFor();
    // Its script comes later.
    await page.getByRole('button', { name: '搜索' }).tap();
    await page.getByRole('textbox', { name: '搜索' }).waitFor();

    const worker = () => page.evaluate(() => navigator.serviceWorker.controller?.state);
    await expect.poll(worker).toBe('activated');
    await page.context().setOffline(true);
    await page.reload();
    await page.getByRole('button', { name: /^[首主]页$/ }).waitFor();
  }
});
