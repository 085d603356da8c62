// What the camera of an anchor's phone sees in browser tests.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { openBrowser } from './phone';

/** Looks the better, the more bits it gets. */
export const openBrowserWithNoise = () =>
  openBrowserThatSees('testsrc2=s=640x360:r=8,noise=alls=12:allf=t -t 2 -q:v 5', 'mjpeg');

/** A clock begins anew after so many seconds. */
const ROUND = 256;
/** The number of the second in eight bars, black for 0 and white for 1, the least first. */
const BARS = "geq=lum='255*mod(floor(N/8/pow(2,floor(Y/8))),2)'";

/** Tells new pictures from those that a media server shows again. */
export const openBrowserWithClock = () =>
  openBrowserThatSees(`color=s=64x64:r=8:d=${ROUND},format=gray,${BARS},format=yuv420p`, 'y4m');

/** The second that the page's video shows: the anchor's own, or what viewers have of it. NaN without a picture. */
export const clockOn = (page: Page): Promise<number> =>
  page.locator('video').evaluate((video: HTMLVideoElement) => {
    const pen = new OffscreenCanvas(8, 8).getContext('2d')!;
    pen.drawImage(video, 0, 0, 8, 8);
    const { data } = pen.getImageData(4, 0, 1, 8);
    if (data[3] === 0) return NaN;
    return [0, 1, 2, 3, 4, 5, 6, 7].reduce((sum, bar) => sum + (data[4 * bar] > 127 ? 2 ** bar : 0), 0);
  });

/** How many seconds the page's picture is older than `second`; negative if it is newer. */
export async function secondsBehind(page: Page, second: number): Promise<number> {
  const behind = (second - (await clockOn(page)) + ROUND) % ROUND;
  return behind < ROUND / 2 ? behind : behind - ROUND;
}

/** What ffmpeg draws, again and again. */
async function openBrowserThatSees(picture: string, kind: 'mjpeg' | 'y4m'): Promise<Browser> {
  const folder = await mkdtemp(join(tmpdir(), 'camera-'));
  const file = join(folder, `picture.${kind}`);
  await once(spawn('ffmpeg', `-loglevel fatal -f lavfi -i ${picture} ${file}`.split(' ')), 'exit');
  const browser = await openBrowser(file);
  return browser.once('disconnected', () => rmSync(folder, { recursive: true }));
}
