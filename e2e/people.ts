// People who use the app in browser tests.
import type { Page } from 'playwright-core';
import { asPhone } from './phone';

/** Signs somebody new in on that phone, also while the app is open on it. */
export async function signIn(page: Page, address: string, phone: string): Promise<string> {
  const post = (path: string, body: object) =>
    fetch(`${address}/api/${path}`, {
      method: 'POST',
      headers: { ...asPhone, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
  await post('sms', { phone });
  const { token, data } = await (await post('user/login', { phone, code: '1234' })).json();
  // What one tab stores, the others hear of.
  const tab = await page.context().newPage();
  await tab.goto(`${address}/manifest.webmanifest`);
  await tab.evaluate(
    ([user, userToken]) => {
      localStorage.setItem('sp:userToken', JSON.stringify(userToken));
      localStorage.setItem('sp:userinfo', JSON.stringify({ ...user, token: userToken }));
      localStorage.setItem('sp:userId', JSON.stringify(user.id));
    },
    [data, token],
  );
  await tab.close();
  return data.id;
}

/** As if the user had signed out in another tab. */
export async function signOut(page: Page, address: string): Promise<void> {
  const tab = await page.context().newPage();
  await tab.goto(`${address}/manifest.webmanifest`);
  await tab.evaluate(() => {
    for (const key of ['userToken', 'userinfo', 'userId']) localStorage.removeItem(`sp:${key}`);
  });
  await tab.close();
}

/** From the home page of an anchor, up to the button that goes on the air. */
export async function setUpBroadcast(anchor: Page): Promise<void> {
  await anchor.getByText('我的', { exact: true }).tap();
  await anchor.getByText('我要开播').tap();
  // A room needs a cover first.
  const cover = anchor.getByRole('button', { name: '更换封面' });
  await cover.tap();
  const pictures = anchor.waitForEvent('filechooser');
  await anchor.getByText('相册').tap();
  await (await pictures).setFiles('app/public/assets/images/gold/cover.jpg');
  await anchor.getByText('完成').tap();
  await cover.locator('img').waitFor();
}
