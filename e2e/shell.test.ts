// The app around its pages: start, tabs, Back, notices, the end of a session, and a backend that misbehaves.
import type { Page, Request } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn, signOut } from './people';
import { depth } from './phone';
import { enter, liveRoom } from './room';

const TABS = ['首页', '赛事', '好看', '消息', '我的'];

const tab = (page: Page, name: string) => page.getByRole('navigation').getByRole('button', { name });
const signInPages = (page: Page) => page.getByRole('heading', { name: '注册/登录' }).count();
const userId = (page: Page) => page.evaluate(() => JSON.parse(localStorage.getItem('sp:userId') ?? '""'));

/** All five tabs are there, a while after the first. Whatever a start leads to has happened by then. */
async function started(page: Page) {
  const filledTabs = page
    .getByRole('navigation', { name: '主导航' })
    .locator('xpath=preceding-sibling::*[1]/*[*]');
  await expect.poll(() => filledTabs.count()).toBe(TABS.length);
}

async function open(page: Page) {
  await page.goto('/');
  await started(page);
}

/** Resolves once every request has its answer, and the app has done what it does about it. */
function watchAnswers(page: Page): () => Promise<unknown> {
  const waiting = new Set<Request>();
  page.on('request', (request) => {
    if (request.url().includes('/api/')) waiting.add(request);
  });
  for (const end of ['requestfinished', 'requestfailed'] as const)
    page.on(end as 'requestfinished', (request) => void waiting.delete(request));
  return async () => {
    await expect.poll(() => waiting.size).toBe(0);
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
  };
}

const BEFORE = 'data:text/html,before';

test('launch picture, five tabs, and Back twice to where one came from', async ({ page, servers }) => {
  await page.goto(BEFORE);
  await page.goto('/', { waitUntil: 'commit' });
  await page.locator('img[src$="load.png"]').waitFor();
  await tab(page, '首页').waitFor();
  await signIn(page, servers.address, '13900000010');
  for (const name of TABS.toReversed()) {
    await tab(page, name).tap();
    await expect.poll(() => tab(page, name).getAttribute('aria-current')).toBe('page');
  }

  const warning = page.getByText('再按一次退出应用');
  await page.goBack();
  await warning.waitFor();
  // Too late, and then in time.
  await expect.poll(() => page.evaluate(() => history.state)).toBe(1);
  await page.goBack();
  await warning.waitFor();
  await page.goBack();
  await expect.poll(() => page.url()).toBe(BEFORE);
});

test('Back closes what lies on top, one at a time', async ({ page, servers }) => {
  const portrait = await liveRoom(servers.backendAddress, 'portrait');
  await open(page);
  // Warned once; whoever goes on then isn't let out.
  await page.goBack();
  await enter(page, portrait);

  await page.getByRole('button', { name: '更多', exact: true }).tap();
  await expect.poll(() => depth(page)).toBe(3);
  await page.goBack();
  await expect.poll(() => depth(page)).toBe(2);
  await page.getByText('发一个弹幕~').tap();
  await expect.poll(() => signInPages(page)).toBe(1);
  await page.goBack();
  await expect.poll(() => signInPages(page)).toBe(0);
  expect(await depth(page)).toBe(2);
  await page.goBack();
  await expect.poll(() => depth(page)).toBe(1);
});

