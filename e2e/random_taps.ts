// Taps at random while the world goes on, and looks whether each one presses the control on which the finger came down,
// once, and no other. Run it after each change of `app/routers/late_taps.ts`, for ten minutes:
//   npm run build && npx tsx e2e/random_taps.ts [minutes] [only screens with this in their name]
// A verdict in capitals is a fault; the exit code is 1 then.
import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from 'playwright-core';
import { signIn } from './people';
import { depth, openBrowser, phone } from './phone';
import { enter, liveRoom } from './room';
import { startServers } from './servers';
import { type Point, watchTaps } from './tap_watch';

const [minutes = '2', only = ''] = process.argv.slice(2);
const servers = await startServers();
const address = `http://localhost:${servers.port}`;
const backend = `http://127.0.0.1:${servers.port + 1}`;
const turn = (name: string) => fetch(`${backend}/switch/${name}`);

const between = (least: number, most: number) => least + Math.random() * (most - least);
const oneOf = <T>(all: readonly T[]) => all[Math.floor(Math.random() * all.length)]!;

async function press(page: Page, ...names: (string | RegExp)[]) {
  for (const name of names) {
    const top = page.locator('#app > [data-top]');
    const control = top
      .getByRole('button', { name, exact: true })
      .or(top.getByRole('tab', { name, exact: true }));
    await control.filter({ visible: true }).first().tap({ timeout: 10_000 });
    await sleep(500);
  }
}
const open =
  (...names: (string | RegExp)[]) =>
  (page: Page) =>
    press(page, ...names);
const openRoom =
  (look: 'tabbed' | 'portrait', ...names: (string | RegExp)[]) =>
  async (page: Page) => {
    await enter(page, await liveRoom(backend, look));
    await press(page, ...names);
  };

const SCREENS: Record<string, (page: Page) => Promise<unknown>> = {
  home: open(),
  matches: open('赛事'),
  'match filter': open('赛事', '赛事选择'),
  'date picker': open('赛事', '赛程', '选择日期'),
  videos: open('好看', '视频'),
  'video pager': async (page) => {
    await press(page, '好看', '即刻');
    await page.touchscreen.tap(100, 300);
  },
  chats: open('消息'),
  'private chat': open('消息', /第\d+句/),
  'emoji of a private chat': open('消息', /第\d+句/, '表情'),
  mine: open('我的'),
  profile: async (page) => {
    await press(page, '我的');
    await page.touchscreen.tap(40, 50);
  },
  tasks: open('我的', /^任务/),
  settings: open('我的', '设置'),
  dialog: open('我的', '设置', /^清除缓存/),
  'tabbed room': openRoom('tabbed'),
  'emoji of a room': openRoom('tabbed', '表情'),
  gifts: openRoom('tabbed', '礼物'),
  'gift keypad': openRoom('tabbed', '礼物', /^数量/, '自定义'),
  prediction: async (page) => {
    await openRoom('tabbed', '预言')(page);
    await page.getByRole('article').getByRole('button', { disabled: false }).first().tap();
  },
  'portrait room': openRoom('portrait'),
  'full screen': async (page) => {
    await openRoom('tabbed')(page);
    // A touch shows the picture's controls or hides them, and they go by themselves.
    const button = page.getByLabel('全屏').last();
    for (let tries = 0; tries < 8 && !(await button.isVisible()); tries++) {
      await page.locator('video').tap({ force: true });
      await sleep(400);
    }
    await button.tap();
    await page.getByLabel('退出全屏').waitFor({ state: 'attached' });
  },
};

const counts: Record<string, Record<string, number>> = {};

