// What viewers do with a room besides watching it.
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';

const SOON = { timeout: 15_000, interval: 100 };

test('another line from full screen, a report, a share', async ({ page, servers }) => {
  const rooms = await (await fetch(`${servers.backendAddress}/live/list?page=1`)).json();
  const room = rooms.find((each: { layout: number }) => each.layout === 1);
  const width = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await page.goto('/');
  await signIn(page, servers.address, '13900000003');
  await page.getByText(room.name).first().tap();
  await expect.poll(width, SOON).toBeGreaterThan(0);
  const full = await width();
  await button('全屏').tap();
  await button('更多').tap();
  await button('线路').tap();
  await button('标清').tap();
  await expect.poll(width, SOON).toBe(full / 2);
  // The controls may have gone while the other stream came.
  while (!(await button('更多').isVisible())) {
    await page.touchscreen.tap(190, 330);
    await page.waitForTimeout(300);
  }

  await button('更多').tap();
  await button('举报').tap();
  await button('提交').tap();
  await page.getByText('举报成功').waitFor();
  await button('退出全屏').tap();
  await button('标清').waitFor();

  await button('分享').tap();
  const opened = page.context().waitForEvent('page');
  await button('微博').tap();
  const weibo = await opened;
  await weibo.getByText(room.name).waitFor();
  await weibo.getByText('发送', { exact: true }).tap();
  await page.getByText('分享成功').waitFor();
  await page.getByText('分享到').waitFor({ state: 'detached' });
}, 60_000);
