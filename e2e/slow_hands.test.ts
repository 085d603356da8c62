// Somebody is in the middle of something, and the world goes on.
import { expect } from 'vitest';
import { test } from './app';
import { hold } from './finger';
import { signIn } from './people';

test('a chat of the list is touched while another one moves up, and opens', async ({ page, servers }) => {
  await page.goto('/');
  await page.getByRole('navigation').waitFor();
  const me = await signIn(page, servers.address, '13900000061');
  const write = (from: string, body: string) =>
    servers.turn(`message?from=${from}&userId=${me}&body=${encodeURIComponent(body)}&count=1`);
  await page.getByRole('navigation').getByText('消息').tap();
  await write('110001', '开球了吗');
  await write('110002', '马上');
  const top = page
    .getByRole('button')
    .filter({ has: page.locator('time') })
    .first();
  const touched = top.filter({ hasText: '马上' });
  await touched.waitFor();
  await hold(touched, top.filter({ hasText: '快来' }), () => write('110001', '快来'));
  const log = page.getByRole('log');
  await log.getByText('马上').waitFor();
  expect(await log.getByText('快来').count()).toBe(0);
});
