import { spawn } from 'node:child_process';
import type { LookupAllOptions } from 'node:dns';
import { once } from 'node:events';
import { connect, createServer } from 'node:net';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import {
  ALIVE,
  BROADCAST,
  NEXT,
  ON_AIR,
  READY_MADE,
  REFUSED,
  RETURNING,
} from '../../app/platform/publish_protocol';
import { publishFolder } from '../../backend/publish_address';
import { settings } from '../../backend/settings';
import { freePorts } from '../../scripts/free_ports';
import { createHost } from '../server';
import { serve, startHost } from '../servers_for_test';
import { readSettings } from '../settings';
import { stopper } from '../stop';

/** What looking up names ends with: addresses, or a fault. */
const NAMES: Record<string, string[] | string> = {
  'open.example': ['203.0.113.1'],
  'half.example': ['203.0.113.1', '10.0.0.1'],
  'late.example': 'EAI_AGAIN',
};

vi.mock('node:dns/promises', async (original) => {
  const dns = await original<typeof import('node:dns/promises')>();
  const lookup = async (name: string, options: LookupAllOptions) => {
    if (!name.endsWith('.example')) return dns.lookup(name, options);
    const found = NAMES[name] ?? 'ENOTFOUND';
    if (typeof found === 'string') throw Object.assign(new Error(name), { code: found });
    return found.map((address) => ({ address, family: 4 }));
  };
  return { ...dns, lookup };
});

/** Where the rooms of the users say that they are broadcast to. */
const pushUrls: Record<string, string> = {};
const asked: string[] = [];
/** Milliseconds that the backend takes to hear of a pause. */
let toHear = 0;
/** With these it refuses what it is asked next about rooms. */
let refusals: [status: number, code: string][] = [];
const BUSY = '01010';
const NO_ANCHOR = '01015';
/** Until then it doesn't say where to broadcast. */
let known = Promise.resolve();
let backendUrl: string;
let host: string;
let base: string;

beforeAll(async () => {
  base = `rtmp://127.0.0.1:${await freePorts(2)}/live`;
  Object.assign(pushUrls, {
    anchor: base,
    other: 'rtmp://elsewhere.example/live',
    web: base.replace('rtmp', 'http'),
  });
  const backend = await serve(async ({ url = '', method, headers }, response) => {
    asked.push(`${method} ${url} ${headers.authorization}`);
    const id = headers.authorization ?? '';
    const answers: Record<string, object> = {
      '/user': { id },
      [`/room?roomId=${id}`]: { pushUrl: pushUrls[id] ?? '' },
      // Names the server, though not for broadcasts.
      '/config': { url: { pullUrl: 'http://127.0.0.1/live/' } },
    };
    const refusal = url.startsWith('/room') && refusals.shift();
    if (refusal) {
      const [status, code] = refusal;
      response.writeHead(status).end(JSON.stringify({ code }));
      return;
    }
    if (url === '/room/pause') {
      await new Promise((resolve) => setTimeout(resolve, toHear));
      asked.push('pause heard');
      // Nobody needs more.
      response.end();
      return;
    }
    if (url.startsWith('/room?')) await known;
    response.writeHead(id === 'nobody' ? 401 : 200).end(JSON.stringify(answers[url]));
  });
  backendUrl = `http://${backend.host}/`;
  host = await startHost({ API_URL: backendUrl });
});

function publish(user: string, name = '', at = host) {
  const token = Buffer.from(user).toString('base64url');
  const phone = new WebSocket(`${at.replace('http', 'ws')}/publish?${BROADCAST}=${name}&${READY_MADE}`, [
    'publish',
    `token.${token}`,
  ]);
  phone.on('error', () => {});
  return phone;
}

test.each(['nobody', 'viewer', 'other', 'web'])('%s may not broadcast, and hears so', async (user) => {
  expect((await once(publish(user), 'close'))[0]).toBe(REFUSED);
});

/** The code of a connection that wasn't let in, whose phone comes back. */
const COMES_BACK = 1006;

test.each([
  ['open.example', ALIVE],
  ['[2001:db8::1]:1935', ALIVE],
  ['half.example', REFUSED],
  ['2130706433', REFUSED],
  ['[::ffff:10.0.0.1]', REFUSED],
  ['late.example', COMES_BACK],
])('a phone whose room alone names %s hears %s', async (server, end) => {
  pushUrls.somebody = `rtmp://${server}/live`;
  const phone = publish('somebody');
  phone.on('open', () => phone.send(ALIVE));
  const heard = new Promise((resolve) => {
    phone.on('message', (word) => resolve(String(word)));
    phone.on('close', resolve);
  });
  expect(await heard).toBe(end);
  phone.close();
});

