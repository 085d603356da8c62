// Two people write to each other, each on a phone of their own.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { type BarePage, withBareBrowser } from './bare_browser';
import { hold } from './finger';
import { newUser, signIn } from './people';
import { show } from './phone';

/** Opens the chat with somebody who has written or is a friend. */
async function openChat(page: Page, name: string | RegExp) {
  await page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  await page.getByText(name).first().tap();
  await page.getByPlaceholder('说点什么~').waitFor();
}

async function write(page: Page, text: string) {
  await page.getByPlaceholder('说点什么~').fill(text);
  await page.getByRole('button', { name: '发送' }).tap();
}

/** What a reload stops on its way has to be sent again by hand. */
const waitUntilSent = (page: Page) =>
  expect.poll(() => page.getByLabel('聊天记录').getByRole('status').count()).toBe(0);

const said = (page: Page, text: string) =>
  page.getByLabel('聊天记录').getByText(text, { exact: true }).count();

interface Servers {
  address: string;
  turn: (name: string) => Promise<Response>;
}

/** One user's: the first keeps the messages, and the second was told of one more, which it can't keep. */
async function openSecondWindow(first: Page, { address, turn }: Servers, phone: string) {
  await turn('crowd?talks=false');
  await first.goto('/');
  await first.getByRole('navigation').waitFor();
  const id = await signIn(first, address, phone);
  const hear = (body: string) => turn(`message?from=110001&userId=${id}&body=${encodeURIComponent(body)}`);
  await hear('先说的');
  await openChat(first, '先说的');

  const second = await first.context().newPage();
  await second.goto('/');
  await second.getByRole('navigation').getByRole('button', { name: '消息' }).tap();
  const notice = second.getByText('本机暂时无法保存聊天记录');
  await notice.waitFor();
  await hear('后说的');
  await openChat(second, '后说的');
  return { second, notice };
}

