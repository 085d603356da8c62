import { Socket } from 'node:net';
import { expect, test } from 'vitest';
import { serve } from './servers_for_test';
import { SignedIn } from './signed_in';

test('the backend says who it is, and is asked again after a while', async () => {
  const asked: unknown[] = [];
  let status = 200;
  let answer = '{"id":7}';
  let mistakes = 0;
  const backend = await serve(({ url, headers }, response) => {
    asked.push(`${url} ${headers.authorization}`);
    response.writeHead(mistakes-- > 0 ? 401 : status).end(answer);
  });
  let now = 0;
  const signedIn = new SignedIn(`http://${backend.host}/`, () => now);
  const socket = new Socket();
  const userOf = (authorization?: string) => signedIn.userOf({ headers: { authorization }, socket });

  expect(await Promise.all([userOf('a.b'), userOf('a.b'), userOf()])).toEqual(['7', '7', null]);
  const protocols = `publish, token.${Buffer.from('a.b').toString('base64url')}`;
  expect(await signedIn.userOf({ headers: { 'sec-websocket-protocol': protocols }, socket })).toBe('7');
  expect(asked).toEqual(['/user a.b']);

  now = 60_000;
  for (status of [500, 429, 405, 201]) await expect(userOf('a.b')).rejects.toThrow(String(status));
  status = 401;
  expect(await userOf('a.b')).toBe(null);
  [status, answer] = [201, '{"code":"01007"}'];
  expect(await userOf('a.b')).toBe(null);
  [status, answer, mistakes] = [200, '{"id":7}', 1];
  expect(await userOf('a.b')).toBe('7');
});
