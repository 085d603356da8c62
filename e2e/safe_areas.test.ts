// Phones with a notch and a bar at their lower edge, which takes the touches there for itself.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { giveKeyboard } from './keyboard';
import { signIn } from './people';
import { enter, liveRoom, tapControl } from './room';

const UPRIGHT = { width: 390, height: 844, insets: { top: 47, bottom: 34 } };
const ON_ITS_SIDE = { width: 844, height: 390, insets: { left: 47, right: 47, bottom: 21 } };
type Hold = typeof UPRIGHT | typeof ON_ITS_SIDE;

/** The answer turns the phone. */
async function takeInHand(page: Page) {
  const tools = await page.context().newCDPSession(page);
  return async ({ width, height, insets }: Hold) => {
    await page.setViewportSize({ width, height });
    await tools.send('Emulation.setSafeAreaInsetsOverride', { insets });
  };
}

/** Names what can be touched below the line at which the lower bar begins, with everything scrolled to its end. */
function lostTouches(page: Page, { height, insets }: Hold) {
  return page.locator('[data-top]').evaluate((top, line) => {
    for (const each of top.querySelectorAll('*')) each.scrollTop = each.scrollHeight;
    const touched = [...top.querySelectorAll('button, a, [role=slider]')].filter((each) => {
      const { left, width, top: upper, bottom } = each.getBoundingClientRect();
      const there = document.elementFromPoint(left + width / 2, Math.max(line, upper) + 2);
      return bottom > line + 1 && each.contains(there);
    });
    return touched.map((each) => each.ariaLabel ?? each.textContent);
  }, height - insets.bottom);
}

test('nothing that one touches lies under the bar at the lower edge', async ({ page, servers }) => {
  const hold = await takeInHand(page);
  const tab = (name: string) => page.getByRole('navigation').getByText(name, { exact: true });
  await hold(UPRIGHT);
  await page.goto('/');
  await signIn(page, servers.address, '13900000095');

  await tab('好看').tap();
  await page.getByRole('tab', { name: '视频' }).tap();
  await page.getByLabel('全屏').first().tap();
  await page.locator('[data-top] [role=slider]').first().waitFor();
  expect.soft(await lostTouches(page, UPRIGHT)).toEqual([]);
  await page.goBack();

  await tab('我的').tap();
  await page.getByText('商城', { exact: true }).tap();
  await page.getByText('助威围巾').waitFor();
  expect.soft(await lostTouches(page, UPRIGHT)).toEqual([]);
  await page.goBack();

  await tab('首页').tap();
  await enter(page, await liveRoom(servers.backendAddress, 'tabbed'));
  await tapControl(page, '全屏');
  await hold(ON_ITS_SIDE);
  await tapControl(page, '礼物');
  await page.getByRole('button', { name: '赠送' }).waitFor();
  expect.soft(await lostTouches(page, ON_ITS_SIDE)).toEqual([]);
});

test.for([
  ['covers the page', 0],
  ['pushes the page up', 300],
] as const)('a row to write in stands on a keyboard that %s', async ([, offsetTop], { page, servers }) => {
  const hold = await takeInHand(page);
  await hold(UPRIGHT);
  const setKeyboard = await giveKeyboard(page);
  await page.goto('/');
  await signIn(page, servers.address, '13900000096');

  const expectOnKeyboard = async () => {
    await setKeyboard(300, offsetTop);
    const keyboard = UPRIGHT.height - 300 + offsetTop;
    const send = page.locator('[data-top]').getByRole('button', { name: '发送' });
    const gap = async () => {
      const { y, height } = (await send.boundingBox())!;
      return keyboard - y - height;
    };
    await expect.poll(gap).toSatisfy((wide) => wide >= 0 && wide < 15);
  };

  await enter(page, await liveRoom(servers.backendAddress, 'tabbed'));
  await page.getByText('发一个弹幕~').tap();
  await expectOnKeyboard();
  await page.goto('/');
  await page.getByRole('navigation').getByText('好看', { exact: true }).tap();
  await page.getByRole('tab', { name: '视频' }).tap();
  await page.getByLabel('评论').first().tap();
  await page.getByPlaceholder('说点什么~').tap();
  await expectOnKeyboard();
});
