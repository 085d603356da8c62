// What a user does with any engine's phone: looks, taps and writes. All by what stands there to read.
import { readFile } from 'node:fs/promises';
import { basename } from 'node:path';
import { expect } from 'vitest';
import type { Engine } from './engine';

export function handOn(phone: Engine) {
  /** Calls the function in the page: it knows its arguments only. */
  async function ask<Args extends unknown[], T>(
    work: (...args: Args) => T,
    ...args: Args
  ): Promise<Awaited<T>> {
    const call = `(${work})(...${JSON.stringify(args)})`;
    return JSON.parse(await phone.evaluate(`(async () => JSON.stringify((await ${call}) ?? null))()`));
  }

  const find = (name: string | RegExp) =>
    name instanceof RegExp ? ask(findInSight, name.source, true) : ask(findInSight, name);

  async function see(name: string | RegExp): Promise<Place> {
    const found: Place[] = [];
    const look = async () => {
      const place = await find(name);
      if (place) found.push(place);
      return found.length;
    };
    await expect.poll(look, { message: `"${name}" in sight` }).toBe(1);
    return found[0];
  }

  async function tap(name: string | RegExp) {
    const { x, y } = await see(name);
    await phone.tap(x, y);
  }

  /** Into the field that has the cursor, as soon as one has it. */
  async function type(text: string) {
    await expect.poll(() => ask(hasCursor), { message: 'a field with the cursor' }).toBe(true);
    await phone.type(text);
  }

  return {
    ask,
    see,
    tap,
    type,
    async write(field: string, text: string) {
      await tap(field);
      await type(text);
    },
    /** Taps what asks for a file, and gives it one. */
    async choose(name: string, path: string) {
      await ask(keepChooserClosed);
      await tap(name);
      const content = await readFile(path, 'base64');
      await expect.poll(() => ask(giveFile, basename(path), content)).toBe(true);
    },
  };
}

interface Place {
  x: number;
  y: number;
}

/** The middle of the last thing with that text or label that a finger would reach, once it stands still. */
async function findInSight(name: string, isPattern = false): Promise<Place | null> {
  const fits = (text: string) => (isPattern ? new RegExp(name).test(text) : text === name);
  const isNamed = (element: Element) =>
    [
      element.textContent,
      ...['aria-label', 'placeholder', 'alt'].map((key) => element.getAttribute(key)),
    ].some((text) => text !== null && fits(text.trim()));
  const look = () => {
    // While a page closes, it still takes the taps.
    if (![...document.querySelectorAll('#app > .isolate')].at(-1)?.matches('[data-top]')) return null;
    const places = [...document.querySelectorAll('#app *')].filter(isNamed).map((element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      const [x, y] = [left + width / 2, top + height / 2];
      return element.contains(document.elementFromPoint(x, y)) ? { x, y } : null;
    });
    return places.findLast((place) => place !== null) ?? null;
  };
  const before = look();
  if (!before) return null;
  await new Promise((resolve) => setTimeout(resolve, 50));
  const now = look();
  return now?.x === before.x && now.y === before.y ? now : null;
}

const hasCursor = () => document.activeElement?.matches('input, textarea') ?? false;

/** No test could answer the browser's own window. */
function keepChooserClosed() {
  HTMLInputElement.prototype.click = () => {};
}

async function giveFile(name: string, content: string) {
  const input = document.querySelector<HTMLInputElement>('input[type=file]');
  if (!input) return false;
  const file = await (await fetch(`data:image/png;base64,${content}`)).blob();
  const files = new DataTransfer();
  files.items.add(new File([file], name, { type: file.type }));
  input.files = files.files;
  input.dispatchEvent(new Event('change'));
  return true;
}
