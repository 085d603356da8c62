// What clients that mean harm can't do to the backend's chats.
import { once } from 'node:events';
import { expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestBackend } from './client_for_test';

const backend = startTestBackend();

/**
 * Waits for the first message, with which the service greets. By then the server has taken the
 * connection in, and what a test sends next finds its listeners.
 */
async function open(path: string, protocol: string) {
  const socket = new WebSocket(`${backend.origin.replace('http', 'ws')}/${path}`, [protocol]);
  await once(socket, 'message');
  return socket;
}

/**
 * Values where a string is expected. Those with `toString: 1` can't be made into one: `String()`
 * throws a TypeError on them.
 */
const oddities: unknown[] = [
  null,
  1,
  [],
  {},
  { toString: 1 },
  { toString: 1, valueOf: 1 },
  '__proto__',
  'constructor',
];
const ids = ['im.check', 'im.send', 'im.send.single', 'im.send.many', 'im.history.single', 'im.recall.many'];
/**
 * Broken JSON, JSON that is no object, deep nesting, then each oddity as the `id`, and in the
 * fields of each known id: 6 + 8 + 6 × 8 = 62 frames.
 */
const frames = [
  '',
  '{',
  'null',
  '[]',
  '['.repeat(50_000),
  '{"__proto__":{"id":"im.check"}}',
  ...oddities.map((id) => JSON.stringify({ id })),
  ...ids.flatMap((id) =>
    oddities.map((odd) =>
      JSON.stringify({ id, token: odd, content: odd, body: odd, userId: odd, roomId: odd, time: odd }),
    ),
  ),
];

test.each(['ws', 'im'])('what a frame to /%s throws ends that frame', async (path) => {
  const { token } = await backend.signIn();
  const [room] = backend.services.world.rooms;
  const socket = await open(path, path === 'ws' ? room.id : token);
  const told = vi.fn();
  socket.on('message', (data) => told(JSON.parse(String(data)).id));
  for (const frame of frames) socket.send(frame);
  // Frames of one socket arrive in order, so an answer to this one shows that the connection has
  // outlived all those before it.
  socket.send('{"id":"im.health"}');
  await vi.waitFor(() => expect(told).toHaveBeenLastCalledWith('im.health'));
  socket.close();
});

test('a viewer who asks and asks, and reads no answer, is sent away, and the others are heard', async () => {
  const [, room] = backend.services.world.rooms;
  const [reader, asker] = [await open('ws', room.id), await open('ws', room.id)];
  // An "error" event that nobody listens to would be thrown and fail the test.
  asker.on('error', () => {});
  // Reads nothing from here on, so the answers pile up on the server's side until `send` gives the
  // connection up.
  asker.pause();
  for (let time = 0; time < 20_000; time++) asker.send('{"id":"im.user.list"}');
  const health = vi.fn();
  reader.on('message', (data) => String(data).includes('im.health') && health());
  reader.send('{"id":"im.health"}');
  await vi.waitFor(() => expect(health).toHaveBeenCalled(), 500);
  // Only the reader is left.
  await vi.waitFor(() => expect(backend.services.rooms.present(room.id)).toBe(1), 10_000);
  asker.terminate();
  reader.close();
}, 15_000);

test('a frame as long as a book closes its own connection', async () => {
  const [room] = backend.services.world.rooms;
  const [reader, writer] = [await open('ws', room.id), await open('ws', room.id)];
  writer.on('error', () => {});
  // A million characters in one frame. The other connection in the same room must stay open.
  writer.send(JSON.stringify({ id: 'im.send', content: 'x'.repeat(1e6) }));
  await once(writer, 'close');
  expect(reader.readyState).toBe(WebSocket.OPEN);
  reader.close();
});
