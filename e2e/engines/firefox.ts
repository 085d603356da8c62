// Firefox, which speaks WebDriver BiDi itself.
import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import { type Engine, keys, makeProfile, press, SCREEN, startProgram } from './engine';

const PREFERENCES = {
  // As on a phone, though this machine has no touch screen.
  'dom.w3c_touch_events.enabled': 1,
  'intl.accept_languages': 'zh-CN',
  'media.autoplay.default': 0,
  'ui.prefersReducedMotion': 1,
};

/**
 * Said of the event stream and sockets of a page that one leaves, and, without an address, of a picture that is given
 * another one while the service worker still answers.
 */
const LEFT =
  /^The connection to \S+ was interrupted while the page was loading|^Failed to load ‘’\. A ServiceWorker intercepted/;

export async function openFirefox(): Promise<Engine> {
  const profile = await makeProfile();
  const lines = Object.entries(PREFERENCES).map(
    ([name, value]) => `user_pref("${name}", ${JSON.stringify(value)});`,
  );
  await writeFile(join(profile.folder, 'user.js'), lines.join('\n'));
  const program = startProgram('firefox-esr', [
    '--headless',
    '--no-remote',
    '--profile',
    profile.folder,
    '--remote-debugging-port=0',
  ]);
  const [address] = (await program.hear(/BiDi listening/)).split(' ').slice(-1);
  const complaints: string[] = [];
  const { ask, hangUp } = await connect(`${address}/session`, ({ type, level, text, stackTrace }) => {
    const [place] = stackTrace?.callFrames ?? [];
    if (level === 'error' && !LEFT.test(text)) complaints.push([type, text, place?.url].join(' '));
  });
  await ask('session.new', { capabilities: {} });
  await ask('session.subscribe', { events: ['log.entryAdded'] });
  const { contexts } = await ask('browsingContext.getTree');
  const { context } = contexts[0];
  await ask('browsingContext.setViewport', { context, viewport: SCREEN, devicePixelRatio: 2 });
  const act = (action: object) => ask('input.performActions', { context, actions: [action] });

  return {
    open: (url) => ask('browsingContext.navigate', { context, url, wait: 'complete' }),
    async evaluate(expression) {
      const { result, exceptionDetails } = await ask('script.evaluate', {
        expression,
        target: { context },
        awaitPromise: true,
      });
      if (exceptionDetails) throw new Error(exceptionDetails.text);
      return result.value;
    },
    tap: (x, y) => act(press('touch', x, y)),
    type: (text) => act(keys(text)),
    photograph: async () => (await ask('browsingContext.captureScreenshot', { context })).data,
    complaints: async () => complaints,
    async close() {
      hangUp();
      await program.stop();
      await profile.remove();
    },
  };
}

interface LogEntry {
  type: string;
  level: string;
  text: string;
  stackTrace?: { callFrames: { url: string }[] };
}

async function connect(address: string, onLog: (entry: LogEntry) => void) {
  const socket = new WebSocket(address);
  await once(socket, 'open');
  const waiting = new Map<number, (answer: any) => void>();
  socket.on('message', (line) => {
    const message = JSON.parse(String(line));
    if (message.id === undefined) return onLog(message.params);
    waiting.get(message.id)?.(message);
    waiting.delete(message.id);
  });
  let last = 0;
  const ask = async (method: string, params = {}) => {
    last += 1;
    socket.send(JSON.stringify({ id: last, method, params }));
    const { error, message, result } = await new Promise<any>((resolve) => waiting.set(last, resolve));
    if (error) throw new Error(`${method}: ${error}: ${message}`);
    return result;
  };
  return { ask, hangUp: () => socket.close() };
}
