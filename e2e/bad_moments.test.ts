// People in a hurry, and backends that come late.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { scriptsOf } from '../scripts/vite_app';
import { test } from './app';
import { tapThreeTimes } from './finger';
import { signIn } from './people';
import { depth } from './phone';
import { enter, liveRoom } from './room';

// The first tap closes the room. The others land on home, where a page opened by mistake would
// raise the depth again.
test('a double tap on "close" closes one page and touches nothing below', async ({ page, servers }) => {
  const portrait = await liveRoom(servers.backendAddress, 'portrait');
  await page.goto('/');
  await enter(page, portrait);
  await tapThreeTimes(page.getByRole('button', { name: '关闭' }), 80);
  await expect.poll(() => depth(page)).toBe(1);
  // The poll above is content with the first moment at depth 1. The pause gives a page that opens
  // late the time to show itself.
  await page.waitForTimeout(1000);
  expect(await depth(page)).toBe(1);
  // Below it lies the way to the user's own page.
  expect(await page.getByRole('navigation').getByText('首页').isVisible()).toBe(true);
  // A tap that fell through to the navigation would have changed the tab without changing the
  // depth.
  expect(await page.locator('[aria-current=page]').innerText()).toBe('首页');
});

test('a double tap on what opens a page opens nothing on that page', async ({ page }) => {
  await page.goto('/');
  // The later taps land on the page that the first one opened; a depth of 3 would mean that one of
  // them opened something there.
  await tapThreeTimes(page.getByRole('button', { name: '更多>>' }).first(), 120);
  await expect.poll(() => depth(page)).toBe(2);
  await page.waitForTimeout(1000);
  expect(await depth(page)).toBe(2);
});

test('a double tap on "send" opens nothing that lies below it', async ({ page, servers }) => {
  const portrait = await liveRoom(servers.backendAddress, 'portrait');
  await page.goto('/');
  await signIn(page, servers.address, '13900000011');
  await enter(page, portrait);
  await page.getByText('发一个弹幕~').tap();
  await page.getByPlaceholder('发一个弹幕~').fill('好球');
  await tapThreeTimes(page.getByLabel('发送'), 80);
  // Writing was the third page, above home and the room. Sending closes it, and the remaining taps
  // fall on the room.
  await expect.poll(() => depth(page)).toBe(2);
  await page.waitForTimeout(1000);
  expect(await depth(page)).toBe(2);
});

