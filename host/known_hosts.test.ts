import type { ServerResponse } from 'node:http';
import { expect, test, vi } from 'vitest';
import { KnownHosts } from './known_hosts';
import { serve } from './servers_for_test';

const log = { warn: vi.fn() };

test('the configuration is read anew behind the known hosts, at its own pace', async () => {
  const readings: unknown[] = [];
  let isSlow = false;
  const backend = await serve(({ url }, response) => {
    readings.push(url);
    const config =
      '{"url":{"imgUrl":"https://pictures/a","imUrl":"chat:81","resUrl":"files:443","chatUploadUrl":null}}';
    const rooms = '[{"flv":"http://cdn-2:82/live/1.flv?line=2"},null,{"flv":null}]';
    if (!isSlow) response.end(url === '/config' ? config : rooms);
  });
  let now = 0;
  const known = new KnownHosts(['fixed:90'], `http://${backend.host}/`, log, () => now);

  for (const host of ['chat:81', 'pictures', 'fixed:90', 'files', 'files:443']) {
    expect(await known.has(host), host).toBe(true);
  }
  expect(readings).toEqual(['/config']);
  // The configuration needn't name where rooms are played from.
  expect(await known.has('cdn-2:82')).toBe(true);
  for (const host of ['chat', 'other']) expect(await known.has(host), host).toBe(false);
  const names = ['Chat', 'pictures', 'fixed', 'other'];
  expect(await Promise.all(names.map((name) => known.hasName(name)))).toEqual([true, true, true, false]);
  for (now = 1; now < 29_000; now += 1000) expect(await known.has('chat:81')).toBe(true);
  expect(readings).toEqual(['/config', '/live/list?page=1&num=100']);

  isSlow = true;
  now = 60_000;
  for (const host of ['chat:81', 'cdn-2:82']) expect(await known.has(host), host).toBe(true);
  await vi.waitFor(() => expect(readings).toHaveLength(3));
});

test('a server that the backend has just moved to is known soon, the one before for a while, and guesses cost little', async () => {
  let chat = 'old';
  let readings = 0;
  const backend = await serve(({ url }, response) => {
    readings += 1;
    const config = `{"url":{"imUrl":"${chat}","chatUploadUrl":"http://${chat}/"}}`;
    response.end(url === '/config' ? config : '[]');
  });
  let now = 0;
  const known = new KnownHosts([], `http://${backend.host}/`, log, () => now);
  expect(await known.has('new')).toBe(false);
  for (now = 1; now < 29_000; now += 100) expect(await known.has(`guess${now}`)).toBe(false);
  expect(readings).toBeLessThan(22);
  chat = 'new';
  now += 3_000;
  expect(await known.has('new')).toBe(true);
  // Open apps go there until they have read the configuration anew.
  expect(await known.has('old')).toBe(true);
  for (const host of ['old', 'new']) {
    expect(await known.takesFiles(new URL(`http://${host}/upload`)), host).toBe(true);
  }
  now += 3_600_000;
  await vi.waitFor(async () => expect(await known.has('old')).toBe(false));
  expect(await known.has('new')).toBe(true);
});

test.each([
  ['is away', (response: ServerResponse) => response.destroy()],
  ['fails', (response: ServerResponse) => response.writeHead(500).end('{"code":500}')],
  ['is busy', (response: ServerResponse) => response.writeHead(201).end('{"code":"01010"}')],
])('a backend that %s is asked again, and what it has named stays known', async (_name, fail) => {
  let isFailing = true;
  const backend = await serve((_request, response) => {
    if (isFailing) fail(response);
    else response.end('{"url":{"imUrl":"chat"}}');
  });
  let now = 0;
  const known = new KnownHosts([], `http://${backend.host}/`, log, () => now);
  expect(await known.has('chat')).toBe(false);
  await expect(known.hasName('chat')).rejects.toMatchObject({ statusCode: 502 });
  // Its first phone is there at once.
  isFailing = false;
  expect(await known.has('chat')).toBe(true);
  isFailing = true;
  now = 60_000;
  expect([await known.hasName('other'), await known.hasName('chat')]).toEqual([false, true]);
});

test.each([
  ['/away/', 20_000, /^TypeError: fetch failed,API_URL gives no configuration$/],
  ['/elsewhere/', 20_000, /^Error: The backend answered 404,API_URL gives no configuration$/],
  ['/other/', 20_000, /^Error: The backend answered something else,/],
  ['/moved/', 20_000, /^API_URL leads on to http:\/\/127.0.0.1:\d+\/right\/config\. /],
  ['/right/', 20_000, /^$/],
  // The backend may only just be starting as well.
  ['/away/', 2_000, /^$/],
])('of an API_URL that ends with %s, %i ms after the start, the log tells %s', async (path, uptime, told) => {
  const backend = await serve(({ url }, response) => {
    if (url === '/away/config') response.destroy();
    else if (url === '/moved/config') response.writeHead(301, { location: '/right/config?key=secret' }).end();
    else if (url?.startsWith('/right/config')) response.end('{"url":{"imUrl":"chat"}}');
    else response.writeHead(url === '/other/config' ? 200 : 404).end('{"code":404}');
  });
  const warn = vi.fn();
  const known = new KnownHosts([], `http://${backend.host}${path}`, { warn }, () => uptime);
  await known.look();
  // Comes after the reading.
  await known.has('other');
  expect(warn.mock.calls.join('\n')).toMatch(told);
});
