/*
 * Plays the media server and ffmpeg to `Streams` and checks which senders it starts. A single
 * emitter stands for the forked server, and the tests emit its "begun" and "wanted" messages on
 * it. Each spawned process only notes its stream's name in `senders`, so the order of that list is
 * the order of the starts. Both tests share the list, which is therefore emptied before each.
 */
import { EventEmitter } from 'node:events';
import { beforeEach, expect, test, vi } from 'vitest';
import type { StreamNews } from './media_server';
import { Streams } from './streams';

/**
 * The factories of `vi.mock` run before the other code of the module, so what they use must be
 * hoisted too.
 */
const { server, senders } = await vi.hoisted(async () => {
  const events = await import('node:events');
  return { server: new events.EventEmitter(), senders: [] as string[] };
});
vi.mock('./clips/clips', () => ({ clipNames: ['football'], makeClips: async () => {}, clipFile: String }));
vi.mock('node:child_process', () => ({
  fork: () => Object.assign(server, { kill: () => {} }),
  spawn: (_program: string, options: string[]) => {
    // The last option is the address to send to, and its last part the stream's name.
    senders.push(String(options.at(-1)?.split('/').at(-1)));
    const sender = new EventEmitter();
    // A killed sender reports its exit at once, and `Streams` forgets it.
    return Object.assign(sender, { kill: () => void sender.emit('exit') });
  },
}));

beforeEach(() => void senders.splice(0));

test('a stream has one smaller copy, and that copy none, however often somebody asks', async () => {
  const streams = new Streams();
  const happens = (event: StreamNews['event'], name: string) => server.emit('message', { name, event });
  happens('begun', '777');
  for (const name of ['777', '777_sd', '777_sd_sd', 'football', 'football_sd', 'football_sd_sd', '_sd']) {
    happens('wanted', name);
    happens('wanted', name);
    await vi.waitFor(() => Promise.resolve());
    happens('begun', name);
  }
  await vi.waitFor(() => expect(senders.length).toBeGreaterThan(2));
  streams.close();
  // The copy of 777 and the two streams of the clip, once each though wanted twice.
  expect(senders).toEqual(['777_sd', 'football', 'football_sd']);
});

test('a broadcast that goes on has another smaller copy; that of a clip stays', async () => {
  const streams = new Streams();
  const happens = (event: StreamNews['event'], name: string) => server.emit('message', { name, event });
  for (const turn of [1, 2]) {
    happens('begun', '777');
    happens('begun', 'football');
    happens('wanted', '777_sd');
    happens('wanted', 'football_sd');
    await vi.waitFor(() => expect(senders).toHaveLength(turn + 1));
  }
  streams.close();
  // The second "begun" of 777 kills its copy, so wanting it starts another, while football_sd runs
  // on.
  expect(senders).toEqual(['777_sd', 'football_sd', '777_sd']);
});
