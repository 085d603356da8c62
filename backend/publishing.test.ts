/*
 * Follows one short video from upload to deletion, with its author and a second member asking in
 * turn. The steps build on each other: the story is rejected, changed, approved and only then
 * recommended. After each step the answers show who may see or alter it.
 */
import { execFileSync } from 'node:child_process';
import { expect, test } from 'vitest';
import { startTestBackend } from './client_for_test';

const backend = startTestBackend();

/**
 * Needs ffmpeg on the machine, which draws two seconds of test picture, 64 by 48. As MP4 goes to a
 * pipe that cannot be rewound, empty_moov has the header written first.
 */
async function upload(token: string) {
  const source = '-loglevel error -f lavfi -i testsrc=s=64x48:r=5:d=2 -f mp4 -movflags empty_moov -'.split(
    ' ',
  );
  const form = new FormData();
  form.set('type', '12');
  form.set('uFile', new Blob([new Uint8Array(execFileSync('ffmpeg', source))]), 'clip.mp4');
  const answer = await fetch(`${backend.origin}/common/upload`, {
    method: 'POST',
    headers: { authorization: token },
    body: form,
  });
  const { path }: { path: string } = await answer.json();
  return path;
}

test('a short video is published, reviewed, seen by others, changed and deleted by its author alone', async () => {
  const { ask } = backend;
  const { token, user } = await backend.signIn();
  const other = await backend.signIn(1);
  const video = await upload(token);
  const told = { type: 1, title: '我的进球', classifyId: 1, attribute: 1, videoCover: 'upload/a.jpg', video };
  const list = (as: string) => ask('GET', `story/list?type=1&userId=${user.id}&state=all`, undefined, as);

  expect((await ask('POST', 'story', { ...told, classifyId: 99 }, token)).status).toBe(400);
  expect((await ask('POST', 'story', told, token)).status).toBe(200);
  // The same upload cannot be published a second time.
  expect((await ask('POST', 'story', told, token)).status).toBe(400);
  const [story] = (await list(token)).json;
  expect(story).toMatchObject({ title: '我的进球', verify: 0, state: false, videoLen: 2, videoWidth: 64 });
  expect((await list(other.token)).text).not.toContain('我的进球');

  expect((await ask('GET', 'switch/review?do=reject&reason=太糊')).json).toMatchObject({ id: story.id });
  expect((await list(token)).json[0]).toMatchObject({ verify: 2, reason: '太糊' });
  // The rejected story keeps its id when changed, and needs another review before it is
  // recommended.
  const changed = { ...told, id: story.id, title: '世界波' };
  expect((await ask('PUT', 'story', changed, other.token)).status).toBe(403);
  expect((await ask('PUT', 'story', changed, token)).status).toBe(200);
  await ask('GET', `switch/review?id=${story.id}`);
  const [first] = (await ask('GET', 'video/recommend?type=1&page=1')).json;
  expect(first).toMatchObject({ id: story.id, title: '世界波', state: true });

  // Ids come as a list with a leading comma.
  expect((await ask('DELETE', 'story', { id: `,${story.id}` }, other.token)).status).toBe(403);
  expect((await ask('DELETE', 'story', { id: `,${story.id}` }, token)).status).toBe(200);
  expect((await ask('GET', `story?id=${story.id}`)).status).toBe(400);
});
