// Keeps the app's own files, so that it starts at once and without a network, and shows notices while it is closed.
// Answers of the backend, pictures and streams never pass through here.
import type { PushNotice, PushMessage } from '../platform/push_notice';

declare const self: ServiceWorkerGlobalScope & {
  /** Written by the build. */
  appFiles: { files: string[]; pictures: string };
  /** Written by the host, with the settings in it. */
  page: { text: string; headers: Record<string, string> };
  /** Written by the host: another one for every change of files or page. */
  version: string;
};

const PAGE = '/';
const CACHE = `app-${self.version}`;
/** In milliseconds, how far apart one notice may arrive on its two ways. */
const SAME_WITHIN = 10 * 60_000;
const kept = new Set(self.appFiles.files);
/** The small pictures of buttons, tabs and empty lists. */
const PICTURES = /^\/assets\/images\/gold\//;

// All files of one version are kept together: a page that stays open must find its later parts even after
// the server has moved on. The new version waits until no page shows the old one, unless the user says otherwise.
self.addEventListener('install', (event) => {
  event.waitUntil(keepFiles());
});

self.addEventListener('activate', (event) => {
  // The first launch, too, goes on without a network.
  event.waitUntil(Promise.all([dropOldVersions(), self.clients.claim()]));
});

self.addEventListener('message', (event) => {
  if (event.data === 'apply-update') void self.skipWaiting();
  else if (event.data.show && Notification.permission === 'granted')
    event.waitUntil(showNotice(event.data.show));
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== self.location.origin) return;
  if (request.mode === 'navigate' && pathname === PAGE) event.respondWith(fromCache(PAGE, request));
  else if (kept.has(pathname) || PICTURES.test(pathname)) event.respondWith(fromCache(pathname, request));
});

self.addEventListener('push', (event) => {
  const notice: PushNotice = event.data?.json() ?? { type: '' };
  event.waitUntil(Promise.all([showNotice(notice), markIcon(), tellPages({ ...notice, tapped: false })]));
});

self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openNotice(event.notification.data));
});

async function keepFiles() {
  const cache = await caches.open(CACHE);
  await Promise.all([...[...kept].map((path) => keepFile(cache, path)), keepPictures(cache)]);
  // A page without its scripts would never start again.
  await cache.put(PAGE, new Response(self.page.text, { headers: self.page.headers }));
}

/** Files are named after their content: what the version before has needn't be fetched. */
async function keepFile(cache: Cache, path: string) {
  const known = self.registration.active && (await caches.match(path));
  await (known ? cache.put(path, known) : cache.add(path));
}

/** They come as one file: hundreds of requests would keep a slow line busy for long. */
async function keepPictures(cache: Cache) {
  const pictures: Record<string, string> = await (await fetch(self.appFiles.pictures)).json();
  for (const [path, content] of Object.entries(pictures)) {
    // Firefox keeps no answer of a data address itself.
    await cache.put(path, new Response(await (await fetch(content)).blob()));
  }
}

async function dropOldVersions() {
  const names = await caches.keys();
  await Promise.all(names.filter((name) => name !== CACHE).map((name) => caches.delete(name)));
}

async function fromCache(path: string, request: Request) {
  const cache = await caches.open(CACHE);
  return (await cache.match(path)) ?? fetch(request);
}

const shownAt = new Map<string, number>();

function showNotice(notice: PushNotice) {
  // One notice that arrives twice is shown once.
  const tag = [notice.type, notice.id, notice.userId].join(':');
  // What still lies there from another evening would otherwise be replaced without a sound.
  const renotify = Date.now() - (shownAt.get(tag) ?? 0) > SAME_WITHIN;
  shownAt.set(tag, Date.now());
  const pictures = { icon: '/icons/icon-192.png', badge: '/icons/badge-96.png' };
  const options = { body: notice.content, ...pictures, tag, data: notice, renotify };
  return self.registration.showNotification(notice.title || '新通知', options);
}

/** Until the app is looked at again. */
async function markIcon() {
  const isSeen = (await openPages()).some((page) => page.visibilityState === 'visible');
  if (!isSeen && 'setAppBadge' in navigator) await navigator.setAppBadge().catch(() => {});
}

async function tellPages(message: PushMessage) {
  for (const page of await openPages()) page.postMessage(message);
}

async function openNotice(notice: PushNotice) {
  const message: PushMessage = { ...notice, tapped: true };
  const [page] = await openPages();
  if (!page) {
    await self.clients.openWindow(`${PAGE}?notice=${encodeURIComponent(JSON.stringify(message))}`);
    return;
  }
  page.postMessage(message);
  await page.focus();
}

function openPages() {
  return self.clients.matchAll({ type: 'window', includeUncontrolled: true });
}
