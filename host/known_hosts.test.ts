import type { ServerResponse } from 'node:http';
import { expect, test, vi } from 'vitest';
import { KnownHosts } from './known_hosts';
import { serve } from './servers_for_test';

test('the configuration is read anew behind the known hosts, at its own pace', async () => {
  let readings = 0;
  let answer = '{}';
  let isSlow = false;
  const backend = await serve((_request, response) => {
    readings++;
    if (!isSlow) response.end(answer);
  });
  let now = 0;
  const known = new KnownHosts(['fixed:90'], `http://${backend.host}/`, () => now);

  answer = '{"url":{"imgUrl":"https://pictures/a","imUrl":"chat:81","resUrl":"files:443"}}';
  for (const host of ['chat:81', 'pictures', 'fixed:90', 'files', 'files:443']) {
    expect(await known.has(host), host).toBe(true);
  }
  for (const host of ['chat', 'other']) expect(await known.has(host), host).toBe(false);
  const names = ['Chat', 'pictures', 'fixed', 'other'];
  expect(await Promise.all(names.map((name) => known.hasName(name)))).toEqual([true, true, true, false]);
  for (now = 1; now < 29_000; now += 100) expect(await known.has(`guess${now}`)).toBe(false);
  expect(readings).toBe(1);

  isSlow = true;
  now = 60_000;
  expect(await known.has('chat:81')).toBe(true);
  await vi.waitFor(() => expect(readings).toBe(2));
});

test.each([
  ['is away', (response: ServerResponse) => response.destroy()],
  ['fails', (response: ServerResponse) => response.writeHead(500).end('{"code":500}')],
  ['is busy', (response: ServerResponse) => response.writeHead(201).end('{"code":"01010"}')],
])('a backend that %s is asked again soon, and what it has named stays known', async (_name, fail) => {
  let isFailing = true;
  const backend = await serve((_request, response) => {
    if (isFailing) fail(response);
    else response.end('{"url":{"imUrl":"chat"}}');
  });
  let now = 0;
  const known = new KnownHosts([], `http://${backend.host}/`, () => now);
  expect(await known.has('chat')).toBe(false);
  await expect(known.hasName('chat')).rejects.toMatchObject({ statusCode: 502 });
  isFailing = false;
  now = 3_000;
  expect(await known.has('chat')).toBe(true);
  isFailing = true;
  now = 60_000;
  expect([await known.hasName('other'), await known.hasName('chat')]).toEqual([false, true]);
});
