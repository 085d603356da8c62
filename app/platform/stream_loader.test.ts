import { afterEach, expect, test, vi } from 'vitest';
import { StreamLoader } from './stream_loader';

const page = 'https://app.test';
const byHost = `${page}/relay/https/live.test/1.flv`;

afterEach(() => vi.unstubAllGlobals());

/** What was asked for until there was a picture, or the loader gave up. */
async function load(url: string, answers: Record<string, Response>) {
  vi.stubGlobal('location', new URL(page));
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(address);
    if (!answers[address]) throw new TypeError('Failed to fetch');
    return answers[address];
  });
  const loader = new StreamLoader();
  const end = await new Promise((resolve) => {
    loader.onDataArrival = () => resolve('picture');
    loader.onError = () => resolve('failure');
    loader.open({ url } as Parameters<StreamLoader['open']>[0]);
  });
  loader.abort();
  return [end, ...asked];
}

test.each([
  [
    'that the page may read comes directly',
    { 'https://live.test/1.flv': 200 },
    ['picture', 'https://live.test/1.flv'],
  ],
  [
    'that it may not read comes by the host',
    { [byHost]: 200 },
    ['picture', 'https://live.test/1.flv', byHost],
  ],
  ['that neither reaches fails', { [byHost]: 502 }, ['failure', 'https://live.test/1.flv', byHost]],
  [
    'that has ended fails at once',
    { 'https://live.test/1.flv': 404 },
    ['failure', 'https://live.test/1.flv'],
  ],
])('a stream %s', async (_name, statuses, expected) => {
  const answers = Object.entries(statuses).map(([url, status]) => [url, new Response('FLV', { status })]);
  expect(await load('https://live.test/1.flv', Object.fromEntries(answers))).toEqual(expected);
});
