// The phone on which the app is tried.
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type BrowserContextOptions, type Locator, type Page, type Request } from 'playwright-core';

export const phone: BrowserContextOptions = {
  viewport: { width: 375, height: 667 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
};

/** Some backends answer nobody else. */
export const asPhone = { 'User-Agent': 'Android' };

export const executablePath = process.env.CHROMIUM ?? '/usr/bin/chromium';

const ARGS = [
  '--autoplay-policy=no-user-gesture-required',
  // Drawing the camera's picture without a graphics card takes a processor's whole time at full rate.
  '--use-fake-device-for-media-stream=fps=8',
];

/** Its camera shows that file again and again, or else a pattern that needs next to no bits. */
export function openBrowser(camera?: string) {
  const args = camera ? [...ARGS, `--use-file-for-fake-video-capture=${camera}`] : ARGS;
  return chromium.launch({ executablePath, args });
}

/** A browser whose processes can all be stopped, as a phone does that sleeps. */
export async function openBrowserThatSleeps() {
  const server = await chromium.launchServer({ executablePath, args: ARGS });
  // Its processes are a group of their own, which has the number of the first.
  const tellAll = (signal: NodeJS.Signals) => process.kill(-server.process().pid!, signal);
  return {
    browser: await chromium.connect(server.wsEndpoint()),
    async sleepDuring(events: () => Promise<unknown>) {
      tellAll('SIGSTOP');
      try {
        await events();
      } finally {
        tellAll('SIGCONT');
      }
    },
    close: () => server.close(),
  };
}

/**
 * A browser whose own Back button can be pressed. `page.goBack()` doesn't do that: it also reaches entries that
 * the button skips, because the page made them without a touch.
 */
export async function openBrowserWithBackButton(options: BrowserContextOptions) {
  const folder = await mkdtemp(join(tmpdir(), 'back-button-'));
  const manifest = {
    manifest_version: 3,
    name: 'Back',
    version: '1',
    background: { service_worker: 'back.js' },
  };
  await writeFile(join(folder, 'manifest.json'), JSON.stringify(manifest));
  await writeFile(join(folder, 'back.js'), '');
  const context = await chromium.launchPersistentContext(join(folder, 'profile'), {
    ...options,
    executablePath,
    ignoreDefaultArgs: ['--disable-extensions'],
    args: [
      '--headless=new',
      '--disable-features=DisableLoadExtensionCommandLineSwitch',
      `--load-extension=${folder}`,
    ],
  });
  const extension = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'));
  return {
    context,
    pressBack: () => extension.evaluate('chrome.tabs.goBack()'),
    close: async () => {
      await context.close();
      await rm(folder, { recursive: true, force: true });
    },
  };
}

/** Taps what closes the whole window, perhaps before the tap is over. */
export async function tapToClose(window: Page, control: Locator): Promise<void> {
  const closed = window.waitForEvent('close');
  await control.tap().catch(() => {});
  await closed;
}

/** How many pages, sheets and dialogs lie on each other. */
export const depth = (page: Page): Promise<number> => page.locator('#app > .isolate').count();

/** Of the stream in sight, so far. */
export const framesSeen = (page: Page): Promise<number> =>
  page
    .locator('video')
    .evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames);

/** Tells how many live streams the page still holds open. */
export function countStreams(page: Page): () => number {
  const open = new Set<Request>();
  page.on('request', (request) => void (request.url().includes('.flv') && open.add(request)));
  page.on('requestfinished', (request) => void open.delete(request));
  page.on('requestfailed', (request) => void open.delete(request));
  return () => open.size;
}

/** What the browser says when the phone's owner leaves the app, or comes back. */
export function show(visibilityState: string) {
  Object.defineProperty(document, 'visibilityState', { configurable: true, value: visibilityState });
  Object.defineProperty(document, 'hidden', { configurable: true, value: visibilityState === 'hidden' });
  document.dispatchEvent(new Event('visibilitychange'));
}
