// Streams of a known server that sends its viewers on to machines which nobody has named.
import type { IncomingHttpHeaders } from 'node:http';
import { beforeAll, expect, test, vi } from 'vitest';
import { lookupBy } from './lookup';
import { serve, startHost } from './servers_for_test';

// Stand for machines on the open internet.
vi.mock('./public_address', async (original) => {
  const real = await original<typeof import('./public_address')>();
  const lookupPublic: typeof real.lookupPublic = (name, options, done) =>
    name.endsWith('.example')
      ? lookupBy(async () => [{ address: '127.0.0.1', family: 4 }])(name, options, done)
      : real.lookupPublic(name, options, done);
  return { ...real, lookupPublic };
});

let host: string;
/** By the names under which the one server was asked. */
const asked = new Map<string, IncomingHttpHeaders>();
const running = new Set<object>();
let port: string;

beforeAll(async () => {
  const media = await serve(({ url = '', headers }, response) => {
    asked.set(`${headers.host?.split(':')[0]}${url}`, headers);
    running.add(response);
    response.on('close', () => running.delete(response));
    const [path, to] = url.split('?to=');
    if (to) response.writeHead(302, { location: decodeURIComponent(to) });
    if (path === '/endless') response.write('x');
    else response.end();
  });
  port = media.host.split(':')[1];
  host = await startHost({ API_URL: 'http://127.0.0.1:1/', STREAM_HOSTS: media.host });
});

/** What a phone gets that is sent from place to place. */
function watch(places: string[], init: RequestInit = {}) {
  const path = places.reduceRight((to, place) => `${place}?to=${encodeURIComponent(to)}`);
  asked.clear();
  return fetch(`${host}/relay/http/127.0.0.1:${port}${path}`, init);
}

test('the host follows them, without the user’s token, and leaves with the phone', async () => {
  const leaving = new AbortController();
  const places = ['/endless', `http://a.example:${port}/1`, '2', `//b.example:${port}/endless`];
  const headers = { authorization: 'token', range: 'bytes=0-' };
  const answer = await watch(places, { headers, signal: leaving.signal });
  const { value } = await answer.body!.getReader().read();
  expect([answer.status, answer.redirected, String(value)]).toEqual([200, false, '120']);
  const last = asked.get('b.example/endless');
  expect([last?.authorization, last?.range]).toEqual([undefined, 'bytes=0-']);
  expect(running.size).toBe(1);
  leaving.abort();
  await vi.waitFor(() => expect(running.size).toBe(0));
});

const INSIDE =
  '127.0.0.1 [::1] 2130706433 0x7f.1 [::ffff:127.0.0.1] 0 10.0.0.1 192.168.1.1 169.254.169.254 [fd00::1] localhost';

test.each(INSIDE.split(' '))('nobody gets inside by way of %s', async (name) => {
  const inside = await serve((_request, response) => response.end('secret'));
  const to = `http://${name}:${inside.host.split(':')[1]}/`;
  for (const places of [[to], [`http://a.example:${port}/`, to]]) {
    const answer = await watch(['/known', ...places]);
    expect([403, 502]).toContain(answer.status);
    expect(await answer.text()).toBe('');
  }
});

test('a way without an end is given up, and so is one that leads nowhere', async () => {
  const places = Array.from({ length: 9 }, (_, index) => `http://a.example:${port}/${index}`);
  expect((await watch(['/known', ...places])).status).toBe(502);
  expect(asked.size).toBeLessThan(places.length);
  expect((await watch(['/known', 'http://a.example:1/'])).status).toBe(503);
  expect((await watch(['/known', 'file:///etc/passwd'])).status).toBe(403);
});

test('a page from elsewhere never stands under the app’s own address', async () => {
  const headers = { accept: 'text/html,*/*' };
  expect((await watch(['/known', `http://a.example:${port}/`], { headers })).status).toBe(403);
  expect(asked.size).toBe(1);
});
