// Two people stake against each other on a room's prediction.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';
import { enter, liveRoom } from './room';

test('from the first stake to the payout, to the coin', async ({ page: ann, takePhone, servers }) => {
  const { turn, backendAddress, address } = servers;
  await turn('crowd?talks=false');
  const room = await liveRoom(backendAddress, 'tabbed');
  const bob = await takePhone();
  const people = [
    { page: ann, option: 1, stake: 100, id: await begin(ann, '13900000021') },
    { page: bob, option: 2, stake: 250, id: await begin(bob, '13900000022') },
  ];

  async function begin(page: Page, number: string) {
    await page.goto('/');
    const id = await signIn(page, address, number);
    await turn(`balance?userId=${id}&gold=1000`);
    await enter(page, room);
    await page.getByRole('tab', { name: '预言' }).tap();
    return id;
  }
  const newest = async () =>
    (await (await fetch(`${backendAddress}/prophesy?roomId=${room.id}`)).json()).data[0];
  const card = (page: Page) => page.getByRole('article').first();

  await turn(`room/prophesy?roomId=${room.id}&do=open&seconds=300`);
  const before = await newest();
  for (const { page, option, stake } of people) {
    await expect.poll(() => card(page).innerText()).toContain('00:04:');
    await card(page)
      .getByRole('button')
      .nth(option - 1)
      .tap();
    await page.getByLabel('参与数量').tap();
    for (const digit of String(stake)) await page.getByRole('button', { name: digit, exact: true }).tap();
    await page.getByRole('button', { name: '确认' }).tap();
    await page.getByRole('button', { name: '立即支持' }).tap();
    await page.getByText('支持成功！').waitFor();
    await expect.poll(() => card(page).innerText()).toContain(`已投${stake}`);
  }
  for (const { page } of people) {
    await expect.poll(() => card(page).innerText()).toContain(String(before.wager1 + 100));
    await expect.poll(() => card(page).innerText()).toContain(String(before.wager2 + 250));
  }

  await turn(`room/prophesy?roomId=${room.id}&do=finish&answer=2`);
  const won = ((before.odds2 - 10) * 250) / 10;
  await bob.getByRole('dialog', { name: '预言结果' }).getByText(`+${won}`).waitFor();
  await ann.getByRole('dialog', { name: '预言结果' }).waitFor();
  expect(await ann.getByRole('dialog').innerText()).not.toContain('+');
  // They go by themselves.
  for (const { page } of people) await page.getByRole('dialog').waitFor({ state: 'detached' });
  // Also for whoever had chosen the other option.
  await ann.getByRole('button', { name: '我的预言' }).tap();
  const stakes = ann.getByRole('dialog', { name: '我的预言' });
  await stakes.getByText(`结果： ${before.option2}`, { exact: true }).waitFor();
  await stakes.getByLabel('关闭').tap();
  await expect.poll(() => card(ann).innerText()).toContain('很遗憾');
  await expect.poll(() => card(bob).innerText()).toContain(`赢得${won}`);

  // What the next sheet offers to stake is what the backend has booked.
  await turn(`room/prophesy?roomId=${room.id}&do=open&seconds=300`);
  for (const [place, balance] of [900, 1000 + won].entries()) {
    const { page } = people[place];
    await expect.poll(() => card(page).innerText()).toContain('00:04:');
    await card(page).getByRole('button').first().tap();
    await page.getByText(`余额 ${balance}`, { exact: true }).waitFor();
  }
});
