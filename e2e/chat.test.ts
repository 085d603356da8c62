// Chats as their users see and touch them: what can be sent, the keyboard, the menu of a message, and groups.
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { phone, test } from './app';
import { filmWithoutPicture } from './film';
import { hold } from './finger';
import { giveKeyboard } from './keyboard';
import { newUser, signIn } from './people';
import { asPhone } from './phone';

/** Friends from the start. */
const ANN = { phone: '13800000001', name: '看台小张' };
const BOB = { phone: '13800000002', name: '熬夜阿星' };

async function start(page: Page, address: string, number: string) {
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const id = await signIn(page, address, number);
  await openMessages(page);
  return id;
}

const openMessages = (page: Page) => page.getByRole('navigation').getByRole('button', { name: '消息' }).tap();

async function openFriend(page: Page, name: string) {
  await page.getByText('好友', { exact: true }).tap();
  await page.getByRole('button', { name, exact: true }).tap();
  await field(page).waitFor();
}

const field = (page: Page) => page.getByPlaceholder('说点什么~');
const chat = (page: Page) => page.getByLabel('聊天记录');
const back = (page: Page) => page.getByRole('button', { name: '返回' }).last().tap();

async function say(page: Page, text: string) {
  await field(page).fill(text);
  await page.getByRole('button', { name: '发送', exact: true }).tap();
}

test('videos and voice play on both phones, also after a reload', async ({
  page: ann,
  takePhone,
  servers,
}) => {
  const bob = await takePhone({ permissions: ['microphone'] });
  await servers.turn('crowd?talks=false');
  await start(ann, servers.address, ANN.phone);
  await start(bob, servers.address, BOB.phone);
  await openFriend(ann, BOB.name);
  await openFriend(bob, ANN.name);

  const choosing = ann.waitForEvent('filechooser');
  await ann.getByRole('button', { name: '图片和视频' }).tap();
  await ann.getByRole('button', { name: '视频', exact: true }).tap();
  await (await choosing).setFiles('app/gallery/clip.mp4');
  await bob.getByRole('button', { name: '语音', exact: true }).tap();
  const recorded = bob.getByRole('status').getByText(/^00:(0[2-9]|[1-5])/);
  await hold(bob.getByRole('button', { name: '按住说话' }), recorded);

  for (const [page, other] of [
    [ann, BOB.name],
    [bob, ANN.name],
  ] as const) {
    await chat(page).getByRole('button', { name: '视频' }).waitFor();
    await chat(page).getByRole('button', { name: /^语音/ }).waitFor();
    await expect.poll(() => chat(page).getByRole('progressbar').count()).toBe(0);
    await page.reload();
    await openMessages(page);
    await openFriend(page, other);
    const playing = chat(page).locator('img[src$=".gif"]');
    await Promise.all([playing.waitFor(), chat(page).getByRole('button', { name: /^语音/ }).tap()]);
    await playing.waitFor({ state: 'detached' });
    await chat(page).getByRole('button', { name: '视频' }).tap();
    const seen = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);
    await expect.poll(seen).toBeGreaterThan(0.2);
  }
});

test('on a full phone a chat loads its files once, and voice plays all the same', async ({
  takePhone,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const page = await takePhone({ serviceWorkers: 'block' });
  await page.addInitScript(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('full', 'QuotaExceededError');
    };
  });
  const body = await filmWithoutPicture();
  const asked: string[] = [];
  await page.route(/download\?/, (route) => {
    asked.push(route.request().resourceType());
    return route.fulfill({ body, contentType: 'audio/mp4' });
  });
  const me = await start(page, servers.address, '13900000081');
  const bob = await newUser(servers.address, BOB.phone);
  const sound = encodeURIComponent('{"url":"voice.mp3","length":3}');
  await servers.turn(`message?from=${bob.id}&userId=${me}&type=4&body=${sound}`);
  const openChat = () => page.getByText(BOB.name).tap();
  for (let openings = 1; openings <= 2; openings++) {
    await openChat();
    await expect.poll(() => asked).toEqual(['xhr']);
    await back(page);
    await field(page).waitFor({ state: 'detached' });
  }
  await openChat();
  const voice = chat(page).getByRole('button', { name: /^语音/ });
  const playing = chat(page).locator('img[src$=".gif"]');
  await Promise.all([playing.waitFor(), voice.tap()]);
  await playing.waitFor({ state: 'detached' });
  expect(await page.getByText('语音无法播放').count()).toBe(0);
  expect(asked.filter((type) => type !== 'media')).toEqual(['xhr']);

  await page.unroute(/download\?/);
  await voice.tap();
  await page.getByText('语音无法播放').waitFor();
});

test('a video whose picture the browser can’t decode says so', async ({ takePhone, servers }) => {
  const page = await takePhone({ serviceWorkers: 'block' });
  const body = await filmWithoutPicture();
  await page.route(/download\?/, (route) => route.fulfill({ body, contentType: 'video/mp4' }));
  const me = await start(page, servers.address, '13900000080');
  const bob = await newUser(servers.address, BOB.phone);
  const film = encodeURIComponent('{"url":"film.mp4"}');
  await servers.turn(`message?from=${bob.id}&userId=${me}&type=3&body=${film}`);
  await page.getByText(BOB.name).tap();
  await chat(page).getByRole('button', { name: '视频' }).tap();
  await page.getByText('视频无法播放').waitFor();
});

