// A camera that looks at a clock: tells new pictures from those that a media server shows again.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { openBrowser } from './phone';

/** It begins anew after so many seconds. */
const ROUND = 256;
/** The number of the second in eight bars, black for 0 and white for 1, the least first. */
const BARS = "geq=lum='255*mod(floor(N/8/pow(2,floor(Y/8))),2)'";

export async function openBrowserWithClock() {
  const folder = await mkdtemp(join(tmpdir(), 'clock-'));
  const file = join(folder, 'clock.y4m');
  const picture = `color=s=64x64:r=8:d=${ROUND},format=gray,${BARS},format=yuv420p`;
  await once(spawn('ffmpeg', ['-loglevel', 'fatal', '-f', 'lavfi', '-i', picture, file]), 'exit');
  const browser = await openBrowser(file);
  return {
    browser,
    close: async () => {
      await browser.close();
      await rm(folder, { recursive: true });
    },
  };
}

/** The second that the page's video shows: the anchor's own, or what viewers have of it. */
export const clockOn = (page: Page): Promise<number> =>
  page.locator('video').evaluate((video: HTMLVideoElement) => {
    const pen = new OffscreenCanvas(8, 8).getContext('2d')!;
    pen.drawImage(video, 0, 0, 8, 8);
    const { data } = pen.getImageData(4, 0, 1, 8);
    return [0, 1, 2, 3, 4, 5, 6, 7].reduce((sum, bar) => sum + (data[4 * bar] > 127 ? 2 ** bar : 0), 0);
  });

/** How many seconds the viewer's picture is older than `second`; negative if it is newer. */
export const secondsBehind = async (viewer: Page, second: number): Promise<number> => {
  const behind = (second - (await clockOn(viewer)) + ROUND) % ROUND;
  return behind < ROUND / 2 ? behind : behind - ROUND;
};
