// The match centre: a goal shows where one is reading, the filter follows the sport, a row leads to its rooms.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { drag, tapThreeTimes } from './finger';
import { signIn, signOut } from './people';

interface Listed {
  id: number;
  home_name: string;
  away_name: string;
  anchors: unknown[];
}

/** What the row of a match is called, whatever the score. */
const named = (match: Listed) => new RegExp(` ${match.home_name} .* ${match.away_name}$`);

/** The list in sight. The one that a tap has just left is put to rest a little later. */
const list = (page: Page) =>
  page.locator('.overflow-y-auto:not([inert] *, [role=tabpanel]:not([data-selected]) *):visible');
const rows = (page: Page) => list(page).locator('article');
const position = (page: Page) => list(page).evaluate((element) => element.scrollTop);

const pull = (page: Page) => drag(page, [180, 200], [0, 320]);

async function openMatches(page: Page) {
  await page.goto('/');
  await page.getByRole('button', { name: '赛事' }).tap();
  await rows(page).first().waitFor();
}

test('a goal shows after one reload, where one is reading, and redraws its row alone', async ({
  page,
  servers,
}) => {
  await servers.turn('matches?count=300');
  await openMatches(page);
  await page.getByRole('tab', { name: '进行中' }).tap();
  await rows(page).first().waitFor();
  // Only the rows in sight exist.
  expect(await rows(page).count()).toBeLessThan(25);
  await list(page).evaluate((element) => element.scrollTo(0, 4000));
  await expect.poll(() => position(page)).toBe(4000);

  const inSight = await list(page).evaluate((element) =>
    [...element.querySelectorAll('article')]
      .filter((row) => row.getBoundingClientRect().top > element.getBoundingClientRect().top)
      .map((row) => row.querySelector('button')!.getAttribute('aria-label')!),
  );
  const running: { football: Listed }[] = await (
    await fetch(`${servers.backendAddress}/match/matching?ballType=2`)
  ).json();
  const match = running.find(({ football }) => named(football).test(inSight[0]))!.football;
  const name = named(match);
  const score = rows(page)
    .filter({ has: page.getByRole('button', { name }) })
    .first();
  const before = await score.innerText();

  await list(page).evaluate((element) => {
    const changed = new Set<Element | null>();
    Object.assign(window, { changed });
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        const row = (target instanceof Element ? target : target.parentElement)?.closest('article');
        if (row) changed.add(row);
      }
    }).observe(element, { subtree: true, childList: true, characterData: true });
  });
  await servers.turn(`match?id=${match.id}&kind=goal&side=away`);
  await list(page).getByRole('button', { name: '刷新' }).dispatchEvent('click');
  await expect.poll(() => score.innerText()).not.toBe(before);
  expect(await position(page)).toBe(4000);
  // The clock of others may have gone on to the next minute meanwhile, but hardly all of them did.
  expect(
    await page.evaluate(() => (window as unknown as { changed: Set<Element> }).changed.size),
  ).toBeLessThan(inSight.length);
});

test('one goes on reading the same match when others above it are over', async ({ page, servers }) => {
  await servers.turn('matches?count=5');
  await openMatches(page);
  // Below those five, and so far from the end that it can be there again without them. How many there are besides
  // depends on the time of day.
  const from = await list(page).evaluate((element) => {
    element.scrollTo(0, element.scrollHeight - 2.5 * element.clientHeight);
    return element.scrollTop;
  });
  expect(from).toBeGreaterThan(800);
  const name = await list(page).evaluate((element) => {
    const edge = element.getBoundingClientRect().top;
    const row = [...element.querySelectorAll('article')].find(
      (each) => each.getBoundingClientRect().top > edge,
    );
    return row!.querySelector('button')!.getAttribute('aria-label')!;
  });
  const place = async () => (await page.getByRole('button', { name, exact: true }).boundingBox())?.y;
  const before = await place();
  await servers.turn('matches?count=0');
  await list(page).getByRole('button', { name: '刷新' }).dispatchEvent('click');
  await expect.poll(() => position(page)).toBeLessThan(from);
  await expect.poll(place).toBeCloseTo(before!, 0);
});