/** Some fingers are quicker than the eye; others look before each tap. */
async function tapAround(page: Page, tools: CDPSession, screen: string) {
  const level = await depth(page);
  await page.evaluate(() => void watch.judge());
  for (let turns = 0; turns < 16 && Date.now() < end; turns++) {
    const looks = Math.random() < 0.4;
    const rate = oneOf([1, 1, 1, 1, 4, 12]);
    const work = oneOf([0, 300]);
    await page.evaluate((time) => void (watch.work = time), work);
    await tools.send('Emulation.setCPUThrottlingRate', { rate });
    const count = oneOf([1, 2, 3, 4]);
    const pick = (many: number) => page.evaluate((each) => watch.pick(each), many);
    const places = await pick(looks ? 1 : count);
    const sent: Promise<unknown>[] = [];
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) => {
      // On a busy machine the time of its arrival would tell nothing.
      const touch = { type, touchPoints, timestamp: Date.now() / 1000 };
      sent.push(tools.send('Input.dispatchTouchEvent', touch).catch(() => {}));
    };
    for (let place = places.shift(); place; place = places.shift()) {
      const { x, y } = place;
      const interval = 60 + 640 * Math.random() ** 2;
      const rest = between(20, Math.min(250, interval - 20));
      send('touchStart', place);
      await sleep(rest / 2);
      send('touchMove', { x: x + between(-5, 5), y: y + between(-5, 5) });
      await sleep(rest / 2);
      send('touchEnd');
      await sleep(interval - rest);
      if (looks && sent.length < 3 * count) {
        places.push(...(await pick(1)));
        // From the eye to the finger.
        await sleep(200);
      }
    }
    await Promise.all(sent);
    await sleep(300);
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const judged = await page.evaluate(() => watch.judge());
    const way = looks ? 'looking' : 'blind';
    for (const [verdict] of judged) {
      counts[verdict] ??= {};
      counts[verdict][way] = (counts[verdict][way] ?? 0) + 1;
    }
    if (judged.some(([verdict]) => /^[A-Z]/.test(verdict))) {
      console.log(`${screen}, ${way}, ${rate} times slower, work of ${work} ms`);
      for (const line of judged) console.log('  ', line.join(': '));
    }
    for (let tries = 0; tries < 5 && (await depth(page)) > level; tries++) {
      await page.goBack();
      await sleep(400);
    }
    if ((await depth(page)) < level) break;
  }
}

const end = Date.now() + Number(minutes) * 60_000;
const browser = await openBrowser();
const page = await (await browser.newContext({ ...phone, baseURL: address })).newPage();
page.on('popup', (other) => void other.close());
page.on('filechooser', () => {});
// What tsx makes of functions asks for it.
await page.addInitScript('globalThis.__name = (named) => named');
await page.addInitScript(watchTaps);
const tools = await page.context().newCDPSession(page);
await page.goto('/');
const me = await signIn(page, address, `1390${Math.floor(between(1_000_000, 9_999_999))}`);
await turn(`balance?userId=${me}&gold=1000000&silver=1000000`);
for (const look of ['tabbed', 'portrait'] as const) {
  const { id } = await liveRoom(backend, look);
  await turn(`room/flood?roomId=${id}&perSecond=3&seconds=${Number(minutes) * 60}`);
  await turn(`room/prophesy?roomId=${id}&do=open&seconds=3000`);
}
const talk = setInterval(() => {
  const from = oneOf(['110001', '110002', '110003']);
  void turn(
    `message?from=${from}&userId=${me}&count=1&body=${encodeURIComponent(`第${Date.now() % 1000}句`)}`,
  );
}, 1500);

const screens = Object.keys(SCREENS).filter((name) => name.includes(only));
for (let nth = Math.floor(between(0, screens.length)); Date.now() < end; nth++) {
  const screen = screens[nth % screens.length]!;
  try {
    await tools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    await page.goto('/');
    await page.getByRole('navigation').waitFor();
    await sleep(300);
    await SCREENS[screen]!(page);
    await sleep(500);
    await tapAround(page, tools, screen);
  } catch (error) {
    console.log(`${screen}: ${String(error).slice(0, 300)}`);
  }
}
clearInterval(talk);
await browser.close();
await Promise.all([servers.backend.stop(), servers.host.stop()]);
console.table(counts);
process.exitCode = Object.keys(counts).some((verdict) => /^[A-Z]/.test(verdict)) ? 1 : 0;
