// The event stream that brings notices to an open app. Browsers allow six connections a host, so one window listens
// for all: the one that came into sight last, since a hidden one may be put to sleep.
import { growingPause } from './growing_pause';
import type { PushNotice } from './push_notice';

const NAME = 'notices';
const FIRST_PAUSE = 5_000;
const LONGEST_PAUSE = 60_000;

/** `take` gets every notice; `isFirst` in the window that received it. `ids` are what the backend knows this phone by. */
export function listenForNotices(
  ids: readonly string[],
  take: (notice: PushNotice, isFirst: boolean) => void,
  signal: AbortSignal,
): void {
  const otherWindows = new BroadcastChannel(NAME);
  otherWindows.onmessage = ({ data }: MessageEvent<PushNotice>) => take(data, false);
  const receive = (notice: PushNotice) => {
    otherWindows.postMessage(notice);
    take(notice, true);
  };

  let turn = new AbortController();
  const listen = async (isUrgent: boolean) => {
    turn.abort();
    turn = new AbortController();
    const mine = turn.signal;
    const untilOver = () => {
      openFeed(ids, receive, mine);
      return new Promise<void>((resolve) => mine.addEventListener('abort', () => resolve()));
    };
    const options = isUrgent ? { steal: true } : { signal: mine };
    // Plain http has no locks, except on this machine itself.
    const turnOver = navigator.locks?.request(NAME, options, untilOver) ?? untilOver();
    // Another window has taken it over. Any other refusal lasts: a page that is going away gets no lock, each time at once.
    const isTaken = await turnOver.then(
      () => false,
      (fault: DOMException) => fault.name === 'AbortError',
    );
    if (isTaken && !mine.aborted) void listen(false);
  };
  const listenInSight = () => {
    if (!document.hidden) void listen(true);
  };
  void listen(!document.hidden);
  document.addEventListener('visibilitychange', listenInSight, { signal });
  signal.addEventListener('abort', () => {
    turn.abort();
    otherWindows.close();
  });
}

function openFeed(
  ids: readonly string[],
  receive: (notice: PushNotice) => void,
  signal: AbortSignal,
  failures = 0,
): void {
  if (signal.aborted) return;
  const source = new EventSource(`/push/events?${new URLSearchParams(ids.map((id) => ['id', id]))}`);
  signal.addEventListener('abort', () => source.close());
  source.addEventListener('message', ({ data }: MessageEvent<string>) => receive(JSON.parse(data)));
  source.addEventListener('open', () => (failures = 0));
  source.addEventListener('error', () => {
    // The browser reconnects by itself, but not after an answer such as 502.
    if (source.readyState !== EventSource.CLOSED) return;
    const pause = growingPause(failures, FIRST_PAUSE, LONGEST_PAUSE);
    setTimeout(openFeed, pause, ids, receive, signal, failures + 1);
  });
}
