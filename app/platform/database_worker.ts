// Holds one database beside the page: only workers may write files without waiting.
import type { DatabaseOptions, Row, Statement } from './database';
import { Sqlite, isStorageFault, loadSqlite } from './sqlite';

type Place = Omit<DatabaseOptions, 'onMemoryOnly'>;
export type Order =
  { open: Place } | { query: Statement } | { transaction: readonly Statement[] } | { close: true };
export type Answer = { id: number; rows: Row[] } | { id: number; fault: string } | { isMemoryOnly: true };

/** A page that was just reloaded may still hold its files for a moment. */
const PATIENCE = 3000;

let sqlite: Sqlite;
let isMemoryOnly = false;
/** Those that came in one go are written in one go: the disk takes its time for each writing. */
let unwritten: { id: number; transaction: readonly Statement[] }[] = [];

const tell = (answer: Answer) => postMessage(answer);
const tellFault = (id: number, fault: unknown) =>
  tell({ id, fault: fault instanceof Error ? fault.message : String(fault) });

async function open(place: Place): Promise<Sqlite> {
  try {
    return await openFile(place);
  } catch (fault) {
    console.warn('The database is not kept:', fault);
    sayMemoryOnly();
    return Sqlite.inMemory(place.schema);
  }
}

async function openFile({ folder, name, schema }: Place): Promise<Sqlite> {
  await own(folder);
  const sqlite3 = await loadSqlite();
  const directory = `databases/${encodeURIComponent(folder)}`;
  const files = await sqlite3.installOpfsSAHPoolVfs({ directory, name: directory });
  const file = new files.OpfsSAHPoolDb(`/${name}`);
  // Waits for the disk only now and then: what is written outlives the app's end, though not an empty battery.
  file.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL');
  const opened = new Sqlite(sqlite3, file);
  opened.create(schema);
  return opened;
}

/** Until this worker ends. */
function own(folder: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const hold = () => {
      resolve();
      return new Promise(() => {});
    };
    const signal = AbortSignal.timeout(PATIENCE);
    navigator.locks.request(`database ${folder}`, { signal }, hold).catch(reject);
  });
}

function sayMemoryOnly(): void {
  isMemoryOnly = true;
  tell({ isMemoryOnly });
}

function write(): void {
  const jobs = unwritten;
  unwritten = [];
  if (jobs.length === 0) return;
  try {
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
    if (isMemoryOnly || !isStorageFault(fault)) throw fault;
    sqlite.moveToMemory();
    sayMemoryOnly();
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
    if ('open' in order) sqlite = await open(order.open);
    tell({ id, rows: 'query' in order ? sqlite.query(order.query) : [] });
  } catch (fault) {
    tellFault(id, fault);
  }
  if ('close' in order) {
    sqlite.close();
    close();
  }
});
