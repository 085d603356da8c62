// People in a live room: the picture moves, and they talk.
import { createServer } from 'node:http';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { freePorts } from '../scripts/free_ports';
import { test } from './app';
import { filmFallingSilent } from './film';
import { signIn } from './people';
import { framesSeen } from './phone';
import { enter, liveRoom, say } from './room';

const lines = (page: Page) =>
  page.getByRole('log').evaluate((log) => (log.textContent ?? '').match(/第[一二三\d]+句/g) ?? []);

test('two people hear each other once and in order; the picture comes back by itself', async ({
  page: ann,
  takePhone,
  servers,
  complaints,
}) => {
  // The stream's server goes away in between.
  complaints.areExpected = true;
  const { turn } = servers;
  await turn('crowd?talks=false');
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  const bob = await takePhone();

  await ann.goto('/');
  await signIn(ann, servers.address, '13900000001');
  await enter(ann, room);
  await bob.goto('/');
  await enter(bob, room);
  await expect.poll(() => framesSeen(ann)).toBeGreaterThan(10);

  // Bob signs in inside the room.
  const bobId = await signIn(bob, servers.address, '13900000002');
  await say(ann, '第一句');
  await expect.poll(() => lines(bob)).toEqual(['第一句']);
  await bob.getByText('发一个弹幕~').tap();
  await bob.getByPlaceholder('发一个弹幕~').fill('第二句');
  // iPhones tell of Shift with it where a sentence would begin.
  await bob.keyboard.press('Shift+Enter');
  await expect.poll(() => lines(ann)).toEqual(['第一句', '第二句']);
  // A line that was begun waits for its end.
  const field = ann.getByPlaceholder('发一个弹幕~');
  await ann.getByText('发一个弹幕~').tap();
  await field.fill('第三');
  // Beside it; while it still comes in, that does nothing.
  await expect
    .poll(async () => {
      await ann.touchscreen.tap(180, 100);
      return field.count();
    })
    .toBe(0);
  await ann.getByText('发一个弹幕~').tap();
  expect(await field.inputValue()).toBe('第三');
  await field.fill('第三句');
  await ann.getByLabel('发送').tap();
  await expect.poll(() => lines(bob)).toEqual(['第一句', '第二句', '第三句']);
  expect(await lines(ann)).toEqual(['第一句', '第二句', '第三句']);

  await turn(`room/user?roomId=${room.id}&userId=${bobId}`);
  await bob.getByText('已被主播禁言').waitFor();
  await bob.getByText('发一个弹幕~').tap();
  await bob.getByText('您已被禁言').waitFor();
  await bob.context().close();

  const before = await framesSeen(ann);
  await turn('streams/restart');
  await expect.poll(() => framesSeen(ann)).toBeLessThan(before);
  await expect.poll(() => framesSeen(ann)).toBeGreaterThan(10);

  await ann.goBack();
  await expect.poll(async () => (await (await turn('state')).json()).rooms).toEqual({});
  expect(await ann.locator('video').count()).toBe(0);
});

test('what is said around a cut connection is read once, in order, and none is lost', async ({
  page: ann,
  takePhone,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  const bob = await takePhone();
  await ann.goto('/');
  const annId = await signIn(ann, servers.address, '13900000003');
  await enter(ann, room);
  await bob.goto('/');
  await enter(bob, room);
  // Only the latest lines are drawn.
  const latest = async (page: Page) => (await lines(page)).slice(-6);
  const said: string[] = [];
  for (let round = 0; round < 5; round++) {
    for (let line = 0; line < 5; line++) {
      said.push(`第${said.length + 1}句`);
      await say(ann, said.at(-1) ?? '');
    }
    for (const page of [bob, ann]) await expect.poll(() => latest(page)).toEqual(said.slice(-6));
    if (round % 2) await servers.turn(`room/drop?roomId=${room.id}&userId=${annId}`);
  }
});

test('whoever writes just before a sign of life is due goes on hearing the others', async ({
  page,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  const room = await liveRoom(servers.backendAddress, 'tabbed');
  await page.addInitScript(() => {
    window.Worker = class extends Worker {
      constructor(...of: ConstructorParameters<typeof Worker>) {
        super(...of);
        this.addEventListener('message', ({ data }) => {
          if (JSON.stringify(data).includes('im.health')) dispatchEvent(new Event('alive'));
        });
      }
    };
  });
  await page.goto('/');
  await enter(page, room);
  await signIn(page, servers.address, '13900000004');
  await page.getByText('发一个弹幕~').tap();
  await page.getByPlaceholder('发一个弹幕~').fill('第一句');
  await page.getByLabel('发送').evaluate(async (button: HTMLElement) => {
    await new Promise((resolve) => addEventListener('alive', resolve, { once: true }));
    // The next one is asked for after three seconds.
    setTimeout(() => button.click(), 2800);
  });
  // These end with the room's last connection.
  await servers.turn(`room/flood?roomId=${room.id}&perSecond=1&seconds=14`);
  await page.getByRole('log').getByText('第14条').waitFor();
});

test('a stream whose sound stops is seen on', async ({ takePhone, servers, onTestFinished }) => {
  const stream = await filmFallingSilent();
  // Never ends: then the rest would be seen anyway.
  const source = createServer((_request, response) => void response.write(stream));
  onTestFinished(() => void source.close().closeAllConnections());
  const port = await freePorts(1);
  source.listen(port);
  const page = await takePhone({ serviceWorkers: 'block' });
  await page.route(/\.flv/, (route) => route.continue({ url: `http://localhost:${port}/` }));
  await page.goto('/');
  await enter(page, await liveRoom(servers.backendAddress, 'tabbed'));
  const second = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);
  await expect.poll(second).toBeGreaterThan(10);
});