test('texts and pictures arrive once, also around a lost network and a reload', async ({
  page: ann,
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const bob = await takePhone();
  const ids = [];
  for (const [page, number] of [
    [ann, '13900000041'],
    [bob, '13900000042'],
  ] as const) {
    await page.goto('/');
    await page.getByRole('navigation').waitFor();
    ids.push(await signIn(page, servers.address, number));
  }
  // Whoever is new hears first from somebody else.
  const [annId, bobId] = ids;
  await servers.turn(`message?from=${annId}&userId=${bobId}&body=${encodeURIComponent('我是安')}`);
  await servers.turn(`message?from=${bobId}&userId=${annId}&body=${encodeURIComponent('我是鲍')}`);
  await openChat(ann, '我是鲍');
  await openChat(bob, '我是安');

  await write(ann, '在吗');
  await expect.poll(() => said(bob, '在吗')).toBe(1);
  const lines = '比分 2 1\n电话  138 0000';
  await write(ann, lines);
  await expect.poll(() => bob.getByLabel('聊天记录').innerText()).toContain(lines);
  await ann.context().setOffline(true);
  await write(ann, '断网了');
  await ann.getByText('由于网络原因，消息发送失败').waitFor();
  await write(bob, '喂？');
  await ann.context().setOffline(false);
  await expect.poll(() => said(ann, '喂？')).toBe(1);
  expect(await said(bob, '断网了')).toBe(0);
  await ann.getByRole('button', { name: '重新发送' }).tap();
  await expect.poll(() => said(bob, '断网了')).toBe(1);

  // Where ids are random, nothing tells which of two lines of one second came last.
  await ann.waitForTimeout(1000);
  const choosing = ann.waitForEvent('filechooser');
  await ann.getByRole('button', { name: '图片和视频' }).tap();
  await ann.getByRole('button', { name: '照片' }).tap();
  await (await choosing).setFiles('app/public/icons/icon-512.png');
  const seePicture = (page: Page) => {
    const picture = page.getByRole('button', { name: '图片', exact: true }).locator('img').last();
    return expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(512);
  };
  await seePicture(ann);
  await seePicture(bob);
  for (const page of [ann, bob]) {
    await waitUntilSent(page);
    await page.reload();
    await openChat(page, '图片');
    await seePicture(page);
  }
  expect([await said(bob, '在吗'), await said(bob, '断网了'), await said(ann, '喂？')]).toEqual([1, 1, 1]);
});

test('a group reads every line once and in order, and nothing of what was taken back meanwhile', async ({
  page: ann,
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  await servers.turn('crowd?talks=false');
  const bob = await takePhone();
  const open = async (page: Page) => {
    await page.getByRole('navigation').waitFor();
    await openChat(page, '周末野球局');
  };
  for (const [page, number] of [
    [ann, '13800000001'],
    [bob, '13800000002'],
  ] as const) {
    await page.goto('/');
    await page.getByRole('navigation').waitFor();
    await signIn(page, servers.address, number);
    await open(page);
  }
  const lines = (page: Page) =>
    page
      .getByLabel('聊天记录')
      .getByText(/^第.句$/)
      .allInnerTexts();
  for (const [page, line] of [
    [ann, '第一句'],
    [ann, '第二句'],
    [bob, '第三句'],
    [ann, '第四句'],
  ] as const) {
    await write(page, line);
    await expect.poll(async () => (await lines(page === ann ? bob : ann)).at(-1)).toBe(line);
  }

  await bob.context().setOffline(true);
  const recall = ann.getByRole('menuitem', { name: '撤回' });
  await hold(ann.getByText('第二句', { exact: true }), recall);
  await recall.tap();
  await write(ann, '第五句');
  const left = ['第一句', '第三句', '第四句', '第五句'];
  await expect.poll(() => lines(ann)).toEqual(left);
  await waitUntilSent(ann);
  await bob.context().setOffline(false);
  await ann.reload();
  await open(ann);
  for (const page of [ann, bob]) {
    await expect.poll(() => lines(page)).toEqual(left);
  }
});

test('a second window keeps what it was told once the first one is closed', async ({
  page: first,
  servers,
}) => {
  const { second, notice } = await openSecondWindow(first, servers, '13900000043');
  // The service tells that neither to the first window nor ever again.
  await write(second, '只在第二个窗口写的');
  await first.close();
  // It may have heard all else from the service: only this says that it has the file.
  await expect.poll(() => notice.count()).toBe(0);
  await second.reload();
  // Where ids are random, any may stand for a second that has several.
  await openChat(second, /先说的|后说的|只在第二个窗口写的/);
  for (const text of ['先说的', '后说的', '只在第二个窗口写的'])
    await expect.poll(() => said(second, text)).toBe(1);
});

test('messages go with whoever looks: from one window to another and back, with what is written there', async ({
  page: first,
  servers,
}) => {
  const { second, notice } = await openSecondWindow(first, servers, '13900000046');
  // Only this window knows it, and a glance at something else doesn't change that.
  await write(second, '只在第二个窗口写的');
  await second.evaluate(show, 'hidden');
  await second.evaluate(show, 'visible');
  await first.evaluate(show, 'hidden');
  await second.goBack();
  await notice.waitFor({ state: 'hidden', timeout: 30_000 });
  await openChat(second, '只在第二个窗口写的');
  await expect.poll(() => said(second, '先说的')).toBe(1);
  expect(await said(second, '只在第二个窗口写的')).toBe(1);

  await second.evaluate(show, 'hidden');
  await first.evaluate(show, 'visible');
  await expect.poll(() => said(first, '只在第二个窗口写的')).toBe(1);
});

test('a window that the browser has frozen leaves its messages to the one in sight', async ({ servers }) => {
  const { address, turn } = servers;
  const { id, kept } = await newUser(address, '13900000047');
  await turn(`message?from=110001&userId=${id}&body=${encodeURIComponent('先说的')}`);
  const messages = (page: BarePage) =>
    page.evaluate(`(() => {
      [...document.querySelectorAll('nav button')].find(({ textContent }) => textContent.includes('消息'))?.click();
      return document.body.innerText;
    })()`);
  await withBareBrowser(async (open) => {
    const first = await open();
    await first.send('Page.navigate', { url: `${address}/manifest.webmanifest` });
    await first.evaluate(`void Object.assign(localStorage, ${JSON.stringify(kept)})`);
    await first.send('Page.navigate', { url: address });
    await expect.poll(() => messages(first)).toContain('先说的');

    const second = await open();
    await first.send('Page.setWebLifecycleState', { state: 'frozen' });
    // Its database doesn't answer any more.
    await first.evaluate(`(() => {
      const rows = [...document.querySelectorAll('button, [role=button]')];
      rows.find((row) => row.querySelector('time') && row.textContent.includes('先说的')).click();
    })()`);
    await second.send('Page.navigate', { url: address });
    await expect.poll(() => messages(second)).toContain('先说的');
    await expect.poll(() => messages(second)).not.toContain('本机暂时无法保存聊天记录');
  });
});

test('a full phone shows what it has and what comes, and says that it can’t keep it', async ({
  page,
  servers,
  complaints,
}) => {
  // SQLite's complaints about the storage.
  complaints.areExpected = true;
  await servers.turn('crowd?talks=false');
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const id = await signIn(page, servers.address, '13900000045');
  const hear = (body: string) =>
    servers.turn(`message?from=110001&userId=${id}&body=${encodeURIComponent(body)}`);
  await hear('之前说的');
  await openChat(page, '之前说的');
  // The service never tells that again.
  await write(page, '之前写的');
  await waitUntilSent(page);
  const tools = await page.context().newCDPSession(page);
  await tools.send('Storage.overrideQuotaForOrigin', { origin: servers.address, quotaSize: 1 });
  await page.reload();
  await openChat(page, '之前写的');
  await hear('满了之后说的');
  await expect.poll(() => said(page, '满了之后说的')).toBe(1);
  await page.getByRole('button', { name: '返回' }).last().tap();
  await page.getByText('本机暂时无法保存聊天记录').waitFor();
  // Where ids are random, either may stand for a second that has both.
  await openChat(page, /之前写的|满了之后说的/);
  await expect
    .poll(async () => [await said(page, '之前说的'), await said(page, '满了之后说的')])
    .toEqual([1, 1]);
});

test('a private window whose files the browser has forgotten keeps what was said', async ({
  takePhone,
  servers,
  complaints,
}) => {
  // SQLite's complaints about its last file.
  complaints.areExpected = true;
  await servers.turn('crowd?talks=false');
  const page = await takePhone({ serviceWorkers: 'block' });
  // As Chromium answers then: with an error code that it takes for a size.
  const forget = `
    let isForgotten = false;
    new BroadcastChannel('forget').onmessage = () => (isForgotten = true);
    for (const name of ['read', 'write', 'getSize']) {
      const real = FileSystemSyncAccessHandle.prototype[name];
      FileSystemSyncAccessHandle.prototype[name] = function (...values) {
        return isForgotten && !this.isNew ? 2 ** 32 - 4 : real.apply(this, values);
      };
    }
    const create = FileSystemFileHandle.prototype.createSyncAccessHandle;
    FileSystemFileHandle.prototype.createSyncAccessHandle = async function () {
      return Object.assign(await create.call(this), { isNew: isForgotten });
    };
    const open = FileSystemDirectoryHandle.prototype.getDirectoryHandle;
    FileSystemDirectoryHandle.prototype.getDirectoryHandle = function (name, options) {
      return open.call(this, isForgotten && name === 'databases' ? 'new' : name, { create: true });
    };`;
  await page.route(/database_worker-/, async (route) => {
    const answer = await route.fetch();
    await route.fulfill({ response: answer, body: `${forget}\n${await answer.text()}` });
  });
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const id = await signIn(page, servers.address, '13900000044');
  const hear = (body: string) =>
    servers.turn(`message?from=110001&userId=${id}&body=${encodeURIComponent(body)}`);
  await hear('之前说的');
  await openChat(page, '之前说的');
  await page.evaluate(() => new BroadcastChannel('forget').postMessage(''));
  await write(page, '之后写的');
  await hear('之后说的');
  await expect.poll(() => said(page, '之后说的')).toBe(1);
  await page.getByRole('button', { name: '返回' }).last().tap();
  // Whichever the service took last.
  await openChat(page, '之后');
  await expect.poll(async () => [await said(page, '之前说的'), await said(page, '之后写的')]).toEqual([1, 1]);
  expect(await page.getByText('本机暂时无法保存聊天记录').count()).toBe(0);
});
