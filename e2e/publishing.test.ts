// A clip goes from one phone's camera to another phone's screen.
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { signIn } from './people';

async function openClips(page: Page) {
  await page.getByRole('navigation').getByText('好看').tap();
  await page.getByRole('tab', { name: '即刻' }).tap();
}

async function choose(page: Page, hint: string, option: string) {
  await page.getByText(hint).tap();
  await page.getByRole('dialog').getByText(option, { exact: true }).tap();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

test('a clip is recorded, given a cover, published and reviewed; then another phone plays it', async ({
  takePhone,
  servers,
}) => {
  const author = await takePhone({ permissions: ['camera', 'microphone'] });
  await author.goto('/');
  await author.getByRole('navigation').waitFor();
  await signIn(author, servers.address, '13900000061');
  await openClips(author);

  await author.getByRole('button', { name: '发布视频' }).tap();
  await author.getByRole('button', { name: '开始录制' }).tap();
  await author.getByText('2s/00:15').waitFor();
  await author.getByRole('button', { name: '停止录制' }).tap();
  await author.getByRole('button', { name: '下一步' }).tap();

  await author.getByRole('button', { name: '封面 修改封面' }).tap();
  await author.getByRole('button', { name: '第0秒' }).waitFor();
  await author.getByRole('button', { name: '确认保存' }).tap();
  await author.getByPlaceholder('视频标题').fill('第一次进球');
  await choose(author, '选择视频类型', '足球');
  await choose(author, '选择视频属性', '原创');
  await author.getByRole('button', { name: '确认发布' }).tap();
  await author.getByText('上传成功！审核通过后将在视频列表显示~').waitFor();

  await author.getByRole('navigation').getByText('我的').tap();
  await author.getByRole('button', { name: '我的创作' }).tap();
  await author.getByRole('button', { name: /^待审核.*第一次进球/ }).waitFor();
  await servers.turn('review?do=approve');

  const viewer = await takePhone();
  await viewer.goto('/');
  await openClips(viewer);
  await viewer.getByText('第一次进球').tap();
  const isPlaying = () =>
    viewer.evaluate(() =>
      [...document.querySelectorAll('video')].some(({ currentTime }) => currentTime > 0.5),
    );
  await expect.poll(isPlaying).toBe(true);
});
