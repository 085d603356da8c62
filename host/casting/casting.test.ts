// The host casts to TVs that answer in the network of this machine, each in its own way.
import { createSocket } from 'node:dgram';
import { text } from 'node:stream/consumers';
import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { serve, startHost } from '../servers_for_test';

// A search takes some seconds.
vi.setConfig({ testTimeout: 20_000 });

interface TvLike {
  isBroken?: boolean;
  /** So long (ms) it opens a player, and answers nothing meanwhile. */
  opensFor?: number;
  /** Waits for the stream for ever. */
  isStuck?: boolean;
  description?: string;
  at?: string;
}

const run = Math.random().toString(36).slice(2, 8);
const told: Record<string, string[]> = {};
const locations: string[] = [];
const radio = createSocket({ type: 'udp4', reuseAddr: true });
let host: string;

const answer = (action: string, fields = '') =>
  `<s:Envelope xmlns:s="e"><s:Body><u:${action}Response xmlns:u="u">${fields}</u:${action}Response></s:Body></s:Envelope>`;

async function putUpTv(kind: string, { isBroken, opensFor = 0, isStuck, description, at }: TvLike) {
  const orders: string[] = (told[kind] = []);
  let state = 'STOPPED';
  let opening = Promise.resolve();
  const { host: address } = await serve(async (request, response) => {
    const body = await text(request);
    const [, action = ''] = /#(\w+)"$/.exec(String(request.headers.soapaction)) ?? [];
    const [, stream] = /<CurrentURI>([^<]*)/.exec(body) ?? [];
    if (!action) {
      response.end(
        description ??
          `<root><device><friendlyName>${kind} &amp; ${run}</friendlyName><serviceList>
          <service><serviceType>urn:schemas-upnp-org:service:AVTransport:1</serviceType><controlURL>/c</controlURL></service>
          </serviceList></device></root>`,
      );
      return;
    }
    if (stream) orders.push(stream);
    if (action === 'Stop') state = 'STOPPED';
    if (action === 'Play') {
      opening = pause(opensFor);
      if (isBroken) response.writeHead(500);
      else state = isStuck ? 'TRANSITIONING' : 'PLAYING';
    }
    await opening;
    const told = `<CurrentURI>${orders.at(-1)}</CurrentURI><CurrentTransportState>${state}</CurrentTransportState>`;
    response.end(answer(action, told));
    // On a slow network it soon waits for more.
    if (action === 'GetTransportInfo' && state === 'PLAYING') state = 'TRANSITIONING';
  });
  locations.push(at ?? `http://${address}/d.xml`);
}

beforeAll(async () => {
  radio.on('message', (_question, from) => {
    for (const location of locations) {
      radio.send(`HTTP/1.1 200 OK\r\nLocation: ${location}\r\n\r\n`, from.port, from.address);
    }
  });
  await new Promise<void>((bound) => radio.bind(1900, bound));
  radio.addMembership('239.255.255.250', '127.0.0.1');
  await putUpTv('plain', {});
  await putUpTv('slow', { opensFor: 6_000 });
  await putUpTv('stuck', { isStuck: true });
  await putUpTv('broken', { isBroken: true });
  await putUpTv('gibberish', { description: '<root><device' });
  await putUpTv('liar', { at: 'http://192.0.2.77/d.xml' });
  const backend = await serve((request, response) => {
    const room = request.url === '/live?roomId=7' ? { flv: 'http://media/7.flv', name: '"A" <1>' } : {};
    response.end(JSON.stringify(room));
  });
  host = await startHost({ API_URL: `http://${backend.host}/` });
});
afterAll(() => radio.close());

const order = (what: string, name: string, more: object = { roomId: '7' }, headers = {}) =>
  fetch(`${host}/casting/${what}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...headers },
    body: JSON.stringify({ name: `${name} & ${run}`, ip: '127.0.0.1', ...more }),
  });

test('every TV that describes itself is found once', async () => {
  const events = await (await fetch(`${host}/casting/receivers`)).text();
  expect(events).toMatch(/event: end\ndata:\n\n$/);
  const names = [...events.matchAll(/data: (\{.*\})/g)].map(([, json]) => JSON.parse(json).name);
  expect(names.filter((name) => name.endsWith(run)).sort()).toEqual(
    ['broken', 'plain', 'slow', 'stuck'].map((kind) => `${kind} & ${run}`),
  );
});

test('one phone has no more than a few searches under way, each of which every TV answers', async () => {
  const search = async () => (await fetch(`${host}/casting/receivers`)).text();
  const answers = await Promise.all(Array.from({ length: 50 }, search));
  expect(answers.filter((events) => events.includes(run))).toHaveLength(5);
  expect(await search()).toContain(run);
});

test.each([
  ['plain', 200],
  ['slow', 200],
  ['broken', 502],
])('%s: %i', async (name, status) => {
  expect((await order('play', name)).status).toBe(status);
  expect(told[name]).toEqual([expect.stringMatching(/^http:\/\/127\.0\.0\.1:\d+\/[\w-]+\.ts$/)]);
  expect((await order('stop', name)).status).toBe(200);
});

test("a TV that counts as failed doesn't begin later", async () => {
  let now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 20_000));
  expect((await order('play', 'stuck')).status).toBe(502);
  clock.mockRestore();
  const [address] = told.stuck;
  expect(await (await order('state', 'stuck', { address })).json()).toEqual({ isPlaying: false });
});

test('a TV that somebody has taken for something else counts as lost', async () => {
  const { address } = await (await order('play', 'plain')).json();
  const isPlaying = async (claimed: string) =>
    (await (await order('state', 'plain', { address: claimed })).json()).isPlaying;
  expect([await isPlaying(address), await isPlaying('http://other/')]).toEqual([true, false]);
  await order('stop', 'plain');
  expect(await isPlaying(address)).toBe(false);
});

test('nothing else is driven, nothing else is played, and by nobody from elsewhere', async () => {
  expect((await order('play', 'unknown')).status).toBe(404);
  expect((await order('play', 'plain', { roomId: '8' })).status).toBe(502);
  const elsewhere = { 'x-forwarded-for': '8.8.8.8' };
  expect((await order('play', 'plain', undefined, elsewhere)).status).toBe(403);
  const events = await fetch(`${host}/casting/receivers`, { headers: elsewhere });
  expect(await events.text()).toBe('event: end\ndata:\n\n');
});
