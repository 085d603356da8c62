// Holds one database beside the page: only workers may write files without waiting.
import type { SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import type { DatabaseOptions, Keeping, Row, Statement } from './database';
import { DATABASES, findFolder, lockOf } from './private_folders';
import { Sqlite, isStorageFault, loadSqlite } from './sqlite';

interface Sign {
  getSize(): number;
  close(): void;
}

declare global {
  interface FileSystemFileHandle {
    /** In workers only. */
    createSyncAccessHandle(): Promise<Sign>;
  }
}

type Place = Omit<DatabaseOptions, 'onChange' | 'onWanted'>;
export type Order =
  { open: Place } | { query: Statement } | { transaction: readonly Statement[] } | { close: true };
export type Answer = { id: number; rows: Row[] } | { id: number; fault: string } | { keeping: Keeping };

/** A page that was just reloaded may still hold its files for a moment. */
const PATIENCE = 3000;
/** In milliseconds, how soon a living window says that it has the files, or lets them go. */
const ANSWERS_WITHIN = 200;
/** How often a window without the files asks for them. What it hears meanwhile may be nowhere else. */
const ASKS_EVERY = 2000;

/**
 * In a private window the browser forgets all files once nobody has looked for any in ten minutes, open ones too.
 * Looking now and then keeps them; a phone that slept finds them gone.
 */
const LOOKS_EVERY = 120_000;
const MOST_SIGNS = 9;

let sqlite: Sqlite;
let place: Place;
let filesOpened = 0;
/** `sign` is an empty file beside the database. Once the browser has forgotten it, its size is nonsense. */
let files: { pool: SAHPoolUtil; sign: Sign } | undefined;
let keeping: Keeping = 'here';
/** Those that came in one go are written in one go: the disk takes its time for each writing. */
let unwritten: { id: number; transaction: readonly Statement[] }[] = [];

const tell = (answer: Answer) => postMessage(answer);
const tellFault = (id: number, fault: unknown) =>
  tell({ id, fault: fault instanceof Error ? fault.message : String(fault) });

async function open(): Promise<Sqlite> {
  const patience = new AbortController();
  setTimeout(() => patience.abort(), PATIENCE);
  void askOthers(place.folder, patience);
  const owning = tryToOwn(place.folder, patience.signal).finally(() => patience.abort());
  // Without SQLite, which a lost network can withhold, there is no database of any kind.
  const [own] = await Promise.all([owning, loadSqlite()]);
  if (!own) {
    say('elsewhere');
    void moveToFile();
    return Sqlite.inMemory(place.schema);
  }
  try {
    return await openFile();
  } catch (fault) {
    console.warn('The database is not kept:', fault);
    say('nowhere');
    return Sqlite.inMemory(place.schema);
  }
}

/** Once the window that has the file closes, or lies out of sight, this one goes on with it. */
async function moveToFile(): Promise<void> {
  const channel = new BroadcastChannel(lockOf(place.folder));
  do {
    await new Promise((resolve) => setTimeout(resolve, ASKS_EVERY));
    channel.postMessage('whose?');
    // Asks anew each time: a request that goes on waiting could be granted while the browser has frozen this window, which
    // would then keep the file from all others.
  } while (!(await tryToOwn(place.folder, AbortSignal.timeout(ANSWERS_WITHIN))));
  channel.close();
  if (await goOnInFile()) say('here');
}

async function goOnInFile(): Promise<boolean> {
  try {
    const file = await openFile();
    file.take(sqlite);
    sqlite.close();
    sqlite = file;
    return true;
  } catch (fault) {
    console.warn('The database is not kept:', fault);
    say('nowhere');
    return false;
  }
}

async function openFile(): Promise<Sqlite> {
  const { folder, name, schema } = place;
  const sqlite3 = await loadSqlite();
  // The library would delete them all where it can't open one of them now.
  FileSystemDirectoryHandle.prototype.removeEntry = () => Promise.reject(new Error('Messages stay'));
  const directory = `${DATABASES}/${encodeURIComponent(folder)}`;
  const pool = await withoutTrial(() =>
    sqlite3.installOpfsSAHPoolVfs({ directory, name: `${directory} ${++filesOpened}` }),
  );
  const file = new pool.OpfsSAHPoolDb(`/${name}`);
  // Waits for the disk only now and then: what is written outlives the app's end, though not an empty battery.
  file.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL');
  const opened = new Sqlite(sqlite3, file);
  opened.create(schema);
  const sign = await putSign(await findFolder(directory));
  files = sign && { pool, sign };
  return opened;
}

/**
 * The library begins by making a file, to find out about browsers that are too old for the app. Full storage refuses
 * that, and can still be read. What `open` asks of the storage at once is therefore answered here.
 */
function withoutTrial<T>(open: () => T): T {
  const file = { createSyncAccessHandle: async () => ({ close: () => {} }) };
  const folder = { getFileHandle: async () => file, removeEntry: async () => {} };
  Object.defineProperty(navigator.storage, 'getDirectory', { configurable: true, value: async () => folder });
  try {
    return open();
  } finally {
    Reflect.deleteProperty(navigator.storage, 'getDirectory');
  }
}

/** Names that the browser has forgotten stay useless for as long as the private window is open. */
async function putSign(folder: FileSystemDirectoryHandle): Promise<Sign | undefined> {
  for (let number = 1; number <= MOST_SIGNS; number++) {
    const file = await folder.getFileHandle(`sign${number}`, { create: true });
    const sign = await file.createSyncAccessHandle();
    if (sign.getSize() === 0) return sign;
    sign.close();
  }
  return undefined;
}

/** What was read or written lately is still known then. It goes on in memory, and soon in a new file. */
function leaveForgottenFile(): void {
  if (!files || files.sign.getSize() === 0) return;
  sqlite.moveToMemory(place.schema);
  // The browser gives their names to new files, which must not be in use.
  files.sign.close();
  files.pool.pauseVfs();
  files = undefined;
  void goOnInFile();
}

/** Who only holds the files because its page has just gone says nothing any more, or at most once. */
async function askOthers(folder: string, patience: AbortController): Promise<void> {
  const channel = new BroadcastChannel(lockOf(folder));
  let answers = 0;
  channel.onmessage = ({ data }) => void (answers += data === 'mine' ? 1 : 0);
  while (answers < 2 && !patience.signal.aborted) {
    channel.postMessage('whose?');
    await new Promise((resolve) => setTimeout(resolve, ANSWERS_WITHIN));
  }
  channel.close();
  patience.abort();
}

/** Until this worker ends. False when another window still has the folder once the signal comes. */
function tryToOwn(folder: string, signal: AbortSignal): Promise<boolean> {
  // Over plain http there are neither locks nor files.
  if (!navigator.locks) return Promise.resolve(true);
  return new Promise((resolve) => {
    const hold = () => {
      resolve(true);
      return new Promise(() => {});
    };
    navigator.locks.request(lockOf(folder), { signal }, hold).catch(() => resolve(false));
  });
}

function say(news: Keeping): void {
  keeping = news;
  tell({ keeping });
}

function write(): void {
  const jobs = unwritten;
  unwritten = [];
  if (jobs.length === 0) return;
  try {
    leaveForgottenFile();
    const faults = transactions(jobs.map(({ transaction }) => transaction));
    jobs.forEach(({ id }, index) => {
      if (faults[index] === undefined) tell({ id, rows: [] });
      else tellFault(id, faults[index]);
    });
  } catch (fault) {
    for (const { id } of jobs) tellFault(id, fault);
  }
}

function transactions(all: readonly (readonly Statement[])[]): unknown[] {
  try {
    return sqlite.transactions(all);
  } catch (fault) {
    if (keeping !== 'here' || !isStorageFault(fault)) throw fault;
    sqlite.moveToMemory(place.schema);
    files = undefined;
    say('nowhere');
    return sqlite.transactions(all);
  }
}

addEventListener('message', async ({ data: { id, order } }: MessageEvent<{ id: number; order: Order }>) => {
  if ('transaction' in order) {
    if (unwritten.length === 0) setTimeout(write);
    unwritten.push({ id, ...order });
    return;
  }
  write();
  try {
    if ('open' in order) {
      place = order.open;
      sqlite = await open();
      setInterval(() => void findFolder(DATABASES).catch(() => {}), LOOKS_EVERY);
    } else leaveForgottenFile();
    tell({ id, rows: 'query' in order ? sqlite.query(order.query) : [] });
  } catch (fault) {
    tellFault(id, fault);
  }
  if ('close' in order) {
    sqlite.close();
    close();
  }
});
