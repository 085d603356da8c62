// Gifts in a live room, and the diamonds that they cost.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';
import { asPhone, tapToClose } from './phone';
import { openLine } from './phone_line';
import { enter, liveRoom } from './room';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const giftPanel = (page: Page) => page.getByRole('region', { name: '礼物', exact: true });
const rechargePanel = (page: Page) => page.getByRole('region', { name: '充值', exact: true });

/** Notes every message that appears, since they go by themselves. */
async function watch(page: Page) {
  await page.evaluate(() => {
    const seen: string[] = [];
    Object.assign(globalThis, { seen });
    new MutationObserver((changes) => {
      for (const { addedNodes } of changes) for (const node of addedNodes) seen.push(node.textContent ?? '');
    }).observe(document.body, { childList: true, subtree: true });
  });
  return (text: string) =>
    page.evaluate((wanted) => {
      const { seen } = globalThis as unknown as { seen: string[] };
      return seen.filter((each) => each === wanted).length;
    }, text);
}

/** Taps "支付", and the button of that name in the window that opens. */
async function pay(page: Page, answer: string) {
  const opened = page.waitForEvent('popup');
  await button(page, '支付').tap();
  const wechat = await opened;
  await wechat.getByText('60 钻石').waitFor();
  await tapToClose(wechat, button(wechat, answer));
}

test('66 of a gift fly once for everybody, and count in the ranking', async ({
  page: ann,
  takePhone,
  servers,
}) => {
  await servers.turn('crowd?talks=false');
  const room = await liveRoom(servers.backendAddress, 'portrait');
  const bob = await takePhone();
  await Promise.all([ann.goto('/'), bob.goto('/')]);
  const id = await signIn(ann, servers.address, '13900000011');
  await servers.turn(`balance?userId=${id}&gold=400`);
  const { username } = await (await fetch(`${servers.backendAddress}/user/info?userId=${id}`)).json();
  await enter(ann, room);
  await enter(bob, room);
  const bobSaw = await watch(bob);
  const annSaw = await watch(ann);

  await button(ann, '礼物').tap();
  const panel = giftPanel(ann);
  await panel.getByText('400', { exact: true }).waitFor();
  await button(ann, '鼓掌 5 钻石').tap();
  await panel.getByLabel('数量 1').tap();
  await button(ann, '66').tap();
  await button(ann, '赠送').tap();
  await panel.getByText('70', { exact: true }).waitFor();
  await bob.getByText('送出 鼓掌*66', { exact: true }).waitFor();
  await panel.getByLabel('关闭').tap();

  for (const each of [ann, bob]) {
    await each.getByLabel('观众').tap();
    await each.getByRole('tabpanel').getByText('330', { exact: true }).waitFor();
  }
  await expect.poll(() => bob.getByText('送出 鼓掌*66', { exact: true }).count()).toBe(0);
  const flown = await Promise.all([annSaw, bobSaw].map((saw) => saw(`${username}送出 鼓掌*66`)));
  expect(flown).toEqual([1, 1]);
});

test('one tap is one gift, also where the connection breaks before the answer and the browser asks again', async ({
  page,
  servers,
  complaints,
  onTestFinished,
}) => {
  complaints.areExpected = true;
  const line = await openLine(servers.address);
  onTestFinished(line.close);
  const room = await liveRoom(servers.backendAddress, 'portrait');
  await page.goto(line.address);
  const id = await signIn(page, line.address, '13900000014');
  await servers.turn(`balance?userId=${id}&gold=400`);
  await enter(page, room);
  await button(page, '礼物').tap();
  await giftPanel(page).getByText('400', { exact: true }).waitFor();
  await button(page, '鼓掌 5 钻石').tap();
  // Browsers ask again only where they have used the connection before.
  await page.evaluate(async () => (await fetch('/health')).text());
  const gift = 'POST /api/user/reward';
  void line.loseAnswer(gift).then(line.change);
  const answer = page.waitForResponse('**/api/user/reward');
  await button(page, '赠送').tap();

  await answer;
  expect(line.requests.filter((request) => request === gift)).toHaveLength(2);
  const authorization = await page.evaluate(() => JSON.parse(localStorage.getItem('sp:userToken') ?? ''));
  const own = await fetch(`${servers.backendAddress}/user`, { headers: { ...asPhone, authorization } });
  expect(await own.json()).toMatchObject({ gold: 395 });
  await giftPanel(page).getByText('395', { exact: true }).waitFor();
});

test('too few diamonds: recharged, and back at the gift that was chosen', async ({ page, servers }) => {
  const room = await liveRoom(servers.backendAddress, 'portrait');
  await page.goto('/');
  await signIn(page, servers.address, '13900000012');
  await enter(page, room);
  await button(page, '礼物').tap();
  await button(page, '爱心 10 钻石 热门').tap();
  await giftPanel(page).getByLabel('数量 1').tap();
  await button(page, '5').tap();
  await button(page, '赠送').tap();
  await button(page, '去充值').tap();
  await pay(page, '支付');
  await page.getByText('充值成功').waitFor();

  const panel = giftPanel(page);
  await panel.getByText('60', { exact: true }).waitFor();
  await rechargePanel(page).waitFor({ state: 'detached' });
  await panel.getByLabel('数量 5').waitFor();
  await button(page, '赠送').tap();
  await panel.getByText('10', { exact: true }).first().waitFor();
  await page.getByText('送出 爱心*5', { exact: true }).waitFor();
});

test('cancelled, failed, closed too early, paid twice: one message each, and nothing lost', async ({
  page,
  servers,
}) => {
  const { turn } = servers;
  const room = await liveRoom(servers.backendAddress, 'portrait');
  await page.goto('/');
  await signIn(page, servers.address, '13900000013');
  await enter(page, room);
  const saw = await watch(page);
  await button(page, '礼物').tap();
  const balance = (diamonds: number) =>
    giftPanel(page).getByText(String(diamonds), { exact: true }).waitFor();
  const openRecharge = () => button(page, '充值').tap();

  await openRecharge();
  await pay(page, '取消');
  await expect.poll(() => saw('取消支付')).toBe(1);
  await pay(page, '模拟失败');
  await expect.poll(() => saw('支付失败')).toBe(1);

  // The backend hears of it when the sheet has long been closed.
  await turn('payments?confirmAfter=8000');
  await pay(page, '支付');
  await page.getByText('正在确认支付').waitFor();
  await rechargePanel(page).getByLabel('关闭').tap();
  await expect.poll(() => saw('支付确认中，到账后会通知您')).toBe(1);
  await expect.poll(() => saw('充值成功')).toBe(1);
  await balance(60);

  await turn('payments?confirmAfter=1500');
  await openRecharge();
  await pay(page, '支付');
  await page.getByText('正在确认支付').waitFor();
  await pay(page, '支付');
  await expect.poll(() => saw('充值成功')).toBe(3);
  await rechargePanel(page).waitFor({ state: 'detached' });
  await balance(180);
  expect(await Promise.all(['取消支付', '支付失败', '充值成功'].map(saw))).toEqual([1, 1, 3]);
});
