// Full screen is another view of the open room: nothing of it exists twice.
import { setTimeout as pass } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { type BarePage, withBareBrowser } from './bare_browser';
import { newUser, signIn } from './people';
import { framesSeen } from './phone';
import { enter, findControl, liveRoom, tapControl, type Room } from './room';

/** Of the picture, as the phone held sideways shows it. */
const pictureSize = (page: Page) =>
  page
    .locator('video')
    .evaluate(({ offsetWidth, offsetHeight }: HTMLVideoElement) => [offsetWidth, offsetHeight]);

/** Waits for the stream as well. */
async function enterTabbedRoom(page: Page, backend: string): Promise<Room> {
  const room = await liveRoom(backend, 'tabbed');
  await enter(page, room);
  await expect.poll(() => framesSeen(page)).toBeGreaterThan(10);
  return room;
}

test('one chat, one stream and one record, there and back', async ({ page, servers }) => {
  const turn = async (name: string) => (await fetch(`${servers.backendAddress}/switch/${name}`)).json();
  await turn('crowd?talks=false');

  await page.goto('/');
  const me = await signIn(page, servers.address, '13900000003');
  const room = await enterTabbedRoom(page, servers.backendAddress);
  const framesBefore = await framesSeen(page);

  await tapControl(page, '全屏');
  const band = page.getByLabel('弹幕', { exact: true });
  await expect.poll(() => pictureSize(page)).toEqual([667, 375]);

  // What others say, and what one says oneself.
  await turn(`room/flood?roomId=${room.id}&perSecond=1&seconds=1`);
  await band.getByText('第1条').waitFor();
  await tapControl(page, '发弹幕');
  await page.getByPlaceholder('发一个弹幕~').fill('横屏真好看');
  await page.getByLabel('发送').tap();
  await band.getByText('横屏真好看').waitFor();
  expect(await band.getByText('横屏真好看').count()).toBe(1);

  // Mutes of the viewer and of the room arrive, and go again.
  await turn(`room/user?roomId=${room.id}&userId=${me}`);
  await findControl(page, '发弹幕（已禁言）');
  await turn(`room/user?roomId=${room.id}&userId=${me}&muted=false`);
  await findControl(page, '发弹幕');
  await turn(`room?roomId=${room.id}&event=mute`);
  await findControl(page, '发弹幕（已禁言）');

  await tapControl(page, '关注');
  await tapControl(page, '退出全屏');
  await expect.poll(() => pictureSize(page)).toEqual([375, 211]);

  await page.getByLabel('已关注').waitFor();
  await page.getByText('发一个弹幕~').tap();
  await page.getByRole('status').getByText('主播已开启本场直播禁言').waitFor();
  expect(await page.getByRole('log').getByText('横屏真好看').count()).toBe(1);
  // The same stream has gone on all the time.
  expect(await framesSeen(page)).toBeGreaterThan(framesBefore);

  // Another line takes the place of the first. A busy machine may have gone to the lower one by itself.
  const played = await framesSeen(page);
  const line = /^[高标]清$/;
  await tapControl(page, line);
  await page.locator('[data-top]').getByRole('button', { name: line, pressed: false }).tap();
  await expect.poll(() => framesSeen(page)).toBeLessThan(played);
  await expect.poll(() => framesSeen(page)).toBeGreaterThan(10);
  expect(await page.locator('video').count()).toBe(1);
  expect((await turn('state')).rooms).toEqual({ [room.id]: 1 });
});

test('the end of the live leads out of full screen', async ({ page, servers }) => {
  const { turn } = servers;
  await page.goto('/');
  const room = await enterTabbedRoom(page, servers.backendAddress);
  await tapControl(page, '全屏');
  await page.getByLabel('退出全屏').waitFor();
  await turn(`room?roomId=${room.id}&event=end`);
  await page.getByText('主播不在').waitFor();
  await expect.poll(() => page.getByLabel('退出全屏').count()).toBe(0);
});

/** Taps what has that name or text on the top page; a tap on the picture brings its controls back. */
const tap = (page: BarePage, name: string) =>
  expect
    .poll(async () => {
      const expression = `(() => {
        const top = document.querySelector('#app > [data-top]') ?? document.body;
        const isMeant = ({ ariaLabel, ariaDisabled, textContent }) =>
          (ariaLabel ?? textContent) === ${JSON.stringify(name)} && ariaDisabled !== 'true';
        const found = [...(top?.querySelectorAll('*') ?? [])].findLast(isMeant);
        (found ?? top?.querySelector('video') ?? top?.querySelector('[data-look]'))?.click();
        return found !== undefined;
      })()`;
      const { result } = await page.send('Runtime.evaluate', { expression, userGesture: true });
      return (result as { value?: boolean }).value;
    })
    .toBe(true);

test('browsers end it for their windows and questions: their user stays, and leaves with one press', async ({
  servers,
}) => {
  const { address, backendAddress, turn } = servers;
  const { name } = await liveRoom(backendAddress, 'tabbed');
  const { kept } = await newUser(address, '13900000004');
  await withBareBrowser(async (open) => {
    const page = await open();
    const isFull = () => page.evaluate('document.fullscreenElement !== null');
    const isLandscape = () => page.evaluate("'landscape' in document.documentElement.dataset");
    /** Taps right after something has closed don't count. */
    const fill = () =>
      expect
        .poll(async () => {
          if (!(await isLandscape())) await tap(page, '全屏');
          return isFull();
        })
        .toBe(true);
    await page.send('Emulation.setDeviceMetricsOverride', {
      width: 375,
      height: 667,
      deviceScaleFactor: 2,
      mobile: true,
    });
    await page.send('Page.navigate', { url: `${address}/manifest.webmanifest` });
    await page.evaluate(`void Object.assign(localStorage, ${JSON.stringify(kept)})`);
    await page.send('Page.navigate', { url: address });
    await tap(page, name);

    // The order comes when full screen has long ended.
    await turn('spoil?path=wechat/pay&delay=2000');
    await fill();
    await tap(page, '礼物');
    await tap(page, '充值');
    await tap(page, '支付');
    const wechat = await page.popup();
    // Its button works once the order is in sight.
    await tap(wechat, '60 钻石');
    await tap(wechat, '支付');
    await expect.poll(() => page.evaluate('document.body.textContent')).toContain('金额：60钻石');
    expect([await isFull(), await isLandscape()]).toEqual([false, true]);
    await tap(page, '关闭');
    await page.evaluate('history.back()');
    await expect.poll(isLandscape).toBe(false);

    // A question takes the focus only afterwards.
    await fill();
    await page.evaluate(`addEventListener('click', () => {
      document.addEventListener('fullscreenchange', () => window.open('about:blank'), { once: true });
      document.exitFullscreen();
    }, { once: true })`);
    await tap(page, '弹幕开关');
    await (await page.popup()).close();
    await pass(2000);
    expect([await isFull(), await isLandscape()]).toEqual([false, true]);
    await page.evaluate('history.back()');
    await expect.poll(isLandscape).toBe(false);

    // The user's own way out, after a look elsewhere.
    await fill();
    await page.evaluate("dispatchEvent(new Event('blur')), dispatchEvent(new Event('focus'))");
    await page.evaluate('document.exitFullscreen()');
    await expect.poll(isLandscape).toBe(false);
  });
});
