import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { drag } from './finger';
import { signIn } from './people';

const row = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });
const article = (page: Page, title: string) =>
  page.getByRole('button').filter({ has: page.getByAltText('阅读'), hasText: title });

async function openArticle(page: Page, title: string) {
  await page.goto('/');
  await page.getByRole('button', { name: '好看' }).tap();
  await article(page, title).first().tap();
  await page.getByText('文章评论').waitFor({ state: 'attached' });
}

/** As a pull does, and back to the comments: only those near sight are drawn. */
async function refresh(page: Page) {
  await page.getByRole('button', { name: '刷新' }).last().press('Enter');
  await page.getByText('没有更多的内容了').last().scrollIntoViewIfNeeded();
}

test('two people talk under one article', async ({ page: ann, takePhone, servers, complaints }) => {
  complaints.areExpected = true;
  const bob = await takePhone();
  const title = '补时绝杀';
  await Promise.all([openArticle(ann, title), openArticle(bob, title)]);
  await signIn(ann, servers.address, '13800000001');
  await signIn(bob, servers.address, '13800000002');

  await ann.getByPlaceholder('说点什么~').fill('这球我看了八遍');
  await servers.turn('spoil?path=comment&status=400&message=稍后再试');
  await ann.getByRole('button', { name: '发送' }).tap();
  await ann.getByText('稍后再试').waitFor();
  await ann.getByRole('button', { name: '发送' }).tap();
  await row(ann, '这球我看了八遍').waitFor();
  await ann.getByText('文章评论 5').waitFor();

  await refresh(bob);
  await row(bob, '这球我看了八遍').getByText('这球我看了八遍').tap();
  await bob.getByPlaceholder('回复 看台小张：').fill('我也是');
  await bob.goBack();
  await row(bob, '这球我看了八遍').getByText('这球我看了八遍').tap();
  expect(await bob.getByPlaceholder('回复 看台小张：').inputValue()).toBe('我也是');
  await bob.getByRole('button', { name: '发送' }).last().tap();
  await row(bob, '这球我看了八遍').getByRole('button', { name: '我也是' }).tap();
  await bob.getByText('共1条回复').waitFor();
  await row(bob, '这球我看了八遍').last().getByRole('button', { name: '点赞' }).tap();
  await bob.getByRole('button', { name: '点赞', pressed: true }).last().waitFor();
  await bob.getByRole('button', { name: '返回' }).last().tap();

  await refresh(ann);
  for (const page of [ann, bob]) {
    const comment = row(page, '这球我看了八遍');
    await comment.getByText('熬夜阿星 回复 看台小张').waitFor();
    // The page of replies may still be closing.
    await expect.poll(() => comment.getByRole('button', { name: '点赞' }).allTextContents()).toEqual(['1']);
    await page.getByText('文章评论 5').waitFor({ state: 'attached' });
  }
  const like = row(bob, '这球我看了八遍').getByRole('button', { name: '点赞' });
  await like.tap();
  await expect.poll(() => like.textContent()).toBe('0');
});

test('a comment that is answered late leaves alone who writes, reads or replies by then', async ({
  page,
  servers,
}) => {
  await openArticle(page, '补时绝杀');
  await signIn(page, servers.address, '13800000003');
  const field = page.getByPlaceholder('说点什么~');
  const top = () => page.getByText('特别声明').evaluate((line) => line.getBoundingClientRect().top);
  async function sendSlowly(text: string) {
    await servers.turn('spoil?path=comment&method=POST&delay=2000');
    await field.fill(text);
    await page.getByRole('button', { name: '发送' }).tap();
  }
  const isPosted = () => expect.poll(() => field.inputValue()).toBe('');

  await sendSlowly('先说一句');
  await page.keyboard.type('，再说');
  await row(page, '先说一句').waitFor();
  await page.keyboard.type('一句');
  expect(await field.inputValue()).toBe('先说一句，再说一句');

  await sendSlowly('我再看看');
  await page.touchscreen.tap(180, 100);
  await drag(page, [180, 200], [0, 300], () => page.waitForTimeout(200));
  const before = await top();
  await isPosted();
  await page.waitForTimeout(300);
  expect(await top()).toBe(before);

  await page.getByText('文章评论').scrollIntoViewIfNeeded();
  await sendSlowly('还有');
  await page.touchscreen.tap(180, 100);
  await row(page, '先说一句').getByText('先说一句').tap();
  await page.keyboard.type('我');
  await isPosted();
  await page.keyboard.type('也是');
  expect(await page.getByPlaceholder(/^回复/).inputValue()).toBe('我也是');
});

test('nothing in an article runs, or pushes the page sideways; its pictures hear of no page', async ({
  page,
  servers,
  complaints,
}) => {
  complaints.areExpected = true;
  const cells = Array.from({ length: 40 }, (_, column) => `<td>第${column}列</td>`).join('');
  const content =
    '<p>正文<img src="x" onerror="document.title = 1"></p><script>document.title = 2</script>' +
    '<img src="https://pictures.test/a.png">' +
    `<table><tr>${cells}</tr></table><p>${'x'.repeat(300)}</p><pre>${'x'.repeat(300)}</pre><p><a href="https://elsewhere.test/">外站</a></p>`;
  await fetch(`${servers.backendAddress}/switch/article`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ id: '400002', content }),
  });
  const name = (await page.goto('/').then(() => page.title())) ?? '';
  const picture = page.waitForRequest('https://pictures.test/a.png');
  await openArticle(page, '加时大战');
  await page.getByText('正文').waitFor();
  expect((await (await picture).allHeaders()).referer).toBeFalsy();
  const text = page.locator('.html-text').last();
  expect(await text.evaluate((each) => each.scrollWidth - each.clientWidth)).toBe(0);
  await page.getByRole('link', { name: '外站' }).tap();
  await page.getByRole('button', { name: '在浏览器中打开' }).waitFor();
  expect(await page.title()).toBe(name);
});
