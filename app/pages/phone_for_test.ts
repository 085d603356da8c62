// A phone for tests of pages: a backend that answers as told, and every opened page with its state.
import { runInAction } from 'mobx';
import { type ComponentType, isValidElement } from 'react';
import { vi } from 'vitest';
import { Constant } from '../constant/constant';
import { UserInfo } from '../model/user_info';
import { CustomRoute, type PageEntry, pageStack } from '../routers/page_stack';
import { SpUtil } from '../platform/sp_util';
import '../utils/awaited_writes';
import { toasts } from '../utils/toast_util';
import { signedIn } from '../http/signed_in';
import { asked, backendAnswers } from '../http/backend_for_test';

export { asked, backendAnswers };

export const ann = {
  id: 'ann',
  username: '安安',
  phone: '13800000001',
  area: '86',
  face: 'images/face/01.jpg',
};

const said: string[] = [];
/** What the user was told, in order. */
export const told = () => said;

export async function startPhone(): Promise<void> {
  vi.useFakeTimers({ now: 0 });
  localStorage.clear();
  await SpUtil.getInstance();
  signedIn.reload();
  vi.spyOn(toasts, 'show').mockImplementation((message) => void (message && said.push(message)));
  backendAnswers({});
  asked.length = said.length = 0;
  runInAction(() => {
    pageStack.entries.clear();
    Constant.openLogin = false;
  });
}

export function signInAnn(more: Partial<UserInfo> = {}): void {
  signedIn.save(UserInfo.create({ ...ann, token: 'token-ann', ...more }));
}

export const wait = (milliseconds = 1000) => vi.advanceTimersByTimeAsync(milliseconds);

/** An answer that takes its time. */
export const later = <T>(answer: T, milliseconds = 500) =>
  new Promise<T>((resolve) => setTimeout(() => resolve(answer), milliseconds));

/** As the main screen, it stays whoever is signed in. */
export const Elsewhere = Object.assign(() => null, { isPublic: true });

/** Opens a page as the app does, without drawing it. */
export function open<P extends object>(page: ComponentType<P>, props: P): PageEntry {
  return pageStack.push(CustomRoute(page, props));
}

export const openPages = () => pageStack.entries.map(({ route }) => route.element.type);

/** The topmost page and what it was opened with, to give to its state. */
export function topPage<P extends object>(page: ComponentType<P>): { entry: PageEntry; props: P } {
  const entry = pageStack.top;
  const element = entry?.route.element;
  if (!entry || !isValidElement<P>(element) || element.type !== page) throw new Error('another page is open');
  return { entry, props: element.props };
}
