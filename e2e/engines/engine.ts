// A phone with another engine than Chromium. Each engine does these few things in its own way; `hand.ts` does the rest.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';

export interface Engine {
  open(address: string): Promise<void>;
  /** What the expression comes to, a text, in the page. */
  evaluate(expression: string): Promise<string>;
  tap(x: number, y: number): Promise<void>;
  /** Into the field that has the cursor. */
  type(text: string): Promise<void>;
  /** A PNG file in base64. */
  photograph(): Promise<string>;
  /** What stood in the console that should not be there. */
  complaints(): Promise<string[]>;
  close(): Promise<void>;
}

export const SCREEN = { width: 375, height: 667 };

/** Starts a program that ends with the tests at the latest. */
export function startProgram(name: string, args: string[], env = {}) {
  const program = spawn(name, args, {
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...env },
  });
  const ended = once(program, 'exit');
  const end = () => program.kill();
  process.once('exit', end);
  const outputs = [program.stdout, program.stderr].map((input) => createInterface({ input }));
  return {
    /** Resolves to the first line that fits. */
    hear: (pattern: RegExp) =>
      new Promise<string>((resolve, reject) => {
        for (const output of outputs) output.on('line', (line) => pattern.test(line) && resolve(line));
        ended.then(() => reject(new Error(`${name} ended too early`)), reject);
      }),
    async stop() {
      end();
      await ended;
      process.off('exit', end);
    },
  };
}

/** For a browser's settings and all that it keeps. */
export async function makeProfile() {
  const folder = await mkdtemp(join(tmpdir(), 'phone-'));
  // The browser may still be writing into it.
  return { folder, remove: () => rm(folder, { recursive: true, force: true, maxRetries: 5 }) };
}

/** One press of a finger, as both protocols describe it. */
export const press = (pointerType: 'mouse' | 'touch', x: number, y: number) => ({
  type: 'pointer',
  id: 'finger',
  parameters: { pointerType },
  actions: [
    { type: 'pointerMove', x: Math.round(x), y: Math.round(y) },
    { type: 'pointerDown', button: 0 },
    { type: 'pointerUp', button: 0 },
  ],
});

export const keys = (text: string) => ({
  type: 'key',
  id: 'keyboard',
  actions: [...text].flatMap((value) => [
    { type: 'keyDown', value },
    { type: 'keyUp', value },
  ]),
});

/** Keys that are held together. */
export const chord = (...held: string[]) => ({
  type: 'key',
  id: 'keyboard',
  actions: [
    ...held.map((value) => ({ type: 'keyDown', value })),
    ...held.toReversed().map((value) => ({ type: 'keyUp', value })),
  ],
});
