import { afterEach, expect, test, vi } from 'vitest';
import { debugLog } from './debug_log';

afterEach(() => void vi.restoreAllMocks());

const SECRET = 's3cret';

test.each<[string, unknown]>([
  ['headers', { Authorization: SECRET }],
  ['fields of a request', { phone: '138', password: SECRET, code: SECRET }],
  ['a record in a list', [{ user: { token: SECRET } }]],
  ['JSON in a text', JSON.stringify({ userToken: '', token: SECRET })],
  ['JSON in a text in JSON', JSON.stringify({ body: JSON.stringify({ paySign: SECRET }) })],
  ['a text in a text', JSON.stringify(JSON.stringify({ token: SECRET }))],
  ['an address', `https://chat.test/file/7?auth=${SECRET}&size=2`],
  ['an address in JSON', { url: `/video.mp4?auth_key=${SECRET}&rnd=1` }],
])('no secret is logged from %s', (_, value) => {
  const log = vi.spyOn(console, 'debug').mockImplementation(() => {});
  debugLog('label', value);
  expect(log).toHaveBeenCalledOnce();
  expect(JSON.stringify(log.mock.calls)).not.toContain(SECRET);
  expect(JSON.stringify(log.mock.calls)).toContain('***');
});

test('no secret is logged from a label', () => {
  const log = vi.spyOn(console, 'debug').mockImplementation(() => {});
  debugLog(`GET /api/sms?code=${SECRET}&area=86`, 200);
  expect(log.mock.calls).toEqual([['GET /api/sms?code=***&area=86', 200]]);
});

test('everything else is logged as it is', () => {
  const log = vi.spyOn(console, 'debug').mockImplementation(() => {});
  const value = { id: 1, names: ['一', null], text: '{not JSON' };
  debugLog('answer', value);
  expect(log.mock.calls).toEqual([['answer', value]]);
});
