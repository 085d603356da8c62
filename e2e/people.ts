// People who use the app in browser tests.
import type { Page } from 'playwright-core';
import { asPhone } from './phone';

/** Somebody new, and what the app keeps of them while they are signed in. */
export async function newUser(address: string, phone: string) {
  const post = (path: string, body: object) =>
    fetch(`${address}/api/${path}`, {
      method: 'POST',
      headers: { ...asPhone, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
  await post('sms', { phone });
  const { token, data } = await (await post('user/login', { phone, code: '1234' })).json();
  const id: string = data.id;
  const kept = {
    'sp:userToken': JSON.stringify(token),
    'sp:userinfo': JSON.stringify({ ...data, token }),
    'sp:userId': JSON.stringify(id),
  };
  return { id, kept };
}

/** Signs somebody new in on that phone, also while the app is open on it. */
export async function signIn(page: Page, address: string, phone: string): Promise<string> {
  const { id, kept } = await newUser(address, phone);
  // What one tab stores, the others hear of.
  const tab = await page.context().newPage();
  await tab.goto(`${address}/manifest.webmanifest`);
  await tab.evaluate((entries) => void Object.assign(localStorage, entries), kept);
  await tab.close();
  return id;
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