test('the choice of competitions belongs to the sport that is seen, reached by a tap or a swipe', async ({
  page,
}) => {
  const asked: URL[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/match/')) asked.push(new URL(request.url()));
  });
  const latest = () => Object.fromEntries(asked.at(-1)!.searchParams);
  await openMatches(page);
  const isShown = (sport: string) =>
    expect.poll(() => page.getByRole('tab', { name: sport }).getAttribute('aria-selected')).toBe('true');

  // The labels of the lists can be swiped, which changes the sport.
  await drag(page, [330, 78], [-270, 0]);
  await isShown('篮球');
  await page.getByRole('button', { name: '赛事选择' }).tap();
  await page.getByRole('button', { name: '大洋职业联赛', exact: true }).waitFor();
  await page.getByRole('button', { name: '反选' }).tap();
  await page.getByRole('button', { name: '确认' }).tap();
  await page.getByText('请至少选择一个赛事').waitFor();
  await page.getByRole('button', { name: '大洋职业联赛', exact: true }).tap();
  await page.getByRole('button', { name: '确认' }).tap();
  await expect.poll(latest).toMatchObject({ ballType: '1', bcids: '201' });
  expect(latest()).not.toHaveProperty('fcids');

  await page.getByRole('tab', { name: '足球' }).tap();
  await list(page).getByText('角球').first().waitFor();
  await expect.poll(async () => (await rows(page).first().boundingBox())?.x).toBeCloseTo(12, 0);
  await pull(page);
  await expect.poll(latest).toMatchObject({ ballType: '2', bcids: '', fcids: '' });
});

test('a pull that slants reloads the day in sight; only a swipe leads from the first day to the tab before', async ({
  page,
}) => {
  await openMatches(page);
  const tab = (name: string) => page.getByRole('tab', { name });
  const isReloaded = () => page.waitForResponse(/match\/schedule/);
  await Promise.all([isReloaded(), tab('赛程').tap()]);
  await Promise.all([isReloaded(), drag(page, [150, 200], [90, 300])]);
  expect(await tab('赛程').getAttribute('aria-selected')).toBe('true');
  await drag(page, [100, 300], [200, 90]);
  await expect.poll(() => tab('进行中').getAttribute('aria-selected')).toBe('true');
});

test('a match leads to its rooms; followed ones are found again', async ({ page, servers }) => {
  await openMatches(page);
  await page.getByRole('tab', { name: '关注' }).tap();
  await page.getByRole('button', { name: '去关注' }).tap();
  await signIn(page, servers.address, '13800000001');
  await page.getByRole('tab', { name: '进行中' }).tap();

  const running: { football: Listed }[] = await (
    await fetch(`${servers.backendAddress}/match/matching?ballType=2`)
  ).json();
  // The oldest may end during the test.
  const match = running.findLast(({ football }) => football.anchors.length > 1)!.football;
  const row = rows(page)
    .filter({ has: page.getByRole('button', { name: named(match) }) })
    .first();
  const heart = row.getByRole('button', { name: '关注' });
  // Followed in the end, also when the answers come later. Quicker taps would be one double tap.
  await tapThreeTimes(heart, 400);
  await page.getByRole('tab', { name: '关注' }).tap();
  await expect.poll(() => rows(page).count()).toBe(1);
  await signOut(page, servers.address);
  await page.getByRole('button', { name: '去关注' }).waitFor();
  await signIn(page, servers.address, '13800000001');
  await expect.poll(() => rows(page).count()).toBe(1);
  await page.getByRole('tab', { name: '进行中' }).tap();

  await row.getByRole('button').first().tap();
  // The next one may come up under the finger, where a quick tap is the second of a double tap.
  const card = page.getByRole('dialog', { name: '关联直播间' }).getByRole('button').first();
  await card.tap();
  await page.locator('video').waitFor();
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
  await page.goBack();
  await expect.poll(() => page.locator('video').count()).toBe(0);
  await row.waitFor();
});
