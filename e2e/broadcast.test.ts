// An anchor goes on the air from the phone's camera, and somebody watches.
import { expect } from 'vitest';
import { test } from './app';
import { setUpBroadcast, signIn } from './people';
import { countStreams, framesSeen } from './phone';
import { say } from './room';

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

  await anchor.getByLabel('关闭直播').tap();
  await anchor.getByRole('button', { name: '确认' }).tap();
  await viewer.getByText('直播已结束').waitFor();
  // Browsers have six connections for all that a page does.
  await expect.poll(streams).toBe(0);
  const comments = anchor.locator('div', { has: anchor.getByText('评论数量') }).last();
  await expect.poll(() => comments.textContent()).toBe('评论数量1');
});
