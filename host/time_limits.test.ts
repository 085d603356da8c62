import { once } from 'node:events';
import { connect } from 'node:net';
import { PassThrough } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import fastify from 'fastify';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { limitTimes } from './time_limits';

const host = fastify({ forceCloseConnections: true });
let port: number;
const stream = new PassThrough();

beforeAll(async () => {
  limitTimes(host, 300, 200);
  host.post('/save', async () => 'saved');
  host.get(
    '/endless',
    () =>
      new PassThrough({
        read() {
          this.push(Buffer.alloc(65_536));
        },
      }),
  );
  host.get('/live', () => stream);
  port = Number(new URL(await host.listen({ port: 0, host: '127.0.0.1' })).port);
});
afterAll(() => host.close());

function ask(line: string, ...more: string[]) {
  const phone = connect(port, '127.0.0.1');
  phone.on('error', () => {});
  phone.write([`${line} HTTP/1.1`, 'Host: a', ...more, '', ''].join('\r\n'));
  return phone;
}

test('a body that trickles ends its request', async () => {
  const phone = ask('POST /save', 'Content-Type: application/json', 'Content-Length: 1000');
  phone.resume();
  const drops = setInterval(() => phone.write(' '), 20);
  // With or without a reset before it.
  await new Promise((resolve) => phone.once('close', resolve));
  clearInterval(drops);
});

test('so does an answer that nobody reads', async () => {
  const phone = ask('GET /endless');
  const connections = () =>
    new Promise((resolve) => host.server.getConnections((_fault, count) => resolve(count)));
  await vi.waitFor(async () => expect(await connections()).toBe(0), 5_000);
  phone.destroy();
});

test('a stream may pause', async () => {
  const phone = ask('GET /live');
  stream.write('first');
  await once(phone, 'data');
  await pause(600);
  stream.write('second');
  expect(String(await once(phone, 'data'))).toContain('second');
  phone.destroy();
});