test('why a phone waits for a media server that can’t be looked up, the operator is told', async () => {
  const waiting = await createHost(readSettings({ API_URL: backendUrl }), async () => {});
  onTestFinished(() => waiting.close());
  const warn = vi.spyOn(waiting.log, 'warn');
  pushUrls.somebody = 'rtmp://late.example/live';
  const address = await waiting.listen({ port: 0, host: '127.0.0.1' });
  await expect(once(publish('somebody', '', address), 'open')).rejects.toThrow('502');
  expect(String(warn.mock.calls)).toContain('late.example');
});

test('a phone may try again where the backend is busy or only doubts its session, and only there', async () => {
  for (const refusal of [[201, BUSY] as const, [401, ''] as const]) {
    refusals = [[...refusal]];
    await expect(once(publish('anchor'), 'open')).rejects.toThrow('502');
  }
  refusals = [[201, NO_ANCHOR]];
  expect((await once(publish('anchor'), 'close'))[0]).toBe(REFUSED);
});

/** Records as a phone does, until it leaves. */
async function broadcast(format: string, name?: string, at?: string) {
  const phone = publish('anchor', name, at);
  await once(phone, 'open');
  const camera = spawn('ffmpeg', [
    ...'-nostdin -loglevel fatal -re -f lavfi -i testsrc=size=64x64:rate=15 -f lavfi -i sine'.split(' '),
    ...`-c:v libx264 -pix_fmt yuv420p -g 15 ${format} pipe:1`.split(' '),
  ]);
  camera.stdout.on('data', (part: Buffer) => phone.send(part));
  phone.on('close', () => camera.kill('SIGKILL'));
  return phone;
}

const MATROSKA = '-c:a libopus -f matroska -live 1';
const FRAGMENTS = '-c:a aac -f mp4 -movflags frag_keyframe+empty_moov+default_base_moof';

test.each([
  ['Matroska', MATROSKA],
  ['fragmented MP4', FRAGMENTS],
])(
  'a phone that records %s is on the air until it leaves',
  async (_name, format) => {
    const receiving = `-nostdin -loglevel fatal -listen 1 -analyzeduration 0 -i ${base}/anchor -c copy -f flv pipe:1`;
    const server = spawn('ffmpeg', receiving.split(' '));
    let received = 0;
    server.stdout.on('data', ({ length }: Buffer) => (received += length));
    const phone = await broadcast(format);
    const [word] = await once(phone, 'message');
    expect(String(word)).toBe(ON_AIR);
    await vi.waitFor(() => expect(received).toBeGreaterThan(5000), 5000);
    phone.close();
    await once(server, 'close');
  },
  15_000,
);

test('a new recording takes the place of the one before, whose stream stays until it is here', async () => {
  const receiving = `-nostdin -loglevel fatal -listen 1 -analyzeduration 0 -i ${base}/anchor -c copy -f null -`;
  const server = spawn('ffmpeg', receiving.split(' '));
  const phone = await broadcast(MATROSKA, 'first');
  await once(phone, 'message');
  const stranger = publish('anchor', 'second');
  await once(stranger, 'open');
  const next = publish('anchor', 'first');
  await once(phone, 'close');
  await once(next, 'open');
  // By now its phone says that it is back.
  expect(asked.at(-1)).toBe('pause heard');
  await new Promise((resolve) => setTimeout(resolve, 1500));
  expect([stranger.readyState, server.exitCode]).toEqual([WebSocket.OPEN, null]);
  next.send(Buffer.from('a recording'));
  await once(server, 'close');
  stranger.close();
  next.close();
}, 15_000);

test('a phone that comes back from a host that has died pauses first, so that its viewers wait', async () => {
  for (const [name, told] of [
    ['new', []],
    [`back&${RETURNING}`, ['PUT /room/pause anchor', 'pause heard']],
  ] as const) {
    asked.length = 0;
    const phone = publish('anchor', name);
    await once(phone, 'open');
    expect(asked.filter((each) => each.includes('pause'))).toEqual(told);
    phone.close();
    await once(phone, 'close');
  }
});

test.each([
  ['has ended it, too', [], ''],
  ['comes back', ['PUT /room/pause anchor', 'pause heard'], `&${RETURNING}`],
])(
  'when the media server ends the stream of a phone that %s, the backend hears %j',
  async (_name, told, query) => {
    const receiving = `-nostdin -loglevel fatal -listen 1 -analyzeduration 0 -i ${base}/anchor -c copy -f null -`;
    const server = spawn('ffmpeg', receiving.split(' '));
    const phone = await broadcast(MATROSKA, 'cut');
    await once(phone, 'message');
    asked.length = 0;
    server.kill('SIGKILL');
    await once(phone, 'close');
    const next = publish('anchor', `cut${query}`);
    await once(next, 'open');
    expect(asked.filter((each) => each.includes('pause'))).toEqual(told);
    next.close();
  },
  15_000,
);

