// A room on the TV: found in the network, played by it, and shown as such for as long as it plays.
import { expect } from 'vitest';
import { test } from './app';

const SOON = { timeout: 15_000, interval: 100 };

test('a room goes to the TV, stays there while the app is closed, and comes back', async ({
  page,
  servers,
}) => {
  const ask = async (path: string) => (await fetch(`${servers.backendAddress}/${path}`)).json();
  const tv = () => ask('vendor/tv/state');
  const rooms = await ask('live/list?page=1');
  const room = rooms.find((each: { layout: number }) => each.layout === 1);
  const enter = async () => {
    await page.goto('/');
    await page.getByText(room.name).first().tap();
    await page.getByText('欢迎来到直播间').waitFor();
  };
  const { name } = await tv();

  await enter();
  await page.getByLabel('投屏').tap();
  await page.getByText(name).tap();
  await page.getByText('已连接').waitFor();
  expect(await tv()).toMatchObject({ state: 'PLAYING', title: room.name });

  await enter();
  await page.getByText(`正在“${name}”电视投屏中...`).waitFor();
  await page.getByLabel('更换设备').tap();
  await page.getByText('已连接').waitFor();
  await page.getByText('请选择投屏设备').waitFor();
  const { pictures } = await tv();
  await page.touchscreen.tap(180, 20);
  await page.getByText('请选择投屏设备').waitFor({ state: 'detached' });
  await expect.poll(async () => (await tv()).pictures, SOON).toBeGreaterThan(pictures);

  await page.getByLabel('退出投屏').tap();
  await expect.poll(async () => (await tv()).state, SOON).toBe('STOPPED');
  await page.getByLabel('投屏').waitFor();
}, 60_000);
