// The app on a laptop: a wide window, a mouse with a wheel, and keys.
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { test as onPhone } from './app';
import { signIn } from './people';
import { depth } from './phone';
import { liveRoom } from './room';

const test = onPhone.extend('page', ({ takePhone }) =>
  takePhone({ viewport: { width: 1440, height: 900 }, isMobile: false, hasTouch: false }),
);

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last();
const openTab = (page: Page, name: string) =>
  page.getByRole('navigation').getByRole('button', { name }).click();

async function enterRoom(page: Page, backend: string) {
  const { name, id } = await liveRoom(backend, 'tabbed');
  await openTab(page, '首页');
  await page.getByText(name).first().click();
  await page.getByText('欢迎来到直播间').waitFor();
  return id;
}

/** By mouse. */
async function pull(page: Page, target: Locator, across: number, down = 0) {
  await target.hover();
  const { x, y, width, height } = (await target.boundingBox())!;
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + across, y + height / 2 + down, { steps: 10 });
  await page.mouse.up();
}

/** Where it stands in the window, from -1 for what lies before it to 1 for what comes after it. */
async function sideOf(page: Page, target: Locator) {
  const [box, app] = await Promise.all([target.boundingBox(), page.locator('#app').boundingBox()]);
  const isBefore = box!.x + box!.width <= app!.x || box!.y + box!.height <= 0;
  const isAfter = box!.x >= app!.x + app!.width || box!.y >= app!.height;
  return Number(isAfter) - Number(isBefore);
}

test('mouse and wheel lead to the matches, short videos and gifts that lie aside', async ({
  page,
  servers,
}) => {
  const expectSide = (target: Locator, side: number) => expect.poll(() => sideOf(page, target)).toBe(side);
  await page.goto('/');
  await signIn(page, servers.address, '13900000091');
  const match = page.getByRole('tabpanel').locator('.overflow-x-auto button').first();
  const { x } = (await match.boundingBox())!;
  await pull(page, match, -50);
  expect((await match.boundingBox())!.x).toBe(x - 50);
  expect(await depth(page)).toBe(1);

  await openTab(page, '好看');
  await page.getByRole('tab', { name: '视频' }).click();
  await page.getByRole('button', { name: '全屏' }).first().click();
  const first = page.locator('[data-top]').getByText(/^@/).first();
  await expectSide(first, 0);
  await page.mouse.wheel(0, 100);
  await expectSide(first, -1);
  await page.keyboard.press('ArrowUp');
  await expectSide(first, 0);
  // Further than half its height: how fast that is depends on this machine.
  await pull(page, first, 0, -700);
  await expectSide(first, -1);

  await page.keyboard.press('Escape');
  await enterRoom(page, servers.backendAddress);
  await button(page, '礼物').click();
  const [rose, beer, diamond] = ['玫瑰', '啤酒', '钻石'].map((name) => button(page, new RegExp(`^${name} `)));
  await rose!.hover();
  await page.mouse.wheel(0, 100);
  await expectSide(beer!, 0);
  await pull(page, beer!, -60);
  await expectSide(diamond!, 0);
});

test('keys scroll the page that is open, type a stake and send what is said', async ({ page, servers }) => {
  const { turn, address, backendAddress } = servers;
  await turn('crowd?talks=false');
  await page.goto('/');
  const id = await signIn(page, address, '13900000092');
  await turn(`balance?userId=${id}&gold=1000`);
  await openTab(page, '好看');
  await page.getByRole('button', { name: /^加时大战/ }).click();
  const title = page.locator('[data-top]').getByText(/^加时大战/);
  const { y } = (await title.boundingBox())!;
  await page.keyboard.press('Space');
  await expect.poll(async () => (await title.boundingBox())!.y).toBeLessThan(y - 500);
  await page.keyboard.press('Escape');

  const roomId = await enterRoom(page, backendAddress);
  await page.getByPlaceholder('发一个弹幕~').click();
  // Without a pause, as people do.
  for (const line of ['第一句', 'second line']) {
    await page.keyboard.type(line);
    await page.keyboard.press('Enter');
  }
  await page.keyboard.type('half');
  await button(page, '礼物').click();
  await page.getByRole('region', { name: '礼物', exact: true }).waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.type(' and whole');
  await page.keyboard.press('Enter');
  for (const line of ['第一句', 'second line', 'half and whole'])
    await page.getByRole('log').getByText(line).waitFor();
  await page.keyboard.press('Escape');

  await turn(`room/prophesy?roomId=${roomId}&do=open&seconds=300`);
  await page.getByRole('tab', { name: '预言' }).click();
  await page.getByRole('article').first().getByRole('button').first().click();
  await page.getByLabel('参与数量').click();
  await page.keyboard.type('120');
  await page.keyboard.press('Enter');
  await page.getByLabel('参与数量 120').waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');

  await turn(`message?from=110001&userId=${id}&body=${encodeURIComponent('在看吗')}`);
  await openTab(page, '消息');
  await page.getByText('在看吗').click();
  await page.getByPlaceholder('说点什么~').click();
  for (const line of ['在看', 'a second one']) {
    await page.keyboard.type(line);
    await page.keyboard.press('Enter');
  }
  for (const line of ['在看', 'a second one'])
    await page.getByLabel('聊天记录').getByText(line, { exact: true }).waitFor();
});
