// What viewers do with a room besides watching it.
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';
import { tapToClose } from './phone';
import { findControl, liveRoom, tapControl } from './room';

test('another line from full screen, a report, a share', async ({ page, servers }) => {
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  const width = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await page.goto('/');
  await signIn(page, servers.address, '13900000003');
  await page.getByText(room.name).first().tap();
  await expect.poll(width).toBeGreaterThan(0);
  const full = await width();
  await tapControl(page, '全屏');
  await tapControl(page, '更多');
  await button('线路').tap();
  await button('标清').tap();
  await expect.poll(width).toBe(full / 2);

  await tapControl(page, '更多');
  await button('举报').tap();
  await button('提交').tap();
  await page.getByText('举报成功').waitFor();
  await tapControl(page, '退出全屏');
  await findControl(page, '标清');

  await tapControl(page, '分享');
  const opened = page.context().waitForEvent('page');
  await button('微博').tap();
  const weibo = await opened;
  await weibo.getByText(room.name).waitFor();
  await tapToClose(weibo, weibo.getByText('发送', { exact: true }));
  await page.getByText('分享成功').waitFor();
  await page.getByText('分享到').waitFor({ state: 'detached' });
});