test('a tapped notice opens its room; one of a sign-in elsewhere signs out', async ({ page, servers }) => {
  const [room] = await (await fetch(`${servers.backendAddress}/live/list?page=1`)).json();
  const id = await signIn(page, servers.address, '13900000011');
  const openByNotice = (notice: object) =>
    page.goto(`/?notice=${encodeURIComponent(JSON.stringify({ ...notice, tapped: true }))}`);
  await openByNotice({ type: '1', id: room.id });
  await page.getByText('欢迎来到直播间').waitFor();
  await page.goBack();
  await page.reload();
  await started(page);
  expect([await depth(page), page.url()]).toEqual([1, `${servers.address}/`]);

  // A link signs nobody out.
  await openByNotice({ type: '2', userId: id });
  await started(page);
  expect(await userId(page)).toBe(id);

  const listening = async () => (await (await servers.turn('state')).json()).phones;
  await expect.poll(listening).toBe(1);
  const notify = (user: string) => fetch(`${servers.backendAddress}/switch/push?type=2&userId=${user}`);
  // A window hands on to the others what it has heard.
  await page.evaluate(() => {
    const heard = new Promise((resolve) => (new BroadcastChannel('notices').onmessage = resolve));
    Object.assign(window, { heard: heard.then(() => true) });
  });
  await notify('somebody-else');
  expect(await page.evaluate('heard')).toBe(true);
  expect(await userId(page)).toBe(id);

  // One window listens for all, and another one once it has gone.
  const second = await page.context().newPage();
  const takenOver = second.waitForResponse(/push\/events/);
  await second.goto('/');
  await takenOver;
  await expect.poll(listening).toBe(1);
  const taken = page.waitForResponse(/push\/events/);
  await second.close();
  await taken;
  await expect.poll(listening).toBe(1);
  await notify(id);
  await page.getByText('您的帐号在其它设备登录').waitFor();
  await expect.poll(() => signInPages(page)).toBe(1);
  expect(await userId(page)).toBe('');
});

test('a frozen account is signed out once, and its late answers touch nobody', async ({
  page,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const { turn } = servers;
  const farewells: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/user/logout')) farewells.push(request.url());
  });
  const allAnswered = watchAnswers(page);
  await open(page);

  // Ann's answer comes when Bob is signed in.
  await signIn(page, servers.address, '13900000012');
  await turn('spoil?path=user&method=GET&next=1&delay=600000&status=423');
  const refused = page.waitForResponse((response) => response.status() === 423);
  await tab(page, '我的').tap();
  const bob = await signIn(page, servers.address, '13900000013');
  await turn('reset');
  await refused;
  await allAnswered();
  expect([await userId(page), await signInPages(page), farewells]).toEqual([bob, 0, []]);

  // All at once are refused.
  await tab(page, '首页').tap();
  await turn(`freeze?userId=${bob}`);
  // What other tabs ask by themselves may be refused first, and open the sign-in page over the tabs.
  await tab(page, '我的')
    .tap({ timeout: 2000 })
    .catch(() => {});
  await expect.poll(() => signInPages(page)).toBe(1);
  await allAnswered();
  expect([await userId(page), await signInPages(page), farewells.length]).toEqual(['', 1, 1]);
});

test('another user in another window: nothing of the one before goes on, or stays open', async ({
  page,
  servers,
  complaints,
}) => {
  // Of what is asked for in vain.
  complaints.areExpected = true;
  const { turn, address } = servers;
  const allAnswered = watchAnswers(page);
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).last().tap();
  await open(page);
  await signIn(page, address, '13800000001');
  await tab(page, '我的').tap();

  // A list of one's own closes with its sheet; it stays for who is asked to sign in again.
  await tap('观看历史');
  await expect.poll(() => depth(page)).toBe(2);
  await tap('更多');
  await page.getByText('删除该条记录').waitFor();
  await signOut(page, address);
  await expect.poll(() => depth(page)).toBe(1);
  await allAnswered();
  expect(await signInPages(page)).toBe(0);
  await signIn(page, address, '13800000001');
  await tap('观看历史');
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem('sp:userToken') ?? ''));
  await fetch(`${address}/api/user/logout`, { headers: { Authorization: token } });
  await page.getByRole('tab', { name: '视频' }).last().tap();
  await expect.poll(() => signInPages(page)).toBe(1);
  await signIn(page, address, '13800000001');
  await expect.poll(() => signInPages(page)).toBe(0);
  await page.getByText('观看历史').last().waitFor();
  await tap('返回');

  // The next user keeps their own face.
  await page.getByRole('button', { name: '看台小张' }).tap({ position: { x: 30, y: 30 } });
  await page.getByText('头像').tap();
  const pictures = page.waitForEvent('filechooser');
  await page.getByText('相册').tap();
  await (await pictures).setFiles('app/public/assets/images/gold/cover.jpg');
  await turn('spoil?path=common/upload&delay=600000');
  const sent = page.waitForRequest(/common\/upload/);
  await tap('完成');
  await sent;
  await signOut(page, address);
  const bob = await signIn(page, address, '13800000002');
  const face = async () => (await (await fetch(`${address}/api/user/info?userId=${bob}`)).json()).face;
  const before = await face();
  await turn('reset');
  await allAnswered();
  await expect.poll(() => depth(page)).toBe(1);
  expect(await face()).toBe(before);
});

