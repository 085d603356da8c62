// Holds one connection beside the page: a thousand texts a second reach the page as a few bundles.
import { type ConnectionOptions, KeepAlive } from './keep_alive';

export type Order =
  | { open: ConnectionOptions }
  | { say: string; id: number }
  | { write: string; id: number }
  | { deliver: string; id: number }
  | { greetAnew: string[] }
  | { moveTo: string }
  /** Somebody looks at the page again. */
  | 'wake'
  /** All texts that came before the question are safe. */
  | 'taken'
  /** Some of them may never be. */
  | 'untaken'
  | 'close';
/** The first is "ready". "taken?" is answered by "taken" or "untaken". */
export type Report = 'ready' | 'doubt' | 'taken?' | { texts: string[] } | { id: number; isDone: boolean };

const BUNDLE_EVERY = 50;

let connection: KeepAlive | null = null;
let bundle: string[] = [];
let isResting = false;
const waiting: (() => void)[] = [];

const report = (news: Report) => postMessage(news);

function take(text: string): void {
  bundle.push(text);
  if (!isResting) pass();
}

function pass(): void {
  isResting = hand();
  if (isResting) setTimeout(pass, BUNDLE_EVERY);
}

/** False when there was nothing. */
function hand(): boolean {
  if (bundle.length === 0) return false;
  report({ texts: bundle });
  bundle = [];
  return true;
}

/** The page may be busy, and end before it has stored them. */
function whenTaken(act: () => void): void {
  waiting.push(act);
  hand();
  report('taken?');
}

addEventListener('message', ({ data: order }: MessageEvent<Order>) => {
  if (order === 'close') {
    connection?.close(() => close());
    connection = null;
  } else if (order === 'wake') {
    connection?.wake();
  } else if (order === 'taken') {
    waiting.shift()?.();
  } else if (order === 'untaken') {
    // The service would count them as delivered. To another connection it tells them again.
    waiting.shift();
    connection?.open();
  } else if ('open' in order) {
    const wait = order.open.repeatsUndelivered ? whenTaken : undefined;
    connection = new KeepAlive(order.open, take, () => report('doubt'), wait);
    connection.open();
  } else if ('greetAnew' in order) {
    connection?.greetAnew(order.greetAnew);
  } else if ('moveTo' in order) {
    connection?.moveTo(order.moveTo);
  } else {
    const tell = (isDone: boolean) => {
      // What the service said before is heard before.
      hand();
      report({ id: order.id, isDone });
    };
    if ('say' in order) connection?.say(order.say, tell);
    else if ('write' in order) connection?.write(order.write, tell);
    else connection?.deliver(order.deliver, tell);
  }
});

report('ready');

addEventListener('online', () => connection?.wake());
