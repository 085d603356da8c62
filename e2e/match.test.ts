// A match: its own page, and its data beside the tabs of a live room.
import { setTimeout } from 'node:timers/promises';
import { expect } from 'vitest';
import { test } from './app';
import { drag } from './finger';

interface Match {
  anchors: unknown[];
}

test('the header gives way while one reads, from wherever one scrolls; a double tap opens one page', async ({
  page,
  servers,
}) => {
  // Matches that nobody streams open their own page.
  await page.route('**/match/runing*', async (route) => {
    const games: Record<string, Match | null>[] = await (await route.fetch()).json();
    for (const match of games.flatMap((game) => Object.values(game))) if (match) match.anchors = [];
    await route.fulfill({ json: games });
  });
  await page.goto('/');
  const [{ football, basketball }] = await (await fetch(`${servers.backendAddress}/match/runing`)).json();
  await page
    .getByRole('button', { name: (football ?? basketball).home_name })
    .first()
    .tap();
  const tab = (name: string) => page.getByRole('tab', { name, exact: true });
  const top = async () => (await tab('分析').boundingBox())!.y;

  await tab('分析').tap();
  await page.getByText('历史交锋').waitFor();
  const atFirst = await top();
  await drag(page, [180, 120], [0, -300]);
  await expect.poll(top).toBeLessThan(60);
  await drag(page, [180, 300], [0, 80]);
  await expect.poll(top).toBe(atFirst);

  // The finger rests before it lets go: a tap on a page that still glides would only stop it.
  await drag(page, [180, 300], [0, -200], () => setTimeout(200));
  await expect.poll(top).toBeLessThan(60);
  await tab('指数').tap();
  await expect.poll(top).toBe(atFirst);
  await page.getByRole('button', { name: '九鼎' }).dblclick();
  await page.getByText('亚指变化').waitFor();
  await page.goBack();
  await expect.poll(() => page.getByText('亚指变化').count()).toBe(0);
  await tab('指数').waitFor();
});

test('the match of a room stays under a page; left by a button, a swipe or Back, it begins anew', async ({
  page,
  servers,
}) => {
  const rooms = await (await fetch(`${servers.backendAddress}/live/list?page=1&num=100`)).json();
  const room = rooms.find(
    (each: Record<string, unknown>) => each.playState && each.layout === 1 && each.ballType !== 0,
  );
  await page.goto('/');
  await page.getByRole('button', { name: '搜索' }).tap();
  const field = page.getByRole('textbox', { name: '搜索' });
  await field.fill(room.name);
  await field.press('Enter');
  await page.locator('#app > [data-top]').getByRole('button', { name: room.name }).first().tap();

  // The way there makes room for who scrolls, not for a chat that follows its newest line behind another tab.
  const way = page.getByRole('button', { name: '比赛数据' });
  await page.getByRole('tab', { name: '排行' }).tap();
  const { x } = (await way.boundingBox())!;
  const afterNextLine = way.evaluate(async (button) => {
    const chat = document.querySelector('[role=log]');
    await new Promise((scrolled) => chat?.addEventListener('scroll', scrolled, { once: true }));
    await new Promise((moved) => window.setTimeout(moved, 400));
    return button.getBoundingClientRect().x;
  });
  await servers.turn(`room/flood?roomId=${room.id}&perSecond=20&seconds=5`);
  expect(await afterNextLine).toBe(x);

  await way.tap();
  const odds = page.getByRole('tab', { name: '指数', includeHidden: true });
  await odds.tap();
  await page.getByRole('button', { name: '九鼎' }).tap();
  // The match hears no earlier that it can't be seen.
  await odds.evaluate(
    (tab) =>
      new Promise<void>((resolve) =>
        new IntersectionObserver(([{ isIntersecting }]) => isIntersecting || resolve()).observe(tab),
      ),
  );
  await page.goBack();
  await page.getByRole('tab', { name: '指数', selected: true }).waitFor();
  await page.getByRole('button', { name: '返回直播' }).tap();

  const lineup = page.getByRole('tab', { name: '阵容', selected: true });
  const situation = page.getByRole('tab', { name: '赛况', selected: true });
  for (const leave of [
    () => page.getByRole('button', { name: '返回直播' }).tap(),
    () => drag(page, [100, 450], [200, 0]),
    () => page.goBack(),
  ]) {
    await page.getByRole('button', { name: '比赛数据' }).tap();
    // It slides in.
    const edge = page.getByRole('button', { name: '返回直播' });
    await expect.poll(async () => (await edge.boundingBox())?.x).toBeCloseTo(0, 0);
    await situation.waitFor();
    await page.getByRole('tab', { name: '阵容' }).tap();
    await lineup.waitFor();
    await page.getByRole('tab', { name: '赛况' }).tap();
    await leave();
    await expect.poll(() => situation.count()).toBe(0);
  }
});
