// Live rooms in browser tests: which there are, and what a viewer does in them.
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { asPhone } from './phone';

export interface Room {
  id: string;
  name: string;
  /** Of the anchor. */
  username: string;
  layout: number;
  playState: boolean;
  /** Where its stream comes from. */
  flv: string;
}

/** The first on the home page that is on the air: with tabs below the picture, or upright on the whole screen. */
export async function liveRoom(backend: string, look: 'tabbed' | 'portrait'): Promise<Room> {
  const rooms: Room[] = await (await fetch(`${backend}/live/list?page=1`, { headers: asPhone })).json();
  const room = rooms.find(({ layout, playState }) => playState && (layout === 1) === (look === 'tabbed'));
  if (!room) throw new Error(`no ${look} room is live`);
  return room;
}

/** From the home page, until the room answers. */
export async function enter(page: Page, { name }: Room): Promise<void> {
  await page.getByText(name).first().tap();
  await page.getByText('欢迎来到直播间').waitFor();
}

export async function say(page: Page, text: string): Promise<void> {
  await page.getByText('发一个弹幕~').tap();
  await page.getByPlaceholder('发一个弹幕~').fill(text);
  await page.getByLabel('发送').tap();
}

/** Finds one of the controls over the picture: they go by themselves, and a tap on the picture brings them back. */
export async function findControl(page: Page, name: string | RegExp) {
  const control = page.getByRole('button', { name, exact: true }).last();
  const anyControl = page.getByLabel('开播提醒').last();
  await expect
    .poll(async () => {
      if (!(await anyControl.isVisible())) {
        await page.locator('video').tap({ force: true });
        await anyControl.waitFor({ timeout: 3000 }).catch(() => {});
      }
      return control.isVisible();
    })
    .toBe(true);
  return control;
}

export async function tapControl(page: Page, name: string | RegExp): Promise<void> {
  while (!(await isTapped(await findControl(page, name))));
}

/** It may go just before the finger comes down; or be tapped, and a busy machine tells of it too late. */
async function isTapped(control: Locator): Promise<boolean> {
  const timeout = 2000;
  const listen = (element: Element) => {
    const tap = { isDone: false };
    element.addEventListener('click', () => (tap.isDone = true));
    return tap;
  };
  const tap = await control.evaluateHandle(listen, null, { timeout }).catch(() => null);
  await control.tap({ timeout }).catch(() => {});
  return tap?.evaluate(({ isDone }) => isDone) ?? false;
}
