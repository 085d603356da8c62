// The home page: what one finds there stays where it was, and lists come back from failures.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { drag, tapInTurn } from './finger';
import { asPhone, depth, framesSeen } from './phone';
import type { Room } from './room';

/** The list in sight. */
const list = (page: Page) => page.locator('[role=tabpanel][data-selected] .overflow-y-auto:visible').first();
const position = (page: Page) => list(page).evaluate((element) => element.scrollTop);
const scroll = (page: Page, top: number) =>
  list(page).evaluate((element, to) => element.scrollTo({ top: to }), top);

test('one tap leads from the first screen to a moving picture, and back to where one was', async ({
  page,
}) => {
  await page.goto('/');
  await page.getByRole('tab', { name: '篮球' }).tap();
  await list(page).getByRole('img', { name: '直播中' }).first().waitFor();
  await scroll(page, 400);
  await page.getByRole('tab', { name: '推荐' }).tap();
  await page.getByText('新鲜直播抢先看').waitFor();
  await scroll(page, 300);

  await list(page).getByRole('img', { name: '直播中' }).nth(2).tap();
  await expect.poll(() => framesSeen(page)).toBeGreaterThan(10);
  await page.goBack();
  await expect.poll(() => page.locator('video').count()).toBe(0);
  expect(await position(page)).toBe(300);

  await page.getByRole('button', { name: '赛事' }).tap();
  await page.getByRole('button', { name: '首页' }).tap();
  // The matches have a tab of the same name, and may still be in sight.
  await page.getByRole('tab', { name: '电竞' }).waitFor();
  await page.getByRole('tab', { name: '篮球' }).tap();
  await expect.poll(() => position(page)).toBe(400);
});

test('after an hour in a room or on another tab, home offers none that has ended meanwhile', async ({
  page,
  servers,
}) => {
  const [watched, first, second]: Room[] = await (
    await fetch(`${servers.backendAddress}/live/list?page=1`, { headers: asPhone })
  ).json();
  const card = (room?: Room) =>
    page.getByRole('button', { name: room!.name }).filter({ has: page.getByAltText('直播中') });
  const passHour = async (ending?: Room) => {
    await servers.turn(`room?roomId=${ending!.id}&event=end`);
    await page.evaluate(() => {
      const { now } = Date;
      Date.now = () => now() + 3_600_000;
    });
  };
  await page.goto('/');
  await card(first).waitFor();
  await page.getByText(watched!.name).tap();
  await expect.poll(() => framesSeen(page)).toBeGreaterThan(0);
  await passHour(first);
  await page.goBack();
  await expect.poll(() => card(first).count()).toBe(0);
  await card(second).waitFor();
  await page.getByRole('button', { name: '赛事' }).tap();
  await passHour(second);
  await page.getByRole('button', { name: '首页' }).tap();
  await expect.poll(() => card(second).count()).toBe(0);
});

test('a match that several anchors stream offers their rooms, however hastily it is tapped', async ({
  page,
  servers,
}) => {
  const answer = await fetch(`${servers.backendAddress}/match/runing`, { headers: asPhone });
  const games: Record<string, { home_name: string; anchors: { nickname: string }[] | null } | null>[] =
    await answer.json();
  const matches = games.flatMap((game) => Object.values(game));
  const match = matches.find((each) => (each?.anchors?.length ?? 0) > 1)!;
  await page.goto('/');
  const card = page.getByRole('button', { name: match.home_name }).first();
  await tapInTurn([card, card], 150);
  const rooms = page.getByRole('dialog', { name: '关联直播间' });
  await rooms.getByRole('button', { name: match.anchors![1]!.nickname }).tap();
  await expect.poll(() => framesSeen(page)).toBeGreaterThan(0);
  expect(await rooms.count()).toBe(0);
  await page.goBack();
  await expect.poll(() => depth(page)).toBe(1);
});

test('a page that fails is drawn again; a new search shows nothing of the old one', async ({
  page,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const { turn } = servers;
  // The list may ask for its second page at any time.
  await page.route(/\/live\/list\?page=2&/, (route) => route.fulfill({ status: 500 }), { times: 1 });
  await page.goto('/');
  await page.getByRole('tab', { name: '网球' }).tap();
  await list(page).getByRole('img', { name: '直播中' }).first().waitFor();
  await scroll(page, 1e6);
  await page.getByRole('button', { name: '加载失败，点击重试' }).tap();
  await scroll(page, 1e6);
  await page.getByText('没有更多的内容了～').waitFor();

  await page.getByRole('button', { name: '搜索' }).tap();
  const field = page.getByRole('textbox', { name: '搜索' });
  // The first answer comes after the second.
  await turn('reverse?path=search/room&next=2');
  for (const term of ['足球', '三分']) {
    await field.fill(term);
    await field.press('Enter');
  }
  const { live } = await (
    await fetch(`${servers.backendAddress}/search/total?key=三分`, { headers: asPhone })
  ).json();
  const cards = list(page).getByRole('button', { name: '粉丝' });
  await page.getByText('为您推荐').waitFor();
  expect(live).toBeLessThan(10);
  await expect.poll(() => cards.count()).toBe(live + 6);
});

test('a swipe and a pull come to their end although what the finger touched has gone', async ({
  page,
  servers,
}) => {
  const { turn } = servers;
  await page.goto('/');
  await page.getByText('新鲜直播抢先看').waitFor();
  const panel = list(page);
  const gestures: [tab: string, way: [number, number]][] = [
    ['足球', [0, 60]],
    ['台球', [-60, 0]],
  ];
  for (const [tab, way] of gestures) {
    await turn('spoil?path=live/list&next=9&delay=60000');
    await page.getByRole('tab', { name: tab }).tap();
    const spinner = panel.getByText('玩命加载中');
    await spinner.waitFor();
    const { x = 0, y = 0 } = (await spinner.boundingBox()) ?? {};
    await drag(page, [x + 10, y + 5], way, async () => {
      await turn('reset');
      await spinner.waitFor({ state: 'detached' });
    });
    const card = panel.getByRole('img', { name: '直播中' }).first();
    await expect.poll(async () => (await card.boundingBox())?.y).toBeGreaterThan(0);
    const place = () =>
      panel.evaluate((element) => {
        const [pulled] = element.children;
        return [element.getBoundingClientRect().left, getComputedStyle(pulled).transform];
      });
    await expect.poll(place).toEqual([0, 'none']);
  }
});

test('the next visit begins with the rooms of the last, and stays where one is when the news come', async ({
  page,
  servers,
}) => {
  const { turn } = servers;
  await page.goto('/');
  const rooms = list(page).getByRole('button', { name: '粉丝' });
  await expect.poll(() => rooms.count()).toBeGreaterThan(10);
  const before = await rooms.allInnerTexts();
  await turn('spoil?path=*&next=99&delay=60000');
  await page.reload();
  await page.getByText('新鲜直播抢先看').waitFor();
  await expect.poll(() => rooms.allInnerTexts()).toEqual(before);
  await scroll(page, 300);
  await turn('reset');
  await page.getByRole('img', { name: '资讯' }).waitFor();
  expect(await position(page)).toBe(300);
});
