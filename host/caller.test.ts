import { IncomingMessage } from 'node:http';
import { Socket } from 'node:net';
import { expect, test } from 'vitest';
import { outsideAddressOf } from './caller';
import { isNeighbour } from './casting/neighbours';

function callerFrom(remoteAddress: string, forwarded?: string) {
  const socket = Object.defineProperty(new Socket(), 'remoteAddress', { value: remoteAddress });
  return Object.assign(new IncomingMessage(socket), { headers: { 'x-forwarded-for': forwarded } });
}

test.each([
  ['8.8.8.8', undefined, '8.8.8.8'],
  ['::ffff:8.8.8.8', '9.9.9.9', '8.8.8.8'],
  ['10.0.0.1', '9.9.9.9, 8.8.8.8', '8.8.8.8'],
  ['10.0.0.1', '9.9.9.9, 2606:4700::1, 10.0.0.2', '2606:4700::1'],
  ['10.0.0.1', '10.0.0.7', '10.0.0.7,10.0.0.1'],
])('%s, which forwards for %s, asks for %s', (remote, forwarded, address) => {
  expect(outsideAddressOf(callerFrom(remote, forwarded))).toBe(address);
});

test('a long list of nothing takes no time to read', () => {
  const caller = callerFrom('127.0.0.1', `a${' '.repeat(15_000)}b`);
  const start = performance.now();
  for (let time = 0; time < 100; time++) expect(isNeighbour(caller)).toBe(false);
  expect(performance.now() - start).toBeLessThan(2_000);
});
