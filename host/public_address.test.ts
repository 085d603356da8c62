// Looks up names that strangers give, at a DNS server that answers for few of them.
import { execFileSync } from 'node:child_process';
import { createSocket } from 'node:dgram';
import type { LookupAllOptions } from 'node:dns';
import { once } from 'node:events';
import { closeSync, openSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { lookupPublic } from './public_address';
import { serve, startHost } from './servers_for_test';

const silence = vi.hoisted(() => ({ pipe: '', server: '' }));

vi.mock('node:dns/promises', async (original) => {
  const [dns, fs] = await Promise.all([original<typeof import('node:dns/promises')>(), import('node:fs')]);
  // Like the system's own, it keeps one of Node's few threads until there is an answer.
  const lookup = (name: string, options: LookupAllOptions) =>
    name === 'localhost'
      ? dns.lookup(name, options)
      : new Promise((_, fail) => fs.open(silence.pipe, 'r', () => fail(new Error('No answer'))));
  class Resolver extends dns.Resolver {
    constructor(...options: ConstructorParameters<typeof dns.Resolver>) {
      super(...options);
      this.setServers([silence.server]);
    }
  }
  return { ...dns, lookup, Resolver };
});

const server = createSocket('udp4');
const asked = new Set<string>();
server.on('message', (question, { port }) => {
  // The first label, after its length.
  const name = question.toString('latin1', 13, 13 + question[12]);
  asked.add(name);
  if (name === 'mixed') server.send(answer(question, [10, 1, 2, 3], [8, 8, 8, 8]), port);
});
let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'dns-'));
  silence.pipe = join(folder, 'pipe');
  execFileSync('mkfifo', [silence.pipe]);
  await once(server.bind(0, '127.0.0.1'), 'listening');
  silence.server = `127.0.0.1:${server.address().port}`;
});
afterAll(async () => {
  server.close();
  // Lets go of threads that still wait.
  const end = openSync(silence.pipe, 'r+');
  await rm(folder, { recursive: true });
  closeSync(end);
});

function answer(question: Buffer, ...addresses: number[][]) {
  const end = question.indexOf(0, 12) + 5;
  const isForIPv4 = question[end - 3] === 1;
  const found = isForIPv4 ? addresses : [];
  return Buffer.concat([
    question.subarray(0, 2),
    Buffer.from([0x81, 0x80, 0, 1, 0, found.length, 0, 0, 0, 0]),
    question.subarray(12, end),
    ...found.map((address) => Buffer.from([0xc0, 12, 0, 1, 0, 1, 0, 0, 0, 60, 0, 4, ...address])),
  ]);
}

test('a name leads to its public addresses alone', async () => {
  const found = new Promise((resolve) => {
    lookupPublic('mixed.example', { all: true }, (_fault, addresses) => resolve(addresses));
  });
  expect(await found).toEqual([{ address: '8.8.8.8', family: 4 }]);
});

test('names without an answer hold up nobody else, and who gives many is refused', async () => {
  const backend = await serve((_request, response) => response.end());
  const host = await startHost({
    // By its name, which each new connection looks up.
    API_URL: `http://${backend.host.replace('127.0.0.1', 'localhost')}/`,
    STREAM_HOSTS: 'known.example',
  });
  const ask = async (path: string, headers = {}) => (await fetch(host + path, { headers })).status;
  const many = (count: number, one: (index: number) => Promise<number>) =>
    Promise.all(Array.from({ length: count }, (_, index) => one(index))).then((all) => new Set(all));

  const streams = many(20, () => ask('/relay/http/known.example/live.flv'));
  const pages = many(40, (index) =>
    ask(`/web-page?address=https://page${index}.example/`, { 'x-forwarded-for': `9.9.9.${index}, 8.8.8.8` }),
  );
  await vi.waitFor(() => expect(asked.size).toBeGreaterThan(10), 3_000);
  expect(await many(20, () => ask('/api/any'))).toEqual(new Set([200]));
  expect(await pages).toEqual(new Set([200, 429]));
  expect(await streams).toEqual(new Set([503]));
});
