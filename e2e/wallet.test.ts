// Somebody new earns, buys, stakes and spends. After each step the pages show what the backend has, and the
// records add up to it; also where a payment's answer is lost.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';
import { asPhone, tapToClose } from './phone';
import { openLine } from './phone_line';
import { enter, liveRoom } from './room';

const top = (page: Page) => page.locator('#app > [data-top]');
const button = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('navigation').getByText(name, { exact: true });
const back = (page: Page) => button(page, '返回').tap();

test('tasks, sign-in, diamonds, a stake and an exchange: every balance is right', async ({
  page,
  servers,
}) => {
  const { turn, address, backendAddress } = servers;
  await turn('crowd?talks=false');
  await page.goto('/');
  await tab(page, '我的').tap();
  await signIn(page, address, '13900000031');
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem('sp:userToken') ?? ''));
  const ask = async (path: string) =>
    (await fetch(`${backendAddress}/${path}`, { headers: { ...asPhone, authorization: token } })).json();

  /** The user centre shows these balances, the backend has them, and the silver record explains them. */
  async function owns(silver: number, gold: number) {
    await expect
      .poll(() => page.getByLabel('余额').innerText())
      .toMatch(new RegExp(`^${silver}\\s+${gold}$`));
    expect(await ask('user')).toMatchObject({ silver, gold });
    const records = await ask('detail/list?type=silverDetail&page=1&num=100&startTime=0&endTime=9999999999');
    expect(records.reduce((sum: number, { delta }: { delta: number }) => sum + delta, 0)).toBe(silver);
  }
  await owns(100, 0);

  // The day's sign-in: two quick taps.
  await button(page, '签到').tap();
  await button(page, '领取签到福利').dblclick();
  await button(page, '签到福利已领取').waitFor();
  await top(page).getByText('110', { exact: true }).waitFor();

  const task = (name: string) => top(page).getByRole('article').filter({ hasText: name });
  const follow = top(page).getByRole('button', { name: '关注', exact: true });
  await task('关注主播').getByRole('button', { name: '去完成' }).tap();
  for (const left of [9, 8]) {
    await follow.first().tap();
    await expect.poll(() => follow.count()).toBe(left);
  }
  await back(page);
  await owns(110, 0);

  await button(page, '充值').tap();
  const opened = page.waitForEvent('popup');
  await button(page, '确认支付').tap();
  const wechat = await opened;
  await tapToClose(wechat, wechat.getByRole('button', { name: '支付', exact: true }));
  await page.getByText('充值成功').waitFor();
  await back(page);
  await owns(110, 60);

  // A stake that wins, and a gift from it.
  const room = await liveRoom(backendAddress, 'tabbed');
  await tab(page, '首页').tap();
  await enter(page, room);
  await page.getByRole('tab', { name: '预言' }).tap();
  await turn(`room/prophesy?roomId=${room.id}&do=open&seconds=300`);
  const card = top(page).getByRole('article').first();
  await expect.poll(() => card.innerText()).toContain('00:04:');
  await card.getByRole('button').first().tap();
  await page.getByLabel('参与数量').tap();
  for (const digit of '20') await button(page, digit).tap();
  await button(page, '确认').tap();
  await button(page, '立即支持').tap();
  await page.getByText('支持成功！').waitFor();
  const [{ odds1 }] = (await ask(`prophesy?roomId=${room.id}`)).data;
  await turn(`room/prophesy?roomId=${room.id}&do=finish&answer=1`);
  const won = ((odds1 - 10) * 20) / 10;
  await page.getByRole('dialog', { name: '预言结果' }).waitFor();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: '聊天' }).tap();
  await button(page, '礼物').tap();
  await button(page, '爱心 10 钻石 热门').tap();
  await button(page, '赠送').tap();
  await page.getByText('送出 爱心*1', { exact: true }).waitFor();
  await page.getByLabel('关闭').last().tap();
  await page.getByRole('region', { name: '礼物' }).waitFor({ state: 'detached' });
  await page.goBack();
  await tab(page, '我的').tap();
  await owns(110, 50 + won);

  // A comment, and then all that waits.
  await button(page, '任务 2').tap();
  await task('发布评论').getByRole('button', { name: '去完成' }).tap();
  await page.getByRole('button', { name: /阅读/ }).first().tap();
  await top(page).getByPlaceholder('说点什么~').fill('说得好');
  await page.keyboard.press('Enter');
  // Among the comments: until it is taken, it stands in the field.
  await top(page).getByRole('article').getByText('说得好', { exact: true }).waitFor();
  await page.goBack();
  await tab(page, '我的').tap();
  await button(page, '任务 3').tap();
  for (const [name, reward] of [
    ['关注主播', 20],
    ['发布评论', 5],
    ['打赏', 20],
  ] as const) {
    await task(name).getByRole('button', { name: '领取', exact: true }).dblclick();
    await page.getByText(`积分 +${reward}`).waitFor();
    await page.getByText('领取成功').waitFor({ state: 'detached' });
  }
  await back(page);
  await owns(155, 50 + won);

  await button(page, '商城').tap();
  await top(page).getByText('加油喇叭').tap();
  await button(page, '立即兑换').tap();
  await button(page, '确认').tap();
  await page.getByText('兑换成功').waitFor();
  await top(page).getByRole('button', { name: '赚积分>' }).waitFor();
  await top(page).getByText('5', { exact: true }).waitFor();
  await back(page);
  await owns(5, 50 + won);
});

