// Full screen is another view of the open room: nothing of it exists twice.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';

const SOON = { timeout: 10_000, interval: 100 };

const frames = (page: Page) =>
  page
    .locator('video')
    .evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames);

/** Of the picture, as the phone held sideways shows it. */
const pictureSize = (page: Page) =>
  page
    .locator('video')
    .evaluate(({ offsetWidth, offsetHeight }: HTMLVideoElement) => [offsetWidth, offsetHeight]);

interface Room {
  id: string;
  name: string;
  layout: number;
  playState: boolean;
}

/** A live room that has tabs, with the stream in sight. */
async function enter(page: Page, backend: string): Promise<Room> {
  const rooms: Room[] = await (await fetch(`${backend}/live/list?page=1`)).json();
  const room = rooms.find(({ layout, playState }) => layout === 1 && playState);
  if (!room) throw new Error('no room with tabs is live');
  await page.getByText(room.name).first().tap();
  await page.getByText('欢迎来到直播间').waitFor();
  await expect.poll(() => frames(page), SOON).toBeGreaterThan(10);
  return room;
}

/** Finds a control; they go by themselves, and a tap on the picture brings them back. */
async function control(page: Page, name: string) {
  const found = page.getByRole('button', { name, exact: true }).last();
  await expect
    .poll(async () => {
      if (await found.isVisible()) return true;
      if (!(await page.getByLabel('开播提醒').last().isVisible())) {
        await page.locator('video').tap({ force: true });
      }
      return found.isVisible();
    }, SOON)
    .toBe(true);
  return found;
}

test('one chat, one stream and one record, there and back', async ({ page, servers }) => {
  const turn = async (name: string) => (await fetch(`${servers.backendAddress}/switch/${name}`)).json();
  await turn('crowd?talks=false');

  await page.goto('/');
  const me = await signIn(page, servers.address, '13900000003');
  const room = await enter(page, servers.backendAddress);
  const framesBefore = await frames(page);

  await (await control(page, '全屏')).tap();
  const band = page.getByLabel('弹幕', { exact: true });
  await expect.poll(() => pictureSize(page), SOON).toEqual([667, 375]);

  // What others say, and what one says oneself.
  await turn(`room/flood?roomId=${room.id}&perSecond=1&seconds=1`);
  await band.getByText('第1条').waitFor();
  await (await control(page, '发弹幕')).tap();
  await page.getByPlaceholder('发一个弹幕~').fill('横屏真好看');
  await page.getByLabel('发送').tap();
  await band.getByText('横屏真好看').waitFor();
  expect(await band.getByText('横屏真好看').count()).toBe(1);

  // Mutes of the viewer and of the room arrive, and go again.
  await turn(`room/user?roomId=${room.id}&userId=${me}`);
  await control(page, '发弹幕（已禁言）');
  await turn(`room/user?roomId=${room.id}&userId=${me}&muted=false`);
  await control(page, '发弹幕');
  await turn(`room?roomId=${room.id}&event=mute`);
  await control(page, '发弹幕（已禁言）');

  await (await control(page, '关注')).tap();
  await (await control(page, '退出全屏')).tap();
  await expect.poll(() => pictureSize(page), SOON).toEqual([375, 211]);

  await page.getByLabel('已关注').waitFor();
  await page.getByText('发一个弹幕~').tap();
  await page.getByRole('status').getByText('主播已开启本场直播禁言').waitFor();
  expect(await page.getByRole('log').getByText('横屏真好看').count()).toBe(1);
  // The same stream has gone on all the time.
  expect(await frames(page)).toBeGreaterThan(framesBefore);

  // Another line takes the place of the first.
  const played = await frames(page);
  await (await control(page, '高清')).tap();
  await page.getByRole('button', { name: '标清' }).tap();
  await expect.poll(() => frames(page), SOON).toBeLessThan(played);
  await expect.poll(() => frames(page), SOON).toBeGreaterThan(10);
  expect(await page.locator('video').count()).toBe(1);
  expect((await turn('state')).rooms).toEqual({ [room.id]: 1 });
}, 90_000);

test('the end of the live leads out of full screen', async ({ page, servers }) => {
  const { turn } = servers;
  await page.goto('/');
  const room = await enter(page, servers.backendAddress);
  await (await control(page, '全屏')).tap();
  await page.getByLabel('退出全屏').waitFor();
  await turn(`room?roomId=${room.id}&event=end`);
  await page.getByText('主播不在').waitFor();
  await expect.poll(() => page.getByLabel('退出全屏').count(), SOON).toBe(0);
});
