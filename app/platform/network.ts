// Whether the phone has a network that leads to the backend, and when there is one again.
import { Lifetime } from '../eventbus/lifetime';
import type { ServiceUrl } from '../http/service_url';
import { growingPause } from './growing_pause';

interface Connection extends EventTarget {
  readonly type?: string;
}

function connection(): Connection | undefined {
  return 'connection' in navigator && navigator.connection instanceof EventTarget
    ? navigator.connection
    : undefined;
}

const FIRST_PAUSE = 5000;
const LONGEST_PAUSE = 60_000;
const PATIENCE = 15_000;

/** Comes from the host itself. */
export const HOST_ANSWER = '/';
/** Comes from the backend, by way of the host: the smallest that it has for everybody. */
const BACKEND_ANSWER: `${typeof ServiceUrl.GET_DICT}?key=ios` = '/api/config/dict?key=ios';

/** The return of a network that the phone had never missed. */
const unannounced = new EventTarget();
let awaited: Promise<void> | null = null;
let returnedAt = -Infinity;
/** How often the network came back since it last was there for a while. */
let returns = 0;

/** The phone says so, which needn't be true yet. */
function isAnnouncedWithin(milliseconds: number): Promise<boolean> {
  return new Promise((resolve) => {
    const life = new Lifetime();
    const end = (isAnnounced: boolean) => {
      life.end();
      resolve(isAnnounced);
    };
    life.after(milliseconds, () => end(false));
    life.listen(window, 'online', () => end(true));
  });
}

async function isAnswered(address: string): Promise<boolean> {
  try {
    const signal = AbortSignal.timeout(PATIENCE);
    // Backends needn't know HEAD.
    const method = address === HOST_ANSWER ? 'HEAD' : 'GET';
    const { status } = await fetch(address, { method, cache: 'no-store', signal });
    return status < 500;
  } catch {
    return false;
  }
}

/** Laptops with a VPN may say for ever that there is none: one that answers is there. */
let answersAllTheSame = false;

async function doubtOffline(): Promise<void> {
  answersAllTheSame = false;
  if (navigator.onLine) return;
  if (await isAnswered(HOST_ANSWER)) tellReturn();
  else void network.awaitReturn();
}

function tellReturn(): void {
  answersAllTheSame = true;
  unannounced.dispatchEvent(new Event('online'));
}

if (typeof document !== 'undefined') {
  void doubtOffline();
  window.addEventListener('offline', doubtOffline);
}

async function lookFor(address: string): Promise<void> {
  if (performance.now() - returnedAt > LONGEST_PAUSE) returns = 0;
  let looks = 0;
  const pause = () => growingPause(looks || returns, FIRST_PAUSE, LONGEST_PAUSE);
  do {
    while (await isAnnouncedWithin(pause())) [looks, returns] = [0, 0];
    looks += 1;
  } while (!(await isAnswered(address)));
  returns += 1;
  awaited = null;
  returnedAt = performance.now();
  tellReturn();
}

export const network = {
  isOffline: () => !navigator.onLine && !answersAllTheSame,

  /** Null unless the phone is surely on Wi-Fi, whose real name no browser tells. */
  wifiName(): string | null {
    return connection()?.type === 'wifi' ? '<unknown ssid>' : null;
  },

  onChange(handler: (isOffline: boolean) => void): () => void {
    const tell = () => handler(network.isOffline());
    window.addEventListener('offline', tell);
    const stopHearing = network.onReturn(tell);
    return () => {
      window.removeEventListener('offline', tell);
      stopHearing();
    };
  },

  /** At once while there is one. */
  async there(): Promise<void> {
    while (network.isOffline()) await isAnnouncedWithin(FIRST_PAUSE);
  },

  /** The phone has a network again, or the backend answers again. */
  onReturn(handler: () => void): () => void {
    const sources = [window, unannounced];
    for (const source of sources) source.addEventListener('online', handler);
    return () => {
      for (const source of sources) source.removeEventListener('online', handler);
    };
  },

  /**
   * For a request that had no answer, or none of the backend's. Phones announce a network before it leads anywhere, and
   * not at all when only the way beyond it was broken. Where one address alone goes on failing, such a return doesn't
   * last, and the next one is awaited longer.
   */
  awaitReturn(address: string = BACKEND_ANSWER): Promise<void> {
    return (awaited ??= lookFor(address));
  },
};
