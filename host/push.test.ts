import { createECDH, randomBytes } from 'node:crypto';
import { beforeAll, expect, test } from 'vitest';
import { generateVAPIDKeys } from 'web-push';
import { serve, startHost } from './servers_for_test';

let host: string;
let port: string;
let connections = 0;

beforeAll(async () => {
  const inside = await serve((_request, response) => response.end());
  inside.server.on('connection', () => connections++);
  [, port] = inside.host.split(':');
  const { publicKey, privateKey } = generateVAPIDKeys();
  host = await startHost({
    VAPID_PUBLIC_KEY: publicKey,
    VAPID_PRIVATE_KEY: privateKey,
    VAPID_CONTACT: 'mailto:a@example.com',
    PUSH_DELIVER_KEY: 'key',
  });
});

test.each([
  ['127.0.0.1', 400],
  ['localhost', 502],
])("a phone that names %s as its push service doesn't reach it", async (name, status) => {
  const keys = {
    p256dh: createECDH('prime256v1').generateKeys('base64url'),
    auth: randomBytes(16).toString('base64url'),
  };
  const subscription = { endpoint: `https://${name}:${port}/`, keys };
  const pushId = Buffer.from(JSON.stringify(subscription)).toString('base64url');
  const answer = await fetch(`${host}/push/deliver`, {
    method: 'POST',
    headers: { authorization: 'key', 'content-type': 'application/json' },
    body: JSON.stringify({ pushId, type: '1' }),
  });
  expect([answer.status, connections]).toEqual([status, 0]);
});
