// SQLite databases on the phone's private file system. One window has a database at a time. Another window gets one
// that lasts as long as the page, until it can take the file over; so does a browser without such storage or room.
import { isAppFrozen } from './app_visibility';
import type { Answer, Order } from './database_worker';
import { DATABASES, findFolder, lockOf } from './private_folders';

export type Value = string | number | null;
export type Row = Record<string, Value>;

export interface Statement {
  sql: string;
  values?: readonly Value[];
}

export interface Schema {
  version: number;
  /** The statements that create a new database's tables. */
  tables: readonly string[];
  /** Those that create an index unless it is there, also in databases of earlier releases. */
  indexes?: readonly string[];
}

export interface Database {
  query(statement: Statement): Promise<Row[]>;
  /** Runs all of them, or none. */
  transaction(statements: readonly Statement[]): Promise<void>;
  close(): void;
}

/** Where what is written outlives the page: in this window, only in another one, or nowhere. */
export type Keeping = 'here' | 'elsewhere' | 'nowhere';

export interface DatabaseOptions {
  folder: string;
  name: string;
  schema: Schema;
  /** Nothing is told of a database that is kept here from the beginning. */
  onChange: (keeping: Keeping) => void;
  /** Nobody looks at this window, and another wants the file. True if the database was closed for it. */
  onWanted?: () => boolean;
}

/** The folders that hold databases on this phone. */
export async function databaseFolders(): Promise<string[]> {
  const names: string[] = [];
  for await (const name of (await findFolder(DATABASES)).keys()) names.push(decodeURIComponent(name));
  return names;
}

export async function openDatabase(options: DatabaseOptions): Promise<Database> {
  const { onChange, onWanted = () => false, ...where } = options;
  void navigator.storage?.persist?.();
  const worker = new Worker(new URL('./database_worker.ts', import.meta.url), { type: 'module' });
  const waiting = new Map<number, { resolve: (rows: Row[]) => void; reject: (fault: Error) => void }>();
  let asked = 0;
  let isElsewhere = false;
  worker.onmessage = ({ data }: MessageEvent<Answer>) => {
    if ('keeping' in data) {
      isElsewhere = data.keeping === 'elsewhere';
      onChange(data.keeping);
      return;
    }
    const question = waiting.get(data.id);
    waiting.delete(data.id);
    if ('fault' in data) question?.reject(new Error(data.fault));
    else question?.resolve(data.rows);
  };
  worker.onerror = () => {
    for (const question of waiting.values()) question.reject(new Error('The database ended'));
    waiting.clear();
  };
  const ask = (order: Order) =>
    new Promise<Row[]>((resolve, reject) => {
      waiting.set(++asked, { resolve, reject });
      worker.postMessage({ id: asked, order });
    });

  try {
    await ask({ open: where });
  } catch (fault) {
    worker.terminate();
    throw fault;
  }
  const others = new BroadcastChannel(lockOf(where.folder));
  others.onmessage = ({ data }) => {
    if (data !== 'whose?' || isElsewhere) return;
    if (!document.hidden) others.postMessage('mine');
    // What a frozen worker was asked it never does.
    else if ((isAppFrozen() || waiting.size === 0) && onWanted()) {
      others.close();
      worker.terminate();
    }
  };
  return {
    query: (statement) => ask({ query: statement }),
    transaction: async (statements) => {
      await ask({ transaction: statements });
    },
    // The worker ends once it has done what it was asked before.
    close: () => {
      others.close();
      void ask({ close: true });
    },
  };
}
