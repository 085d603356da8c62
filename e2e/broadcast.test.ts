// An anchor goes on the air from the phone's camera, and somebody watches.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { openBrowserWithNoise } from './camera';
import { test } from './on_air';
import { setUpBroadcast, signIn } from './people';
import { countStreams, framesSeen } from './phone';
import { say } from './room';

/**
 * Answers when (in seconds), once the viewer has read of it. That stands there for a moment only, so the viewer looks
 * from before.
 */
async function endBroadcast(anchor: Page, viewer: Page): Promise<number> {
  await anchor.getByLabel('关闭直播').tap();
  const notice = viewer.getByText('直播已结束');
  expect(await notice.count()).toBe(0);
  const end = async () => {
    await anchor.getByRole('button', { name: '确认' }).tap();
    return Date.now() / 1000;
  };
  const [endedAt] = await Promise.all([end(), notice.waitFor()]);
  return endedAt;
}

test('what the camera sees is on the air, and only while the anchor wants it', async ({
  page: anchor,
  takePhone,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  await anchor.context().grantPermissions(['camera', 'microphone']);
  await anchor.goto('/');
  const roomId = await signIn(anchor, servers.address, '13800000004');
  await setUpBroadcast(anchor);
  // Once the page for the cover has gone.
  await anchor.getByLabel('直播标题').tap();
  await anchor.getByLabel('直播标题').fill('今晚看球');
  await anchor.getByText('立即开播').tap();

  const room = async () => (await fetch(`${servers.backendAddress}/live?roomId=${roomId}`)).json();
  await expect.poll(async () => (await room()).playState).toBe(true);

  const viewer = await takePhone();
  const streams = countStreams(viewer);
  await viewer.goto('/');
  await signIn(viewer, servers.address, '13900000001');
  await viewer.getByText('今晚看球').tap();
  await expect.poll(() => framesSeen(viewer)).toBeGreaterThan(10);
  await say(viewer, '主播好');
  await anchor.getByText('主播好').waitFor();

  await anchor.getByRole('button', { name: '更多' }).tap();
  await anchor.getByText('暂停直播').tap();
  await viewer.getByText('主播正在赶来的路上').waitFor();
  await anchor.getByLabel('继续直播').tap();
  await viewer.getByText('主播正在赶来的路上').waitFor({ state: 'hidden' });
  const before = await framesSeen(viewer);
  await expect.poll(() => framesSeen(viewer)).toBeGreaterThan(before + 10);

  await endBroadcast(anchor, viewer);
  // Browsers have six connections for all that a page does.
  await expect.poll(streams).toBe(0);
  const comments = anchor.locator('div', { has: anchor.getByText('评论数量') }).last();
  await expect.poll(() => comments.textContent()).toBe('评论数量1');
});

test('viewers of an anchor with a weak network wait for the picture, and hear of the end when it comes', async ({
  goOnAir,
}) => {
  const { line, anchor, viewer, ask } = await goOnAir(openBrowserWithNoise);
  const recordings = () => line.requests.filter((request) => request === 'GET /publish').length;
  const earlier = (await ask('liveRecord/list')).length - 1;
  await expect.poll(() => framesSeen(viewer)).toBeGreaterThan(3);

  line.bytesPerSecond = 60_000;
  const worsen = () => {
    line.bytesPerSecond *= 0.98;
    // A starved machine records so little that less wouldn't help.
    return recordings() > 1 || line.bytesPerSecond < 5000;
  };
  await expect.poll(worsen).toBe(true);
  line.bytesPerSecond = 40_000;
  await anchor.getByText('网络较慢').waitFor();
  const before = recordings();
  line.change();
  await expect.poll(recordings).toBeGreaterThan(before);
  await anchor.getByText('网络较慢').waitFor();

  const endedAt = await endBroadcast(anchor, viewer);
  const records = await ask('liveRecord/list');
  // An end that viewers had heard of before would have begun another one.
  expect(records).toHaveLength(earlier + 1);
  // Not once all that was recorded has come through.
  expect(records[0].endTime - endedAt).toBeLessThan(10);
});
