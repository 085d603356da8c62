// A browser without Playwright, for measuring how an app starts: the tools that Playwright turns on in a page have
// scripts parsed a second time, which no user waits for. Its pages also lose focus, sight and full screen to others, as
// on a phone.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as pass } from 'node:timers/promises';
import { WebSocket } from 'ws';
import { executablePath } from './phone';

export interface BarePage {
  /** One command of the browser's tools. */
  send: (command: string, options?: object) => Promise<Record<string, unknown>>;
  /** What the page answers; promises are waited for. */
  evaluate: (expression: string) => Promise<unknown>;
  /** The window that this page has opened. */
  popup: () => Promise<BarePage>;
  close: () => Promise<void>;
}

interface Reply {
  id: number;
  result?: Record<string, unknown>;
  error?: { message: string };
}

export async function withBareBrowser<T>(work: (open: () => Promise<BarePage>) => Promise<T>): Promise<T> {
  const folder = await mkdtemp(join(tmpdir(), 'browser-'));
  const browser = spawn(
    executablePath,
    ['--headless=new', '--no-sandbox', '--remote-debugging-port=0', `--user-data-dir=${folder}`],
    { stdio: ['ignore', 'ignore', 'pipe'] },
  );
  const ended = once(browser, 'exit');
  try {
    const socket = new WebSocket(await addressOf(browser.stderr));
    await once(socket, 'open');
    return await work(() => openPage(socket));
  } finally {
    browser.kill();
    await ended;
    await rm(folder, { recursive: true, force: true, maxRetries: 5 });
  }
}

async function addressOf(output: NodeJS.ReadableStream): Promise<string> {
  for await (const line of createInterface(output)) {
    const [address] = /ws:\S+/.exec(line) ?? [];
    if (address) return address;
  }
  throw new Error('The browser did not start');
}

let serial = 0;

function command(socket: WebSocket, method: string, params: object, sessionId?: unknown) {
  const id = ++serial;
  return new Promise<Record<string, unknown>>((resolve, reject) => {
    const read = (message: unknown) => {
      const reply: Reply = JSON.parse(String(message));
      if (reply.id !== id) return;
      socket.off('message', read);
      if (reply.result) resolve(reply.result);
      else reject(new Error(`${method}: ${reply.error?.message}`));
    };
    socket.on('message', read);
    socket.send(JSON.stringify({ id, method, params, sessionId }));
  });
}

async function openPage(socket: WebSocket): Promise<BarePage> {
  const { targetId } = await command(socket, 'Target.createTarget', { url: 'about:blank' });
  return attach(socket, targetId);
}

async function attach(socket: WebSocket, targetId: unknown): Promise<BarePage> {
  const { sessionId } = await command(socket, 'Target.attachToTarget', { targetId, flatten: true });
  const send: BarePage['send'] = (method, options = {}) => command(socket, method, options, sessionId);
  return {
    send,
    evaluate: async (expression) => {
      const { result, exceptionDetails } = await send('Runtime.evaluate', {
        expression,
        awaitPromise: true,
        returnByValue: true,
      });
      if (exceptionDetails) throw new Error(JSON.stringify(exceptionDetails));
      return (result as { value: unknown }).value;
    },
    popup: async () => {
      for (;;) {
        const { targetInfos } = await command(socket, 'Target.getTargets', {});
        const windows = targetInfos as { targetId: string; openerId?: string }[];
        const opened = windows.find(({ openerId }) => openerId === targetId);
        if (opened) return attach(socket, opened.targetId);
        await pass(50);
      }
    },
    close: async () => void (await command(socket, 'Target.closeTarget', { targetId })),
  };
}
