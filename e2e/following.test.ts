// Somebody who is followed in one place is followed in all.
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';
import { depth } from './phone';
import { liveRoom } from './room';

test('an anchor followed on the card is followed in the room, at home and in lists', async ({
  page,
  servers,
}) => {
  const portrait = await liveRoom(servers.backendAddress, 'portrait');
  await page.goto('/');
  await page.getByRole('navigation').getByText('首页').waitFor();
  await signIn(page, servers.address, '13900000021');

  // The list below stays open all the while.
  await page.getByRole('button', { name: '搜索' }).tap();
  await page.getByRole('searchbox').or(page.locator('input')).first().fill(portrait.username);
  await page.keyboard.press('Enter');
  await page.getByRole('tab', { name: /^用户/ }).tap();
  const row = page.locator('div:has(> button)', { hasText: portrait.username }).last();
  await row.getByRole('button', { name: '关注', exact: true }).waitFor();
  await row.getByRole('button').first().tap();
  await page.getByRole('button', { name: '直播中', exact: true }).tap();
  await page.getByText('欢迎来到直播间').waitFor();
  await page.getByRole('button', { name: '主播', exact: true }).tap();
  const card = page.getByRole('region', { name: '主播名片' });
  await card.getByRole('button', { name: '+关注' }).tap();
  await card.getByRole('button', { name: '取消关注' }).waitFor();

  await card.getByRole('button', { name: '个人主页' }).tap();
  await page.getByRole('contentinfo').getByRole('button', { name: '已关注' }).waitFor();
  // Tabs, search, home page, room, home page; the card leaves by itself.
  await expect.poll(() => depth(page)).toBe(5);
  for (const left of [4, 3, 2]) {
    await page.goBack();
    await expect.poll(() => depth(page)).toBe(left);
  }
  await expect.poll(() => row.getByRole('button', { name: '已关注' }).isVisible()).toBe(true);
});