test('a phone that gives a slow backend up has its answer when it comes back', async () => {
  onTestFinished(() => void (known = Promise.resolve()));
  let answer = () => {};
  known = new Promise((resolve) => (answer = resolve));
  const fresh = await startHost({ API_URL: backendUrl });
  asked.length = 0;
  const first = publish('anchor', '', fresh);
  await vi.waitFor(() => expect(asked.join()).toContain('GET /room?'), 5000);
  known = new Promise(() => {});
  first.terminate();
  await new Promise((resolve) => setTimeout(resolve, 500));
  answer();
  const second = publish('anchor', '', fresh);
  await once(second, 'open');
  second.close();
}, 10_000);

test('a phone hears when no media server takes its broadcast', async () => {
  expect((await once(await broadcast(MATROSKA), 'close'))[0]).not.toBe(REFUSED);
}, 15_000);

test('a phone that has to wait for a media server is not silent', async () => {
  const server = createServer().listen(Number(new URL(base).port), '127.0.0.1');
  const phone = await broadcast(`-vf scale=640:-1,noise=alls=50:allf=t ${MATROSKA}`);
  expect((await once(phone, 'close'))[0]).not.toBe(REFUSED);
  server.close();
}, 60_000);

test('a second phone is never told that it is on the air, and the first stays so', async () => {
  const { port } = new URL(base);
  const args = ['--import', 'tsx', 'backend/media_server.ts'];
  const { publishSecret: PUBLISH_SECRET } = settings;
  const env = { ...process.env, PORT_RTMP: port, PORT_FLV: `${Number(port) + 1}`, PUBLISH_SECRET };
  pushUrls.anchor = base.replace('live', publishFolder('anchor'));
  const server = spawn(process.execPath, args, { env });
  await vi.waitFor(() => once(connect(Number(port)), 'connect'), 60_000);
  const first = await broadcast(MATROSKA, 'first');
  await once(first, 'message');
  const second = await broadcast(MATROSKA, 'second');
  const heard = vi.fn();
  second.on('message', heard);
  expect((await once(second, 'close'))[0]).not.toBe(REFUSED);
  expect(heard).not.toHaveBeenCalled();
  expect(first.readyState).toBe(WebSocket.OPEN);
  first.close();
  server.kill();
  pushUrls.anchor = base;
}, 120_000);

/** Another app has the camera. */
function recordNothing(phone: WebSocket) {
  const send = phone.send.bind(phone);
  phone.send = () => {};
  const life = setInterval(() => send(ALIVE), 1000);
  phone.once('close', () => clearInterval(life));
}

test.each([
  ['falls silent', (phone: WebSocket) => void (phone.send = () => {})],
  ['records nothing', recordNothing],
  ['breaks off', (phone: WebSocket) => phone.terminate()],
  ['makes room for another recording', (phone: WebSocket) => phone.send(NEXT)],
])(
  'a phone that %s on the air pauses, so that its viewers wait',
  async (_name, lose) => {
    const receiving = `-nostdin -loglevel fatal -listen 1 -analyzeduration 0 -i ${base}/anchor -c copy -f null -`;
    const server = spawn('ffmpeg', receiving.split(' '));
    const phone = await broadcast(MATROSKA);
    await once(phone, 'message');
    const ended = once(server, 'close').then(() => asked.push('the stream ended'));
    asked.length = 0;
    refusals = [
      [503, ''],
      [201, BUSY],
    ];
    lose(phone);
    await ended;
    const pause = 'PUT /room/pause anchor';
    expect(asked).toEqual([pause, pause, pause, 'pause heard', 'the stream ended']);
  },
  20_000,
);

test('a host that is told to end does so once the backend has heard of the pauses, however late', async () => {
  const receiving = `-nostdin -loglevel fatal -listen 1 -analyzeduration 0 -i ${base}/anchor -c copy -f null -`;
  const server = spawn('ffmpeg', receiving.split(' '));
  const stopping = await createHost(readSettings({ API_URL: backendUrl }), async () => {});
  const stop = stopper(stopping);
  const phone = await broadcast(MATROSKA, '', await stopping.listen({ port: 0, host: '127.0.0.1' }));
  await once(phone, 'message');
  const ended = once(server, 'close').then(() => asked.push('the stream ended'));
  asked.length = 0;
  toHear = 5000;
  await stop();
  toHear = 0;
  expect(asked.slice(0, 2)).toEqual(['PUT /room/pause anchor', 'pause heard']);
  await ended;
}, 60_000);
