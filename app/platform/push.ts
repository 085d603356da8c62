// Notices from the backend: over an event stream while the app is open, over the browser's push service otherwise.
import { startWorker, workerRegistration } from './app_worker';
import { base64url } from './base64url';
import { device } from './device';
import { listenForNotices } from './notice_feed';
import { takeOpeningNotice } from './opening_notice';
import type { PushMessage, PushNotice } from './push_notice';
import { settings } from './settings';

const ID_TIMEOUT = 1_500;

/** Where the backend can send this phone's notices. */
export async function pushId(): Promise<string> {
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, ID_TIMEOUT));
  return (await Promise.race([subscriptionId(), late])) ?? device.id();
}

/** Every notice ends in `onPush`, whichever way it came. Returns what ends that. */
export function registerPush(onPush: (message: PushMessage) => void): () => void {
  const ending = new AbortController();
  const { signal } = ending;
  const hand = (message: PushMessage) => {
    if (!signal.aborted) onPush(message);
  };

  const openedBy = takeOpeningNotice();
  if (openedBy) queueMicrotask(() => hand(openedBy));
  if ('serviceWorker' in navigator) {
    navigator.serviceWorker.addEventListener('message', ({ data }) => hand(data), { signal });
  }
  unmarkIcon();
  document.addEventListener('visibilitychange', unmarkIcon, { signal });
  const listen = () => {
    // The next sign-in needs it, and doesn't wait for a slow push service.
    void subscriptionId();
    if (settings.hasNoticeFeed) listenWhileOpen(hand, signal);
  };
  listen();
  void startWorker().then(() => {
    // Only now the browser's push service can name this phone.
    if (noticePermission.isGranted) listen();
  });
  askOnFirstTap(listen, signal);
  return () => ending.abort();
}

/** Takes away the mark that a notice left on the app's icon. */
function unmarkIcon() {
  if (!document.hidden && 'clearAppBadge' in navigator) navigator.clearAppBadge().catch(() => {});
}

let listening = new AbortController();

function listenWhileOpen(hand: (message: PushMessage) => void, signal: AbortSignal) {
  const take = (notice: PushNotice, isFirst: boolean) => {
    // A sign-in elsewhere is news for the app alone. The worker shows the others, so that the user can tap them.
    const isShown = isFirst && notice.type !== '2';
    if (isShown) void workerRegistration().then((worker) => worker?.active?.postMessage({ show: notice }));
    hand({ ...notice, tapped: false });
  };
  const listen = (id?: string) => {
    clearTimeout(late);
    if (signal.aborted) return;
    listening.abort();
    const now = new AbortController();
    listening = now;
    signal.addEventListener('abort', () => now.abort());
    // The backend may know the phone by the id that it had before notices were allowed.
    listenForNotices(id ? [device.id(), id] : [device.id()], take, now.signal);
  };
  const late = setTimeout(listen, ID_TIMEOUT);
  void subscriptionId().then(listen);
}

let whenAllowed = () => {};

/** Whether the browser shows notices; it asks the user only once, and only in answer to a tap. */
export const noticePermission = {
  get isGranted(): boolean {
    return noticePermission.exists && Notification.permission === 'granted';
  },

  /** Nobody can be asked where there are no notices. */
  get exists(): boolean {
    return 'Notification' in globalThis;
  },

  async ask(): Promise<boolean> {
    const isNew = !noticePermission.isGranted;
    if ((await Notification.requestPermission()) !== 'granted') return false;
    if (isNew) whenAllowed();
    return true;
  },
};

function askOnFirstTap(allowed: () => void, signal: AbortSignal) {
  whenAllowed = allowed;
  if (!noticePermission.exists || Notification.permission !== 'default') return;
  document.addEventListener('click', () => void noticePermission.ask(), { once: true, signal });
}

let subscribing: Promise<string | undefined> | undefined;

/** Asked for one at a time: of two subscriptions, the browser would keep only one. */
function subscriptionId(): Promise<string | undefined> {
  subscribing ??= subscribe().finally(() => (subscribing = undefined));
  return subscribing;
}

/** Browsers whose push service is blocked, as in China, may wait for it for ever: the event stream remains. */
async function subscribe(): Promise<string | undefined> {
  if (!settings.webPushKey || !noticePermission.isGranted) return;
  try {
    if (!(await workerRegistration())) return;
    // While the first one is being installed, browsers refuse.
    const { pushManager } = await navigator.serviceWorker.ready;
    const subscription =
      (await pushManager.getSubscription()) ??
      (await pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: settings.webPushKey }));
    return base64url(JSON.stringify(subscription));
  } catch {
    // No push service within reach: the event stream remains.
    return undefined;
  }
}