test('what was typed stays, the keyboard covers nothing, and a message can be taken back', async ({
  page,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  const setKeyboard = await giveKeyboard(page);
  await start(page, servers.address, ANN.phone);
  await openFriend(page, BOB.name);
  await say(page, '很长\n'.repeat(50));
  for (let n = 1; n <= 12; n++) await say(page, `第${n}句`);
  await field(page).tap();
  await setKeyboard(300);
  const keyboard = phone.viewport!.height - 300;
  const bottomOf = async (target: Locator) => {
    const { y, height } = (await target.boundingBox())!;
    return y + height;
  };
  await expect.poll(() => bottomOf(field(page))).toBeLessThanOrEqual(keyboard);
  const newest = chat(page).getByText('第12句');
  const { y: top } = (await field(page).boundingBox())!;
  await expect.poll(() => bottomOf(newest)).toBeLessThan(top);

  // A message's menu takes the keyboard away, and goes on standing at it.
  const copy = page.getByRole('menuitem', { name: '复制' });
  await hold(newest, copy);
  const heldAt = await bottomOf(newest);
  await setKeyboard(0);
  await page.evaluate('new Promise((drawn) => setTimeout(requestAnimationFrame, 100, drawn))');
  expect(await bottomOf(newest)).toBe(heldAt);
  await copy.tap();
  await expect.poll(() => bottomOf(field(page))).toBeGreaterThan(keyboard);

  await field(page).fill('还没说完');
  await back(page);
  await page.getByRole('button', { name: '橘猫球童', exact: true }).tap();
  await expect.poll(() => field(page).inputValue()).toBe('');
  await page.reload();
  await openMessages(page);
  await openFriend(page, BOB.name);
  expect(await field(page).inputValue()).toBe('还没说完');

  const recall = page.getByRole('menuitem', { name: '撤回' });
  await hold(newest, recall);
  await recall.tap();
  await chat(page).getByText('你撤回了一条消息').waitFor();
  expect(await newest.count()).toBe(0);

  // Whoever reads further up sees what goes out all the same.
  await chat(page).hover();
  await page.mouse.wheel(0, -5000);
  await chat(page).getByText('很长').waitFor();
  await field(page).fill('');
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: '图片和视频' }).tap();
  await page.getByRole('button', { name: '照片' }).tap();
  await (await choosing).setFiles('app/public/icons/icon-512.png');
  const picture = chat(page).getByRole('button', { name: '图片', exact: true });
  await expect.poll(() => bottomOf(picture)).toBeLessThan(keyboard + 300);

  // The next one on this phone sees nothing of it.
  await field(page).fill('只有我知道');
  await signIn(page, servers.address, '13800000003');
  await chat(page).waitFor({ state: 'detached' });
  await openFriend(page, BOB.name);
  expect([await field(page).inputValue(), await chat(page).getByText('第').count()]).toEqual(['', 0]);
});

test('a group is founded, named, muted, made smaller and dissolved', async ({
  page: ann,
  takePhone,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  const bob = await takePhone();
  await start(ann, servers.address, ANN.phone);
  await start(bob, servers.address, BOB.phone);

  await ann.getByRole('button', { name: '更多' }).first().tap();
  await ann.getByText('发起群聊').tap();
  for (const name of [BOB.name, '橘猫球童']) await ann.getByRole('checkbox', { name }).tap();
  await ann.getByRole('button', { name: '创建群聊（2）' }).tap();
  await ann.getByRole('button', { name: '确认' }).tap();
  await ann.getByRole('button', { name: '关闭', exact: true }).tap();
  await say(ann, '欢迎');
  await bob.getByRole('button', { name: /看台小张、熬夜阿星、橘猫球童/ }).tap();
  await chat(bob).getByText('欢迎').waitFor();

  await ann.getByRole('button', { name: '群聊详情' }).tap();
  await ann.getByText('群昵称修改').tap();
  await ann.getByRole('dialog').getByRole('textbox').fill('夜猫子们');
  await ann.getByRole('button', { name: '保存' }).tap();
  await bob.getByRole('heading', { name: '夜猫子们' }).waitFor();
  await ann.getByRole('switch', { name: '全体禁言' }).tap();
  await bob.getByRole('button', { name: '管理员已设置全场禁言' }).waitFor();
  await ann.getByRole('button', { name: '移除群成员' }).tap();
  await ann.getByRole('checkbox', { name: '橘猫球童' }).tap();
  await ann.getByRole('button', { name: '移除粉丝（1）' }).tap();
  await ann.getByRole('heading', { name: '群聊详情' }).waitFor();
  await back(ann);
  await chat(ann).getByText('移出群聊').waitFor();
  expect(await chat(ann).getByText('移出群聊').innerText()).toBe('你 将 橘猫球童 移出群聊');

  await ann.getByRole('button', { name: '群聊详情' }).tap();
  await ann.getByText('删除并退出群聊').tap();
  await ann.getByRole('button', { name: '确认' }).tap();
  await ann.getByRole('navigation').getByRole('button', { name: '消息' }).waitFor();
  await bob.getByRole('button', { name: '该群已解散' }).waitFor();
});

test('who has been signed out elsewhere while a chat is open learns it there', async ({
  page,
  servers,
  complaints,
}) => {
  // The refused request's.
  complaints.areExpected = true;
  await servers.turn('crowd?talks=false');
  await start(page, servers.address, BOB.phone);
  await openFriend(page, ANN.name);
  const stored = (key: string) =>
    page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null'), `sp:${key}`);
  const [token, id] = [await stored('userToken'), await stored('userId')];
  await fetch(`${servers.address}/api/user/logout`, { headers: { ...asPhone, Authorization: token } });
  await servers.turn(`message/drop?userId=${id}`);
  await page.getByText('请先登录').waitFor();
  await chat(page).waitFor({ state: 'hidden' });
});
