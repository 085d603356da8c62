// Connections to the chat services, each in a worker of its own: opened once, kept standing until closed. `address`
// tells where to, and is empty until that is known; when it changes, another connection goes there.
//
//   const chat = openConnection({ address, protocol: token, healthEvery: 5000, greeting: [] }, take);
//   chat.say(text);                        // goes out now, or as soon as a connection stands
//   if (!(await chat.write(text))) …       // goes out now or with the attempt under way; false: it never did
//   if (!(await chat.deliver(text))) …     // the same; true: the service has it for sure
//
//   chat.greetAnew(greeting);              // by another connection; what the present one still says is heard
//
// `take` gets every frame, also "im.connect", which begins each new connection, and "im.health". For somebody
// else's token, close it and open another. `onDoubt` is run when the service lets nobody in, or perhaps only this
// token no more.
import { reaction } from 'mobx';
import { isAppHidden } from './app_visibility';
import type { Order, Report } from './connection_worker';
import { type ConnectionOptions, KeepAlive } from './keep_alive';
import { reach } from './relay';

const TRY_AGAIN_AFTER = 3000;
/**
 * Milliseconds that a text may take to be stored once those before it are. Some browsers' databases hang for ever, and a
 * dead line would go unnoticed, as no sign of life is asked for meanwhile.
 */
const LONGEST_TAKING = 60_000;

interface Options extends Omit<ConnectionOptions, 'address'> {
  /** Observable. */
  address: () => string;
}

type Take = (text: string) => void | Promise<void>;

export interface Connection {
  /** Whether the service has it, once there was a connection. */
  say(text: string): Promise<boolean>;
  /** Whether it went out. On a connection that is dead, but not yet known to be, it is lost all the same. */
  write(text: string): Promise<boolean>;
  /** Whether the service has it. */
  deliver(text: string): Promise<boolean>;
  /** For whoever speaks from now on. */
  greetAnew(greeting: string[]): void;
  close(): void;
}

interface Movable extends Connection {
  moveTo: (address: string) => void;
}

export function openConnection({ address, ...options }: Options, take: Take, onDoubt = () => {}): Connection {
  const open = typeof Worker === 'undefined' ? openHere : openInWorker;
  const reachable = () => address() && reach(address());
  const connection = open({ ...options, address: reachable() }, take, onDoubt);
  const stopFollowing = reaction(reachable, connection.moveTo);
  return {
    ...connection,
    close() {
      stopFollowing();
      connection.close();
    },
  };
}

function openHere(options: ConnectionOptions, take: Take, onDoubt: () => void): Movable {
  const connection = new KeepAlive(options, take, onDoubt);
  connection.open();
  return {
    say: (text) => new Promise((resolve) => connection.say(text, resolve)),
    write: (text) => new Promise((resolve) => connection.write(text, resolve)),
    deliver: (text) => new Promise((resolve) => connection.deliver(text, resolve)),
    greetAnew: (greeting) => connection.greetAnew(greeting),
    moveTo: (address) => connection.moveTo(address),
    close: () => connection.close(),
  };
}

function openInWorker(options: ConnectionOptions, take: Take, onDoubt: () => void): Movable {
  const writes = new Map<number, (isDone: boolean) => void>();
  let lastId = 0;
  let isOpen = true;
  /** Whether all that came until now is stored. */
  let taken = Promise.resolve(true);

  const receive = (news: Exclude<Report, 'ready'>) => {
    if (news === 'doubt') {
      if (isOpen) onDoubt();
      return;
    }
    if (news === 'taken?') {
      taken = taken.then((isSafe) => {
        tell(isSafe ? 'taken' : 'untaken');
        // What isn't will be told again.
        return true;
      });
      return;
    }
    if ('id' in news) {
      writes.get(news.id)?.(news.isDone);
      writes.delete(news.id);
      return;
    }
    for (const text of news.texts) {
      const taking = isOpen && take(text);
      // A room's lines are taken at once, a thousand of them in a second.
      if (!(taking instanceof Promise)) continue;
      const end = Promise.allSettled([taking]);
      taken = taken.then((isSafe) => isSafe && isDoneWithin(LONGEST_TAKING, end));
    }
  };
  const tell = startWorker(receive, () => isOpen);
  tell({ open: options });
  const stopWatching = reaction(isAppHidden, (isHidden) => !isHidden && tell('wake'));
  const ask = (order: (id: number) => Order) =>
    new Promise<boolean>((resolve) => {
      if (!isOpen) {
        resolve(false);
        return;
      }
      writes.set(++lastId, resolve);
      tell(order(lastId));
    });
  return {
    say: (text) => ask((id) => ({ say: text, id })),
    write: (text) => ask((id) => ({ write: text, id })),
    deliver: (text) => ask((id) => ({ deliver: text, id })),
    greetAnew: (greeting) => tell({ greetAnew: greeting }),
    moveTo: (address) => tell({ moveTo: address }),
    close() {
      // The worker ends by itself once the last words are out, and tells until then what it couldn't write.
      isOpen = false;
      stopWatching();
      tell('close');
    },
  };
}

function isDoneWithin(time: number, work: Promise<unknown>): Promise<boolean> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(false), time);
    void work.then(() => {
      clearTimeout(timer);
      resolve(true);
    });
  });
}

/** On a bad network the worker's code may not come at the first try. What it is told waits until it is there. */
function startWorker(receive: (news: Exclude<Report, 'ready'>) => void, isWanted: () => boolean) {
  let worker: Worker | null = null;
  const waiting: Order[] = [];
  const start = () => {
    const coming = new Worker(new URL('./connection_worker.ts', import.meta.url), { type: 'module' });
    coming.onmessage = ({ data: news }: MessageEvent<Report>) => {
      if (news !== 'ready') {
        receive(news);
        return;
      }
      worker = coming;
      for (const order of waiting.splice(0)) coming.postMessage(order);
    };
    coming.onerror = () => {
      if (worker) return;
      coming.terminate();
      for (const order of waiting.splice(0)) {
        if (typeof order === 'object' && 'id' in order && !('say' in order))
          receive({ id: order.id, isDone: false });
        else waiting.push(order);
      }
      setTimeout(() => isWanted() && start(), TRY_AGAIN_AFTER);
    };
  };
  start();
  return (order: Order) => {
    if (worker) worker.postMessage(order);
    else waiting.push(order);
  };
}
