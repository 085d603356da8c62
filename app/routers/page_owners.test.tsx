// @vitest-environment jsdom
// Who finds what open on a phone that somebody else has used before.
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Elsewhere, open, openPages, signInAnn, startPhone, topPage, wait } from '../pages/phone_for_test';
import { VideoPlayPage } from '../pages/message/pages';
import { FullVideoPage2, MyCreateEditPage, MyCreateVideoPlay } from '../pages/video/pages';
import { StoryPlayer } from '../pages/video/story_player';
import { Video } from '../model/video';
import { preferences } from '../platform/preferences';
import { UserInfoUtil } from '../utils/user_info_util';
import type { Page } from './lazy_page';
import { PageStackView } from './page_stack_view';
import { LoginPage } from './pages';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

const declared = Object.values(
  import.meta.glob<Record<string, Page>>(['./pages.ts', '../pages/*/pages.ts'], { eager: true }),
).flatMap((pages) => Object.entries(pages));

beforeEach(startPhone);
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const Own = () => null;
const signInBen = () => signInAnn({ id: 'ben' });
/** Returns what ends it. */
async function draw() {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => root.render(<PageStackView />));
  return () => act(async () => root.unmount());
}
function giveUpSignIn() {
  UserInfoUtil.exitLogin(true);
  topPage(LoginPage).entry.close();
}
function signOutInAnotherWindow() {
  preferences.set('userId', '""');
  window.dispatchEvent(new StorageEvent('storage', { key: 'sp:userId' }));
}

test.each([
  ['somebody else signs in', signInBen],
  ['its user signs out', () => UserInfoUtil.exitLogin(false)],
  ['its user signs out in another window', signOutInAnotherWindow],
  ['its user doesn’t sign in again', giveUpSignIn],
])('of all pages, only those stay that are the same for everybody, once %s', async (_, leave) => {
  signInAnn();
  for (const [, page] of declared) open(page, {});
  leave();
  await wait();
  const left = openPages();
  const names = declared.filter(([, page]) => left.includes(page)).map(([name]) => name);
  expect(names.toSorted()).toEqual([
    'AgreementPage',
    'AnchorInfoPage',
    'AnchorListPage',
    'CommentDetailPage',
    'ContactUsPage',
    'CountryPage',
    'FullLivingRoomPage',
    'FullVideoPage2',
    'FullVideoVerticalPage',
    'GameDetailPage',
    'GameScoreSelect',
    'GoodLookingDetailPage',
    'HomeLivingRoomRecommendPage',
    'HomeSearchPage',
    'IndexPage',
    'LivingRoomListPage',
    'LivingRoomVerticalPage',
    'LivingRoomWithProphesyPage',
    'LoginPage',
    'LoginPage2',
    'LoginWxPage',
    'NewsDetailPage',
    'NewsPage',
    'UpdateDialog',
  ]);
});

test('what was opened before signing in leads on, and is from then on that user’s', async () => {
  open(Own, {});
  UserInfoUtil.gotoLogin();
  signInAnn();
  topPage(LoginPage).entry.close();
  await wait();
  expect(openPages()).toEqual([Own]);
  signInBen();
  await wait();
  expect(openPages()).toEqual([]);
});

test.each([
  ['of a private chat', () => open(VideoPlayPage, { address: 'http://chat/1.mp4' })],
  ['of one’s own', () => open(MyCreateVideoPlay, { source: new Blob(['clip']) })],
  ['on its side', () => open(FullVideoPage2, { stories: new StoryPlayer(), video: Video.create() })],
])('a video %s is silent while its user has to sign in again', async (_, openVideo) => {
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(() => {});
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => {});
  for (const page of [VideoPlayPage, MyCreateVideoPlay, FullVideoPage2, LoginPage]) await page.preload();
  signInAnn();
  openVideo();
  const stop = await draw();
  expect(pause).not.toHaveBeenCalled();
  await act(async () => UserInfoUtil.exitLogin(true));
  expect(pause).toHaveBeenCalled();
  await stop();
});

test('a video that was on its side goes on where it stands upright again', async () => {
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(() => {});
  await FullVideoPage2.preload();
  open(Elsewhere, {});
  const page = open(FullVideoPage2, { stories: new StoryPlayer(), video: Video.create() });
  const stop = await draw();
  await act(async () => {
    page.close();
    await wait();
  });
  expect([openPages(), pause.mock.calls]).toEqual([[Elsewhere], []]);
  await stop();
});

test('a clip that isn’t published yet waits for its user, and nobody else gets to see it', async () => {
  for (const page of [MyCreateEditPage, LoginPage]) await page.preload();
  signInAnn();
  open(Elsewhere, {});
  const stop = await draw();
  const after = (change: () => void) =>
    act(async () => {
      change();
      await wait();
      return openPages();
    });
  const clip = new Blob(['clip']);
  const draft = { clip, cover: clip, selectVideo: 'record' } as const;
  const kept = [Elsewhere, MyCreateEditPage];
  expect(await after(() => open(MyCreateEditPage, { draft }))).toEqual(kept);
  expect(await after(giveUpSignIn)).toEqual(kept);
  expect(await after(signInAnn)).toEqual(kept);
  expect(await after(giveUpSignIn)).toEqual(kept);
  expect(await after(() => open(Own, {}))).toEqual([...kept, Own]);
  expect(await after(signInBen)).toEqual([Elsewhere]);
  await stop();
});
