// A backend of a test file's own, and what clients do there.
import { afterAll, beforeAll } from 'vitest';
import { createBackend } from './server';
import { md5 } from './world/members';
import { testPassword } from './world/world';

export function startTestBackend() {
  let backend: Awaited<ReturnType<typeof createBackend>>;
  let origin = '';

  beforeAll(async () => {
    backend = await createBackend();
    // Port 0 takes any free port, so several test files can have their backends at once. What
    // listen returns becomes the origin of all requests.
    origin = await backend.server.listen({ port: 0, host: '127.0.0.1' });
    backend.services.rooms.crowdTalks = false;
    backend.services.messages.membersAnswer = false;
  });
  afterAll(() => backend.server.close());

  async function ask(method: string, path: string, body?: object, token = '') {
    const response = await fetch(`${origin}/${path}`, {
      method,
      headers: { authorization: token, 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    // A response's body can be read only once, so json is parsed from the text. An answer that
    // isn't JSON makes ask throw, whatever its status.
    const text = await response.text();
    return { status: response.status, text, json: JSON.parse(text) };
  }

  return {
    ask,
    get services() {
      return backend.services;
    },
    get origin() {
      return origin;
    },
    async signIn(account = 0) {
      // Account 0 has the number ending in 1, account 3 the one ending in 4. From 9 on, the number
      // would get a digit too many.
      const phone = `1380000000${account + 1}`;
      const { json } = await ask('POST', 'user/pwLogin', { area: '86', phone, password: md5(testPassword) });
      return { token: String(json.token), user: backend.services.world.members.get(json.data.id) };
    },
  };
}
