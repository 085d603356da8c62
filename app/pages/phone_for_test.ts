// A phone for tests of pages: a backend that answers as told, and every opened page with its state.
import { runInAction } from 'mobx';
import { type ComponentType, isValidElement } from 'react';
import { vi } from 'vitest';
import { Constant } from '../constant/constant';
import { reply } from '../platform/reply_for_test';
import { type Exchange, type Reply, send } from '../platform/transport';
import { UserInfo } from '../model/user_info';
import { CustomRoute, type PageEntry, pageStack } from '../routers/page_stack';
import { SpUtil } from '../platform/sp_util';
import { toasts } from '../utils/toast_util';
import { signedIn } from '../http/signed_in';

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

/** Requests as "METHOD path", with what they sent. */
export const asked: { request: string; body: unknown }[] = [];

type Answers = Record<string, unknown>;
let answers: Answers;

const isReply = (value: unknown): value is [number, unknown] => Array.isArray(value);

/**
 * By "METHOD path", with or without its query: a body, `[status, body]`, or null for no network; a promise of one to
 * answer later, or a function that makes it of what was sent.
 */
export function backendAnswers(next: Answers): void {
  answers = next;
}

async function answer({ method, url, body }: Exchange): Promise<Reply | null> {
  const request = `${method} ${url.replace('/api/', '')}`;
  const sent: unknown = typeof body === 'string' ? JSON.parse(body) : body;
  asked.push({ request, body: sent });
  const known = [request, request.replace(/\?.*/, '')].find((each) => each in answers);
  const given = known ? answers[known] : 'ok';
  const found: unknown = await (typeof given === 'function' ? given(sent) : given);
  if (found === null) return null;
  const [status, content] = isReply(found) ? found : [200, found];
  return reply(content, status);
}

export async function startPhone(): Promise<void> {
  vi.useFakeTimers({ now: 0 });
  localStorage.clear();
  await SpUtil.getInstance();
  signedIn.reload();
  vi.mocked(send).mockImplementation(answer);
  vi.spyOn(toasts, 'show').mockImplementation((message) => void (message && said.push(message)));
  answers = {};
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

export const Elsewhere = () => null;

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
