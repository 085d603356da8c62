// The browser's own Back button, which skips what a page adds to the history without a touch.
import { expect, onTestFinished } from 'vitest';
import { phone, test } from './app';
import { depth, openBrowserWithBackButton } from './phone';

/**
 * Gives the history an entry before the app, so that there is somewhere to leave to.
 */
const BEFORE = 'data:text/html,before';

test('pressed as often as pages are open, it closes them one by one, and asks before it leaves', async ({
  servers,
}) => {
  const { context, pressBack, close } = await openBrowserWithBackButton({
    ...phone,
    baseURL: servers.address,
  });
  onTestFinished(close);
  const [page] = context.pages();
  const warning = page.getByText('再按一次退出应用');
  await page.goto(BEFORE);
  await page.goto('/');

  // Opened and closed without Back.
  await page.getByRole('button', { name: '更多>>' }).first().tap();
  await page.getByRole('button', { name: '返回' }).tap();
  await expect.poll(() => depth(page)).toBe(1);

  // The second round shows that after a warning one can go on as before, and is warned again.
  for (const round of ['first', 'second']) {
    await page.getByRole('img', { name: '直播中' }).first().tap();
    await page.getByText('发一个弹幕~').tap();
    // Three deep: home, the room, and the field for writing. Two presses lead back to home, and
    // the third brings the warning.
    await expect.poll(() => depth(page)).toBe(3);
    for (const left of [2, 1]) {
      await pressBack();
      await expect.poll(() => depth(page)).toBe(left);
    }
    await pressBack();
    await warning.waitFor();
    expect(page.url(), round).toBe(`${servers.address}/`);
  }
  // Follows the second round's warning directly, with nothing opened in between, so this press
  // does leave.
  await pressBack();
  await expect.poll(() => page.url()).toBe(BEFORE);
});
