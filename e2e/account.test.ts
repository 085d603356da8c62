// Signing in: by code, by password, with WeChat, and after a forgotten password.
import { createHash } from 'node:crypto';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test as base } from './app';
import { tapToClose } from './phone';
import { liveRoom } from './room';

/**
 * The backend keeps a test account's password as this hash, so the hash has to stay out of sight
 * just as the password does.
 */
const md5 = (text: string) => createHash('md5').update(text).digest('hex');
/**
 * The word boundaries keep longer numbers that happen to contain 1234 from counting, which is why
 * "ball1234" needs an entry of its own. "new pass" stands without its final space, so that a
 * trimmed copy is found too, while the hash is of the text with the space.
 */
const SECRETS = new RegExp(`ball1234|new pass|${md5('ball1234')}|${md5('new pass ')}|\\b1234\\b`);

/** Neither addresses, nor the log, nor what is kept may hold a password or code. */
const test = base.extend('phone', async ({ page }, { onCleanup }) => {
  const seen: string[] = [];
  // Both listeners stand before the first `goto`, so that the start is heard as well. Of a request
  // just the address is kept: its body may carry the password.
  page.on('request', (request) => seen.push(request.url()));
  page.on('console', (line) => seen.push(line.text()));
  // Fixtures are cleaned up in reverse order, so this runs while the page is still open and its
  // storage can be read.
  onCleanup(async () => {
    seen.push(JSON.stringify(await page.evaluate(() => ({ ...localStorage }))));
    expect(seen.filter((text) => SECRETS.test(text))).toEqual([]);
  });
  await page.goto('/');
  return page;
});

/** The page on top, not those below or those that leave. */
const top = (page: Page) => page.locator('#app > [data-top]');
/**
 * Without `exact`, "登录" would also match "注册/登录" and "微信登录".
 */
const tap = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).tap();
const typePhone = (page: Page, phone: string) => top(page).getByPlaceholder('输入手机号').fill(phone);
const openMine = (page: Page) => page.getByRole('navigation').getByText('我的').tap();

async function openSignIn(page: Page) {
  await openMine(page);
  await tap(page, '注册/登录');
}

/**
 * The default is the code that the backend accepts. When signing in, nothing is tapped afterwards:
 * a code that is filled in gets sent by itself.
 */
async function typeCode(page: Page, code = '1234') {
  await top(page).getByLabel('验证码').fill(code);
}

async function signInByPassword(page: Page, phone: string, password: string) {
  await typePhone(page, phone);
  await page.getByPlaceholder('输入密码').fill(password);
  await tap(page, '登录');
}

test('by code, in the middle of something: back where one was', async ({ phone, servers, complaints }) => {
  // The codes that the backend refuses.
  complaints.areExpected = true;
  const room = await liveRoom(servers.backendAddress, 'portrait');
  await phone.getByText(room.name).first().tap();
  await tap(phone, '礼物');
  await typePhone(phone, '13900001111');
  await tap(phone, '获取手机验证码');
  await typeCode(phone, '9999');
  await phone.getByText('验证码有误！').waitFor();
  await typeCode(phone, '0000');
  await phone.getByText('验证码失效！').waitFor();
  // The field empties itself after a refusal. Typing before that could lose the next code.
  await expect.poll(() => phone.getByLabel('验证码').inputValue()).toBe('');
  await typeCode(phone);
  await phone.getByText('登录成功').waitFor();
  await phone.getByPlaceholder('输入手机号').waitFor({ state: 'detached' });
  await tap(phone, '礼物');
  await phone.getByRole('heading', { name: '注册/登录' }).waitFor({ state: 'detached' });
  // One video means that the room under the sign-in page was neither closed nor opened a second
  // time.
  expect(await phone.locator('video').count()).toBe(1);
});

test('by password, after another was forgotten', async ({ phone, complaints }) => {
  complaints.areExpected = true;
  await openSignIn(phone);
  await tap(phone, '账号密码登录');
  // The password is right, so the refusal comes from the account being frozen.
  await signInByPassword(phone, '13800000009', 'ball1234');
  await phone.getByText('您的账号已被冻结').waitFor();
  expect(await phone.getByPlaceholder('输入密码').inputValue()).toBe('ball1234');
  // Nobody types so fast that Enter could still be meant for what has just closed.
  await phone.getByText('您的账号已被冻结').waitFor({ state: 'detached' });
  await typePhone(phone, '13800000002');
  await phone.getByPlaceholder('输入密码').fill('a wrong one');
  await phone.keyboard.press('Enter');
  await phone.getByText('账号不存在或者密码错误').waitFor();

  await tap(phone, '忘记密码？');
  await typePhone(phone, '13800000002');
  await tap(phone, '获取手机验证码');
  await typeCode(phone);
  // The space at the end is part of the password: were it trimmed here but not at the sign-in
  // below, that sign-in would be refused. The account keeps this password for the tests that
  // follow, as the servers last for the whole file.
  await phone.getByPlaceholder('输入新密码~').fill('new pass ');
  await tap(phone, '保存修改');
  await phone.getByText('重置密码成功').waitFor();
  // The page for the new password has a phone field too. A single one left means that this page is
  // gone and the sign-in is on top again.
  await expect.poll(() => phone.getByPlaceholder('输入手机号').count()).toBe(1);
  expect(await phone.getByPlaceholder('输入密码').inputValue()).toBe('');
  await signInByPassword(phone, '13800000002', 'new pass ');
  await phone.getByText('熬夜阿星').waitFor();
  await phone.getByPlaceholder('输入手机号').waitFor({ state: 'detached' });
});

test('with WeChat: refused, then for the first time, then at once', async ({ phone }) => {
  const answerWechat = async (answer: string) => {
    // Waiting starts before the tap, or a popup that opens at once would be missed.
    const opened = phone.waitForEvent('popup');
    await tap(phone, '微信登录');
    const wechat = await opened;
    await wechat.getByRole('button', { name: answer }).waitFor();
    // Something else is read meanwhile, and stays open.
    await tap(phone, '《服务协议》');
    await tapToClose(wechat, wechat.getByRole('button', { name: answer }));
  };
  await openSignIn(phone);
  await answerWechat('拒绝');
  await phone.getByText('用户拒绝授权').waitFor();
  // Closes the agreement that was opened meanwhile; `tap` looks for "微信登录" on the top page alone.
  await tap(phone, '返回');

  await answerWechat('允许');
  await phone.getByRole('heading', { name: '绑定手机号' }).waitFor();
  await typePhone(phone, '13900002222');
  await tap(phone, '获取手机验证码');
  await typeCode(phone);
  await phone.getByText('绑定成功').waitFor();
  await phone.getByRole('heading', { name: '用户协议' }).waitFor();
  await tap(phone, '返回');
  await phone.getByText('球迷').waitFor();

  await tap(phone, '设置');
  await tap(phone, '退出登录');
  await tap(phone, '确认');
  await tap(phone, '注册/登录');
  // The first consent bound a phone number, so this time none is asked for.
  await answerWechat('允许');
  await phone.getByText('登录成功').waitFor();
  await tap(phone, '返回');
  await phone.getByText('球迷').waitFor();
});
