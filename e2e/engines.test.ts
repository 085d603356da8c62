// The same tour through the app with the engines of other phones: WebKit is in every iPhone.
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { expect } from 'vitest';
import { test } from './app';
import type { Engine } from './engines/engine';
import { openFirefox } from './engines/firefox';
import { handOn } from './engines/hand';
import { openWebKit } from './engines/webkit';
import { liveRoom } from './room';

/** Debian's build of WebKit has no file handles, which iPhones have: there, messages outlast the page. */
const UNKEPT =
  '本机暂时无法保存聊天记录，关闭页面后将会消失。请检查手机存储空间；若已在其他窗口打开，请使用那个窗口。';

/** Something was measured once more while it was drawn, which happens on slow machines. */
const HARMLESS = /ResizeObserver loop/;

test.for([
  ['WebKit', openWebKit, '13900000071', true],
  ['Firefox', openFirefox, '13900000072', false],
] as const)(
  'a tour with %s',
  async ([name, openPhone, number, lacksFileHandles], { servers, task, onTestFinished }) => {
    const phone = await openPhone();
    onTestFinished(async () => {
      if (task.result?.state === 'fail') await keepPhotograph(name, phone).catch(() => {});
      await phone.close();
    });
    const { ask, see, tap, type, write, choose } = handOn(phone);
    const expectPictures = () => expect.poll(() => ask(missingPictures)).toEqual([]);
    const expectPlaying = async () => {
      await expect.poll(() => ask(playedFor)).toBeGreaterThan(0);
      const before = await ask(playedFor);
      await expect.poll(() => ask(playedFor)).toBeGreaterThan(before);
    };

    await phone.open(servers.address);
    for (const tab of ['赛事', '好看', '首页']) {
      await tap(tab);
      await expectPictures();
    }
    await tap('消息');
    await write('输入手机号', number);
    await tap('获取手机验证码');
    await write('验证码', '1234');
    const readId = () => ask(() => JSON.parse(localStorage.getItem('sp:userId') ?? '""'));
    await expect.poll(readId).not.toBe('');
    await tap('我的');
    await expectPictures();

    // Now from what the phone has kept.
    await expect.poll(() => ask(() => navigator.serviceWorker.controller !== null)).toBe(true);
    await phone.open(servers.address);
    await tap('我的');
    await expectPictures();
    await tap('首页');
    const room = await liveRoom(servers.backendAddress, 'tabbed');
    // Other people's lines would push those out of sight that are looked for.
    await servers.turn('crowd?talks=false');
    await tap(room.name);
    await see('欢迎来到直播间');
    await expectPlaying();
    await tap('发一个弹幕~');
    await type('好球');
    await tap('发送');
    await see('好球');
    // On a slow machine the way back over the picture has gone by now.
    await ask(() => history.back());

    await servers.turn(`message?from=110001&userId=${await readId()}&body=${encodeURIComponent('在看吗')}`);
    await tap('消息');
    if (lacksFileHandles) await see(UNKEPT);
    await tap('在看吗');
    await tap('图片和视频');
    await choose('照片', 'app/public/icons/icon-192.png');
    await see('图片');
    await expectPictures();
    await write('说点什么~', '在看');
    await tap('发送');
    await see('在看');
    await tap('返回');

    await tap('好看');
    await tap('补时绝杀！云港海燕客场2:1带走三分');
    await write('说点什么~', '好文章');
    await tap('发送');
    const comments = () => ask(() => [...document.querySelectorAll('article')].map((row) => row.innerText));
    await expect.poll(comments).toContainEqual(expect.stringContaining('好文章'));
    await tap('返回');
    await tap('视频');
    await tap(/^播放/);
    await expectPlaying();
    expect((await phone.complaints()).filter((line) => !HARMLESS.test(line))).toEqual([]);
  },
);

test('what one composes stays in a search field, which WebKit empties before it takes the finished word', async ({
  servers,
  onTestFinished,
}) => {
  const phone = await openWebKit();
  onTestFinished(phone.close);
  const { ask, see, tap } = handOn(phone);
  const written = () => {
    const { activeElement: field } = document;
    return field instanceof HTMLInputElement ? field.value : 'nowhere';
  };
  await phone.open(servers.address);
  await tap('消息');
  await tap('+86');
  await tap('输入国家/地区');
  await expect.poll(() => ask(written)).toBe('');
  await phone.compose('新');
  await expect.poll(() => ask(written)).toBe('新');
  await phone.compose('西');
  await see('新西兰');
});

test('an iPhone that saves power plays a room as soon as one taps it', async ({
  servers,
  onTestFinished,
}) => {
  const phone = await openWebKit({ savesPower: true });
  onTestFinished(phone.close);
  const { ask, tap } = handOn(phone);
  await phone.open(servers.address);
  await tap((await liveRoom(servers.backendAddress, 'tabbed')).name);
  await tap('继续播放');
  await expect.poll(() => ask(playedFor)).toBeGreaterThan(0);
});

test('on iPhones, a stream that ended before its first picture is seen once it has one', async ({
  servers,
  onTestFinished,
}) => {
  const phone = await openWebKit();
  onTestFinished(phone.close);
  const { ask, tap } = handOn(phone);
  await phone.open(servers.address);
  await ask(() => {
    const { fetch } = window;
    const hasPicture = Date.now() + 10_000;
    window.fetch = async (...of) =>
      Date.now() < hasPicture && String(of[0]).includes('.flv') ? new Response('') : fetch(...of);
  });
  await tap((await liveRoom(servers.backendAddress, 'tabbed')).name);
  await expect.poll(() => ask(playedFor)).toBeGreaterThan(0);
});

/** Addresses of pictures in sight that aren't there. */
function missingPictures() {
  const inSight = [...document.images].filter((image) => {
    const { left, top, width, height } = image.getBoundingClientRect();
    return image.contains(document.elementFromPoint(left + width / 2, top + height / 2));
  });
  const isMissing = (image: HTMLImageElement) => !image.complete || image.naturalWidth === 0;
  // The app hides those of its own that didn't come.
  const lost = document.querySelectorAll<HTMLImageElement>('img[data-lost]');
  return [...inSight.filter(isMissing), ...lost].map(({ src }) => src);
}

const playedFor = () =>
  Math.max(
    0,
    ...[...document.querySelectorAll('video')].map(({ paused, currentTime }) => (paused ? 0 : currentTime)),
  );

async function keepPhotograph(name: string, phone: Engine) {
  const path = `node_modules/.cache/failed/${name}.png`;
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, await phone.photograph(), 'base64');
  console.error(`What the phone showed: ${path}`);
}