/** Signs of loading that can be seen. */
const spinners = (page: Page) =>
  page.locator('[role=progressbar], :text("加载中")').evaluateAll(
    // A list that goes on says so at its end, which one only sees after scrolling there.
    (signs) =>
      signs.filter(
        (sign) =>
          sign.checkVisibility({ visibilityProperty: true }) &&
          sign.getBoundingClientRect().top < innerHeight,
      ).length,
  );

async function expectAlive(page: Page) {
  for (const name of ['首页', '赛事', '好看', '我的', '首页']) {
    await tab(page, name).tap();
    const seen = async () => {
      // What can be seen, besides the bar with the tabs.
      const text = (await page.locator('#app').innerText()).replace(/\s/g, '').replace(TABS.join(''), '');
      return { name, isBlank: text.length <= 2, spinners: await spinners(page) };
    };
    await expect.poll(seen).toEqual({ name, isBlank: false, spinners: 0 });
  }
}

test('picture servers hear of no page, not even from the badge of one’s level', async ({
  takePhone,
  servers,
  complaints,
}) => {
  // Nobody is there.
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  await page.route('**/api/config', async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace(/"imgUrl":"[^"]*"/, '"imgUrl":"https://pictures.test/"');
    await route.fulfill({ response, body });
  });
  await open(page);
  const level = page.waitForRequest(/^https:\/\/pictures\.test\/images\/userLevel/);
  await signIn(page, servers.address, '13900000014');
  await tab(page, '我的').tap();
  expect((await (await level).allHeaders()).referer).toBeFalsy();
});

test('a slow backend: the tabs show after 5 s, and what comes late is still taken', async ({
  page,
  servers,
}) => {
  const { turn } = servers;
  await turn('spoil?path=*&next=1000&delay=600000');
  await page.goto('/', { waitUntil: 'commit' });
  await tab(page, '首页').waitFor();
  const icons = page.getByRole('navigation').locator('img');
  expect(
    await icons.evaluateAll((all: HTMLImageElement[]) => all.map((icon) => icon.naturalWidth > 0)),
  ).toEqual(TABS.map(() => true));
  expect(await page.getByRole('tab').count()).toBe(1);
  await turn('reset');
  await turn('spoil?path=*&next=20&delay=1500');
  await page.getByRole('tab', { name: '足球' }).waitFor();
  await expect.poll(() => page.getByRole('img', { name: '直播中' }).count()).toBeGreaterThan(1);
  await expectAlive(page);
});

test.for([
  ['another kind of JSON', 'application/json', '{"id":7,"name":[],"data":"x"}'],
  ['a page of a proxy', 'text/html', '<html>maintenance</html>'],
])(
  'a backend that answers with %s leaves no spinner and no blank screen',
  async ([, contentType, body], { page, complaints }) => {
    complaints.areExpected = true;
    await page.route(/\/api\//, (route) => route.fulfill({ status: 200, contentType, body }));
    await page.goto('/');
    await tab(page, '首页').waitFor();
    await expectAlive(page);
  },
);

test('a backend that is away leaves no spinner and no blank screen', async ({
  page,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  await servers.stopBackend();
  await page.goto('/');
  await tab(page, '首页').waitFor();
  await expectAlive(page);
});