test('a gift and an exchange whose answers are lost, of somebody with many records: each is found, and paid once', async ({
  page,
  servers,
  complaints,
  onTestFinished,
}) => {
  complaints.areExpected = true;
  const { turn, backendAddress } = servers;
  const failure = page.getByText('您的网络异常，请重试');
  const line = await openLine(servers.address);
  onTestFinished(line.close);
  const lose = (request: string) => void line.loseAnswer(request).then(line.change);
  const owns = async () => {
    const authorization = await page.evaluate(() => JSON.parse(localStorage.getItem('sp:userToken') ?? ''));
    const user = await fetch(`${backendAddress}/user`, { headers: { ...asPhone, authorization } });
    const { gold, silver } = await user.json();
    return { gold, silver };
  };

  const room = await liveRoom(backendAddress, 'portrait');
  await page.goto(line.address);
  const id = await signIn(page, line.address, '13800000001');
  await turn(`balance?userId=${id}&gold=400&silver=400`);
  await enter(page, room);
  await button(page, '礼物').tap();
  await button(page, '鼓掌 5 钻石').tap();
  const gift = 'POST /api/user/reward';
  lose(gift);
  await button(page, '赠送').tap();
  await expect.poll(() => line.requests).toContain(gift);
  await page.getByLabel('赠送中').waitFor({ state: 'detached' });
  expect(await failure.count()).toBe(0);
  expect(await owns()).toEqual({ gold: 395, silver: 400 });

  await page.goto(line.address);
  await tab(page, '我的').tap();
  await button(page, '商城').tap();
  await top(page).getByText('加油喇叭').tap();
  await button(page, '立即兑换').tap();
  lose('POST /api/shop/exchange');
  await button(page, '确认').tap();
  await page.getByText('兑换成功').or(failure).waitFor();
  expect(await failure.count()).toBe(0);
  expect(await owns()).toEqual({ gold: 395, silver: 250 });
});

test('in another app’s browser, where WeChat takes the place of the page, one binds it and pays', async ({
  takePhone,
  servers,
}) => {
  const page = await takePhone({
    userAgent: 'Mozilla/5.0 (Linux; Android 13; V2157A; wv) Mobile Safari/537.36',
  });
  await page.goto('/');
  await signIn(page, servers.address, '13900000032');
  await tab(page, '我的').tap();
  await button(page, '充值').tap();
  await button(page, '确认支付').tap();
  await page.getByRole('button', { name: '支付', exact: true }).tap();
  await page.getByText('充值成功').waitFor();

  await tab(page, '我的').tap();
  await top(page).getByRole('button', { name: /^球迷/ }).tap();
  await page.getByText('绑定微信').tap();
  await page.getByRole('button', { name: '允许' }).tap();
  await page.getByText('绑定成功').waitFor();
});
