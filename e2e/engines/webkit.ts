// WebKit, which every iPhone has: a small browser on a screen that nobody sees, driven by WebDriver.
import { execFileSync } from 'node:child_process';
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { freePorts } from '../../scripts/free_ports';
import { chord, type Engine, keys, makeProfile, press, SCREEN, startProgram } from './engine';

// The browser's own buttons would keep the window wider than a phone.
const LOOKS = {
  'gtk.css':
    'headerbar *, toolbar *, button, entry, image { min-width: 0; margin: 0; padding: 0; border: 0; font-size: 4px; }',
  'settings.ini': '[Settings]\ngtk-enable-animations=0',
};

/** A page that is frozen never answers. */
const PATIENCE = 30_000;

/**
 * Notes what the console gets, from before the app's first script: WebDriver doesn't hand it on. This browser has a mouse
 * and is a laptop to the app, unless it tells of a touch screen as well.
 */
const LISTEN = `
  if (window.isLeft) return false;
  if (!window.complaints) {
    Object.defineProperty(navigator, 'maxTouchPoints', { value: 5 });
    const complaints = (window.complaints = []);
    const { error } = console;
    console.error = (...args) => {
      complaints.push(args.map((arg) => arg?.stack ?? String(arg)).join(' '));
      error.apply(console, args);
    };
    addEventListener('error', ({ message, filename }) => complaints.push(message + ' ' + filename));
    addEventListener('unhandledrejection', ({ reason }) => complaints.push(String(reason) + ' ' + reason?.stack));
  }
  return document.readyState === 'complete';`;

/** As WebDriver names them. */
const [CONTROL, SHIFT, ENTER] = ['\uE009', '\uE008', '\uE007'];

/** The question still went to the page that is being left. */
const LEFT = /no such frame/;

/** iPhones that save power play nothing without a tap. */
export async function openWebKit({ savesPower = false } = {}): Promise<
  Engine & { compose: (character: string) => Promise<void> }
> {
  const profile = await makeProfile();
  const looks = join(profile.folder, 'gtk-3.0');
  await mkdir(looks);
  for (const [name, content] of Object.entries(LOOKS)) await writeFile(join(looks, name), content);

  const screen = startProgram('Xvfb', ['-displayfd', '1', '-screen', '0', '800x1000x24', '-nolisten', 'tcp']);
  const display = await screen.hear(/^\d+$/);
  const port = await freePorts(1);
  const driver = startProgram('WebKitWebDriver', [`--port=${port}`], {
    DISPLAY: `:${display}`,
    XDG_CONFIG_HOME: profile.folder,
    // The graphics driver of machines without a graphics card now and then takes the page down with it.
    WEBKIT_DISABLE_COMPOSITING_MODE: '1',
    // It composes characters, see below.
    GTK_IM_MODULE: 'gtk-im-context-simple',
  });
  const address = `http://127.0.0.1:${port}/session`;
  const ask = async (path: string, body?: object, method = body ? 'POST' : 'GET') => {
    const signal = AbortSignal.timeout(PATIENCE);
    const answer = await fetch(address + path, { method, body: body && JSON.stringify(body), signal });
    const { value } = await answer.json();
    if (!answer.ok) throw new Error(`${path}: ${value.error}: ${value.message}`);
    return value;
  };
  while (!(await fetch(`http://127.0.0.1:${port}/status`).catch(() => null))) await sleep(50);
  const { sessionId } = await ask('', {
    capabilities: {
      alwaysMatch: {
        pageLoadStrategy: 'none',
        'webkitgtk:browserOptions': {
          binary: findBrowser(),
          args: ['--automation', `--autoplay-policy=${savesPower ? 'deny' : 'allow'}`],
        },
      },
    },
  });
  const session = `/${sessionId}`;
  const run = (script: string) => ask(`${session}/execute/sync`, { script, args: [] });
  const isThere = () =>
    run(LISTEN).catch((fault: Error) => {
      if (LEFT.test(fault.message)) return false;
      throw fault;
    });
  const act = (action: object) => ask(`${session}/actions`, { actions: [action] });
  await fitWindow();

  const heard: string[] = [];
  return {
    async open(url) {
      heard.push(...(await run('window.isLeft = true; return window.complaints ?? []')));
      await ask(`${session}/url`, { url });
      while (!(await isThere())) await sleep(20);
    },
    evaluate: (expression) => run(`return ${expression}`),
    tap: (x, y) => act(press('mouse', x, y)),
    type: (text) => act(keys(text)),
    /** As Chinese is typed: the field shows a draft, here the character's number, until the character takes its place. */
    async compose(character) {
      const number = character.codePointAt(0)!.toString(16);
      await act(chord(CONTROL, SHIFT, 'U'));
      await act(keys(number + ENTER));
    },
    photograph: () => ask(`${session}/screenshot`),
    complaints: async () => heard.concat(await run('return window.complaints')),
    async close() {
      await ask(session, undefined, 'DELETE').catch(() => {});
      await driver.stop();
      await screen.stop();
      await profile.remove();
    },
  };

  /** The page gets what the browser's own bar leaves of the window. */
  async function fitWindow() {
    await resize(SCREEN.height, `innerWidth === ${SCREEN.width}`);
    const bar = SCREEN.height - (await run('return innerHeight'));
    await resize(SCREEN.height + bar, `innerHeight === ${SCREEN.height}`);
  }

  /** A window that has only just opened may take its first size again, and its page hears of a new one late. */
  async function resize(height: number, isDone: string) {
    do await ask(`${session}/window/rect`, { ...SCREEN, height });
    while (!(await run(`return ${isDone}`)));
  }
}

/** It stands in a folder that is named after the machine's kind. */
function findBrowser() {
  return execFileSync('sh', ['-c', 'ls /usr/lib/*/webkit2gtk-4.*/MiniBrowser'], { encoding: 'utf8' }).split(
    '\n',
  )[0];
}
