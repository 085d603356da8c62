// The messages tab: conversations, the red dot and the lists of friends and groups, on a phone that changes hands.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';

/** Members who write on a switch. */
const [ZOE, YAN] = ['110001', '110002'];

const dot = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '消息' }).locator('i');
const rows = (page: Page) => page.getByRole('button').filter({ has: page.locator('time') });
const seen = async (page: Page) =>
  (await rows(page).allInnerTexts()).map((text) =>
    text
      .replace(/\n(刚刚|1分钟前)/, '')
      .split('\n')
      .join(' '),
  );

test('the list, its counts and the red dot agree, also after a reload and for the next user', async ({
  page,
  servers,
}) => {
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const ann = await signIn(page, servers.address, '13900000031');
  const write = (from: string, body: string, to = ann) =>
    servers.turn(`message?from=${from}&userId=${to}&body=${encodeURIComponent(body)}&count=1`);
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  await page.getByText('您还没有消息哦~').waitFor();
  expect(await dot(page).count()).toBe(0);

  await write(ZOE, '开球了吗');
  await write(YAN, '马上');
  await write(ZOE, '快来');
  await servers.turn(`message/notice?userId=${ann}&type=103`);
  await expect.poll(() => rows(page).count()).toBe(3);
  await expect
    .poll(() => seen(page))
    .toMatchObject([
      expect.stringMatching(/^官方助手/),
      expect.stringMatching(/^2 .* 快来$/),
      expect.stringMatching(/^1 .* 马上$/),
    ]);
  expect(await dot(page).count()).toBe(1);

  await page.reload();
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  await expect.poll(() => rows(page).count()).toBe(3);
  for (const index of [0, 1, 2]) {
    await rows(page).nth(index).tap();
    await page.getByRole('button', { name: '返回' }).last().tap();
    await page.getByRole('navigation').getByRole('button', { name: '消息' }).waitFor();
    await page.waitForTimeout(500);
  }
  await expect.poll(() => dot(page).count()).toBe(0);

  await signIn(page, servers.address, '13900000032');
  await page.getByText('您还没有消息哦~').waitFor();
  await write(ZOE, '你走了？');
  await signIn(page, servers.address, '13900000031');
  await expect
    .poll(() => seen(page))
    .toMatchObject([
      expect.stringMatching(/^官方助手/),
      expect.stringMatching(/^1 .* 你走了？$/),
      expect.stringMatching(/ 马上$/),
    ]);
  await page.getByRole('button', { name: '更多' }).nth(1).tap();
  await page.getByText('删除对话').tap();
  await page.getByRole('button', { name: '确认' }).tap();
  await expect.poll(() => rows(page).count()).toBe(2);
  expect(await dot(page).count()).toBe(0);
});

test('a chat that goes to the top moves nothing under who reads further down', async ({ page, servers }) => {
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const ann = await signIn(page, servers.address, '13900000033');
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  const write = (from: number, body: string) =>
    servers.turn(`message?from=${from}&userId=${ann}&body=${encodeURIComponent(body)}`);
  for (let from = 110001; from <= 110025; from++) await write(from, `来自${from}`);
  const newest = () => rows(page).first().innerText();
  await expect.poll(newest).toContain('来自110025');

  const list = page.locator('.overscroll-contain', { has: rows(page) });
  const position = () => list.evaluate((element) => element.scrollTop);
  const from = await list.evaluate((element) => {
    element.scrollTo(0, 500);
    return element.scrollTop;
  });
  const read = page.getByText('来自110014');
  const before = (await read.boundingBox())?.y;
  await write(110002, '在吗');
  await expect.poll(position).toBeGreaterThan(from);
  expect((await read.boundingBox())?.y).toBeCloseTo(before!, 0);
  await list.evaluate((element) => element.scrollTo(0, 0));
  await expect.poll(newest).toContain('在吗');
  await write(110003, '你好');
  await expect.poll(newest).toContain('你好');
});
