// A room on the TV: found in the network, played by it, and shown as such for as long as it plays.
import { expect } from 'vitest';
import { test } from './app';
import { enter, liveRoom, tapControl } from './room';

test('a room goes to the TV, stays there while the app is closed, and comes back', async ({
  page,
  servers,
}) => {
  const ask = async (path: string) => (await fetch(`${servers.backendAddress}/${path}`)).json();
  const tv = () => ask('vendor/tv/state');
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  const start = async () => {
    await page.goto('/');
    await enter(page, room);
  };
  const { name } = await tv();

  await start();
  await tapControl(page, '投屏');
  await page.getByText(name).tap();
  await page.getByText('已连接').waitFor();
  expect(await tv()).toMatchObject({ state: 'PLAYING', title: room.name });

  await start();
  await page.getByText(`正在“${name}”电视投屏中...`).waitFor();
  await page.getByLabel('更换设备').tap();
  await page.getByText('已连接').waitFor();
  await page.getByText('请选择投屏设备').waitFor();
  const { pictures } = await tv();
  await page.touchscreen.tap(180, 20);
  await page.getByText('请选择投屏设备').waitFor({ state: 'detached' });
  await expect.poll(async () => (await tv()).pictures).toBeGreaterThan(pictures);

  await page.getByLabel('退出投屏').tap();
  await expect.poll(async () => (await tv()).state).toBe('STOPPED');
  await page.getByLabel('投屏').waitFor();
});