test('a backend that was away at the start: one try later everything is there, and nothing has moved', async ({
  page,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const { turn } = servers;
  // Requests to the backend keep failing until `reset` below.
  await turn('spoil?path=*&next=1000&status=500');
  // Else the app finds out by itself that the backend is back, perhaps before the tap.
  await page.route('/api/config/dict?key=ios', (route) => route.abort());
  // On so small a screen the retry button could easily end up behind the navigation; the boxes
  // compared below show that it doesn't.
  await page.setViewportSize({ width: 320, height: 568 });
  await page.goto('/');
  const retry = page.getByRole('button', { name: '重试' });
  await retry.waitFor();
  const [button, tabs] = await Promise.all([retry.boundingBox(), page.getByRole('navigation').boundingBox()]);
  expect(button!.y + button!.height).toBeLessThan(tabs!.y);
  // Within the list: the tap may scroll it.
  const placeOfRooms = () =>
    page.getByText('新鲜直播抢先看').evaluate((heading: HTMLElement) => heading.offsetTop);
  // Measured while the retry button shows and compared once the content is there: what arrives has
  // to fit the space that was kept for it.
  const kept = await placeOfRooms();
  await turn('reset');
  await retry.tap();
  await page.getByRole('img', { name: '直播中' }).first().waitFor();
  await page.getByRole('img', { name: '资讯' }).waitFor();
  await page.getByText('这些主播有猛料').waitFor();
  expect(await placeOfRooms()).toEqual(kept);
  // The pictures' address comes with the configuration.
  const covers = page.locator('button img[src*="/images/"]:not([src^="/assets"])');
  // `naturalWidth` stays 0 until a picture has loaded. One loaded cover is enough to show that the
  // address has arrived.
  await expect
    .poll(() => covers.evaluateAll((all) => all.some((cover) => (cover as HTMLImageElement).naturalWidth)))
    .toBe(true);
  await page.getByRole('tab', { name: '足球' }).waitFor();
});

test('a backend that was away: home fills by itself once it answers', async ({
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  // Has to come before `goto`, so that the timers the app sets while starting already obey this
  // clock.
  await page.clock.install();
  await servers.turn('spoil?path=*&next=1000&status=503');
  await page.goto('/');
  await page.getByRole('button', { name: '重试' }).waitFor();
  // The host answers all the while.
  await page.clock.fastForward(60_000);
  // After a minute home still offers the retry: a host that answers must not be taken for a
  // backend that does.
  await page.getByRole('button', { name: '重试' }).waitFor();
  await servers.turn('reset');
  const rooms = page.getByRole('img', { name: '直播中' });
  await expect
    .poll(async () => {
      // When the app will ask next isn't known here, so each round of the poll moves the clock on
      // by 10 seconds. The answers themselves still take real time, which the poll's pauses
      // provide.
      await page.clock.fastForward(10_000);
      return rooms.count();
    })
    .toBeGreaterThan(0);
  await page.getByRole('img', { name: '资讯' }).waitFor();
});

test('a network that the phone announced too early: home fills by itself once there are answers', async ({
  takePhone,
  complaints,
}) => {
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  await page.route('/api/**', (route) => route.abort());
  await page.goto('/');
  await page.getByRole('button', { name: '重试' }).waitFor();
  // Announces a network while requests to the backend are still being aborted, so an attempt made
  // on this event fails.
  await page.evaluate(() => window.dispatchEvent(new Event('online')));
  // Leaves time for that attempt to fail. No second event follows, so whatever fills home
  // afterwards is the app's own doing.
  await page.waitForTimeout(500);
  await page.unroute('/api/**');
  await page.getByRole('img', { name: '直播中' }).first().waitFor();
  await page.getByRole('img', { name: '资讯' }).waitFor();
});

/** All but those with which the page starts. */
async function scriptsAfterStart(address: string) {
  // The start page is read anew on each call, as the names of the scripts differ from build to
  // build.
  const start = scriptsOf(await (await fetch(address)).text());
  // The names from `scriptsOf` have no leading slash, so "/assets/a.js" is looked up as
  // "assets/a.js". Callers keep the returned function, because `unroute` removes a route by the
  // very same one.
  return ({ pathname }: URL) => pathname.endsWith('.js') && !start.includes(pathname.slice(1));
}

test('an old page whose server has moved on offers the new version, and leaves the moment to its user', async ({
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  const fetchedLater = await scriptsAfterStart(servers.address);
  // A 404 comes from a server that is there but no longer has the file, unlike an aborted request,
  // which looks like a lost network.
  await page.route(fetchedLater, (route) => route.fulfill({ status: 404 }));
  await page.goto('/');
  await page.getByRole('button', { name: '我的' }).last().tap();
  const restart = page.getByRole('button', { name: '重新启动' });
  await restart.waitFor();
  // Before the tap, or the restarted page would miss the same scripts again.
  await page.unroute(fetchedLater);
  await restart.tap();
  await page.getByRole('navigation').getByRole('button', { name: '我的' }).tap();
  await page.getByText('设置').waitFor();
});

test('a first visit whose styles got lost begins anew', async ({ takePhone, complaints }) => {
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  // Just the first request for styles is lost, so the page that begins anew gets them.
  await page.route(/\.css$/, (route) => route.abort(), { times: 1 });
  await page.goto('/');
  // Without styles the position is "static", the default in CSS. A call that the reload cuts off
  // throws, and the poll simply tries again.
  const isStyled = () =>
    page.evaluate(() => getComputedStyle(document.querySelector('#app')!).position !== 'static');
  await expect.poll(isStyled).toBe(true);
});

test('code that could not be fetched takes nothing else away, and is fetched again when it is needed', async ({
  takePhone,
  servers,
  complaints,
}) => {
  // A service worker's requests can't be made to fail.
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  const failed = new Set<string>();
  const fetchedLater = await scriptsAfterStart(servers.address);
  // Noting each path before aborting lets the test wait until the scripts it is about have really
  // been asked for.
  await page.route(fetchedLater, (route) => {
    failed.add(new URL(route.request().url()).pathname);
    return route.abort();
  });
  // Else the app finds out by itself that there is a network, perhaps before the tap.
  await page.route('/', (route) => (route.request().method() === 'HEAD' ? route.abort() : route.continue()));
  await page.goto('/');
  // The tabs, and the rooms in both looks.
  const missed = ['tabs', 'living_room_vertical_page', 'living_room_with_prophesy_page'];
  // Polls the names not yet asked for, so a timeout tells which one is missing. Lifting the route
  // earlier would let a script load at its first try, and nothing would have been fetched again.
  await expect
    .poll(() => missed.filter((name) => ![...failed].some((file) => file.includes(`/${name}-`))))
    .toEqual([]);
  // A tab that is built later would find its code.
  await expect.poll(() => page.getByText('重试', { exact: true }).count()).toBe(4);
  await page.unroute(fetchedLater);

  // This room's code failed above, and nobody taps a retry for it: opening the room has to fetch
  // it again.
  await page.getByRole('img', { name: '直播中' }).first().tap();
  await page.locator('video').waitFor({ state: 'attached' });
  await page.goBack();
  await page.getByRole('button', { name: '我的' }).last().tap();
  // A search by role leaves out what is hidden, so this is the button of the tab that is open.
  await page.getByRole('button', { name: '重试' }).tap();
  await page.getByText('设置').waitFor();
});

test('code on a connection that has died is given up, and comes once there is a network', async ({
  takePhone,
  complaints,
}) => {
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  await page.clock.install();
  // Never answered.
  await page.route(/home_search_page.*\.js$/, () => {}, { times: 1 });
  await page.goto('/');
  await page.getByRole('button', { name: '搜索' }).tap();
  await page.getByRole('progressbar').last().waitFor();
  // Jumps ahead on the page's clock, far enough for the app to give up the request that hangs.
  await page.clock.fastForward(15_000);
  // On a slow machine, tabs may have been on their way too.
  await page.getByText('页面打开失败，请检查网络').last().waitFor();
  // Nothing is tapped here: the search page has to come by itself, and its second request passes,
  // as the route was good for one.
  await page.clock.fastForward(15_000);
  await page.getByRole('textbox', { name: '搜索' }).waitFor();
});

test('a network lost before the messages are open: nothing breaks, and they come once it is back', async ({
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const first = await takePhone({ serviceWorkers: 'block' });
  await first.goto('/');
  await signIn(first, servers.address, '13900000012');
  const messages = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '消息' });
  await messages(first).tap();
  await first.getByText('您还没有消息哦').waitFor();

  // It also waits for the files, which the first window has.
  const second = await first.context().newPage();
  // This window doesn't come from `takePhone`, so its errors wouldn't reach `complaints` and are
  // gathered here.
  const uncaught: Error[] = [];
  second.on('pageerror', (error) => uncaught.push(error));
  const engine = /sqlite3.*\.wasm/;
  // Without its engine the database for the messages can't open. The patterns are kept in
  // constants so that `unroute` can name the same ones.
  await second.route(engine, (route) => route.abort());
  const picture = /blank_message/;
  await second.route(picture, (route) => route.abort());
  // Set up before `goto`, since the line may be logged while the page is still loading.
  const failed = second.waitForEvent('console', (line) => line.text().includes('could not be opened'));
  await second.goto('/');
  await failed;
  await second.unroute(engine);
  // The engine can be fetched again but the picture can't yet, so the empty list has to appear
  // with its picture missing.
  await messages(second).tap();
  await second.getByText('您还没有消息哦').waitFor();
  await second.unroute(picture);
  await second.evaluate(() => window.dispatchEvent(new Event('online')));
  const blank = second.locator('img[src*="blank_message"]').first();
  // A broken picture has a width of 0. More than that means that it was fetched again after the
  // network was announced.
  await expect.poll(() => blank.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
  expect(await blank.isVisible()).toBe(true);
  // The database that failed to open may be logged, but must not surface as an uncaught error.
  expect(uncaught).toEqual([]);
});
