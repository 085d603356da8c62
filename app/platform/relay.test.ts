import { expect, test } from 'vitest';
import { reach, reachForReading } from './relay';

const secure = new URL('https://app.test:8443');
const plain = new URL('http://10.0.0.2:8080');

test.each([
  ['https://img.test/a.jpg', secure, 'https://img.test/a.jpg'],
  ['/assets/a.png', secure, '/assets/a.png'],
  ['blob:https://app.test/1', secure, 'blob:https://app.test/1'],
  ['http://img.test:81/a?b=c', secure, 'https://app.test:8443/relay/http/img.test:81/a?b=c'],
  ['http://img.test', plain, 'http://10.0.0.2:8080/relay/http/img.test'],
  ['http://10.0.0.2:8080/a.jpg', plain, 'http://10.0.0.2:8080/a.jpg'],
  ['ws://im.test/ws', secure, 'wss://app.test:8443/relay/ws/im.test/ws'],
  ['wss://im.test/ws', plain, 'ws://10.0.0.2:8080/relay/wss/im.test/ws'],
])('%s from %s', (address, page, expected) => {
  expect(reach(address, page)).toBe(expected);
});

test('answers that the page reads come by the host, unless they are its own', () => {
  const read = (address: string) => reachForReading(address, secure);
  expect(read('https://files.test/a?b')).toBe('https://app.test:8443/relay/https/files.test/a?b');
  expect(read('https://app.test:8443/a')).toBe('https://app.test:8443/a');
});
