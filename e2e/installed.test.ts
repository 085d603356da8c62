// What the app does as an installed app: it starts without a network, changes versions and shows notices.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';

async function openKept(page: Page) {
  await page.goto('/');
  await expect.poll(() => page.evaluate(() => navigator.serviceWorker.controller?.state)).toBe('activated');
}

const newVersion = (page: Page) =>
  page.evaluate(async () => (await navigator.serviceWorker.getRegistration())?.waiting?.state);

/** The states of the app's workers by their ids, kept up to date. */
async function followWorkers(page: Page) {
  const states = new Map<string, string>();
  const devtools = await page.context().newCDPSession(page);
  devtools.on('ServiceWorker.workerVersionUpdated', ({ versions }) => {
    for (const { versionId, status } of versions) states.set(versionId, status);
  });
  await devtools.send('ServiceWorker.enable');
  return states;
}

test('starts without a network', async ({ page, complaints }) => {
  complaints.areExpected = true;
  await openKept(page);
  await page.context().setOffline(true);
  const mark = '/assets/images/gold/video_message/icon_refresh.png';
  expect(await page.evaluate(async (path) => (await fetch(path)).ok, mark)).toBe(true);
  await page.reload();
  await page.getByText('赛事', { exact: true }).first().waitFor();
  const icons = page.getByRole('navigation').locator('img');
  await expect
    .poll(() => icons.evaluateAll((all: HTMLImageElement[]) => all.map((icon) => icon.naturalWidth > 0)))
    .toEqual([true, true, true, true, true]);
  // The reason stands where the rooms would, and is told once.
  await page.getByText('您的网络异常，请重试').first().waitFor();
  expect(await page.getByRole('status').filter({ visible: true }).count()).toBe(0);
});

test('a notice is shown, and a tap on it opens its room', async ({ page, servers }) => {
  const context = page.context();
  await context.grantPermissions(['notifications']);
  await openKept(page);
  const [room] = await (await fetch(`${servers.backendAddress}/live/list?page=1`)).json();

  const devtools = await context.newCDPSession(page);
  const registrationId = new Promise<string>((resolve) => {
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      if (registrations[0]) resolve(registrations[0].registrationId);
    });
  });
  await devtools.send('ServiceWorker.enable');
  const notice = {
    origin: servers.address,
    registrationId: await registrationId,
    data: JSON.stringify({ type: '1', id: room.id, title: '开播啦', content: '快来看球' }),
  };
  /** Each with whether it is heard even where it replaces another. */
  const shown = () =>
    page.evaluate(async () => {
      const registration = await navigator.serviceWorker.ready;
      return (await registration.getNotifications()).map((each) => [
        each.title,
        'renotify' in each && each.renotify,
      ]);
    });
  // It comes on two ways.
  for (const isHeard of [true, false]) {
    await devtools.send('ServiceWorker.deliverPushMessage', notice);
    await expect.poll(shown).toEqual([['开播啦', isHeard]]);
  }

  const opened = page.waitForRequest((request) => request.url().endsWith(`/api/live?roomId=${room.id}`));
  // The browser gives tests no way to tap a notice.
  await context.serviceWorkers()[0].evaluate(`registration.getNotifications().then(([notification]) => {
    dispatchEvent(new NotificationEvent('notificationclick', { notification }));
  })`);
  await opened;
  await expect.poll(shown).toEqual([]);
});

test('a new version waits until the old one is closed', async ({ page, servers, complaints }) => {
  complaints.areExpected = true;
  await openKept(page);
  await servers.restartHost({ APP_NAME: '新球场' });
  await page.reload();
  await expect.poll(() => newVersion(page)).toBe('installed');
  await page.reload();
  expect(await page.title()).toBe('球场');

  // Every page that is open keeps the old version alive; an empty one sees how it goes.
  const context = page.context();
  const next = await context.newPage();
  const states = await followWorkers(next);
  const waiting = () => [...states.keys()].find((id) => states.get(id) === 'installed') ?? '';
  await expect.poll(waiting).not.toBe('');
  const newWorker = waiting();
  await page.close();
  await expect.poll(() => states.get(newWorker)).toBe('activated');
  await next.goto('/');
  expect(await next.title()).toBe('新球场');
});

test('a new version is offered once, and starts at once when the user wants it', async ({
  page,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const offer = page.getByRole('dialog', { name: '版本更新' });
  await servers.turn('release?version=57');
  await openKept(page);
  expect(await offer.count()).toBe(0);
  await servers.restartHost({ APP_NAME: '更新的球场' });
  await servers.turn('release?version=58');
  await page.reload();
  await page.getByRole('button', { name: '立即更新' }).click();
  await expect.poll(() => page.title()).toBe('更新的球场');
  await page.getByRole('button', { name: '赛事' }).waitFor();
  await page.waitForTimeout(2000);
  expect(await offer.count()).toBe(0);
});
