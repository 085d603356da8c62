// One open SQLite database: in the worker that holds its file, or in memory.
import init, { type Database, type Sqlite3Static, type SqlValue } from '@sqlite.org/sqlite-wasm';
import type { Row, Schema, Statement } from './database';

const IO_ERROR = 10;
const FULL = 13;

let loading: Promise<Sqlite3Static> | undefined;

export function loadSqlite(): Promise<Sqlite3Static> {
  loading ??= init();
  return loading;
}

export class Sqlite {
  constructor(
    private readonly sqlite3: Sqlite3Static,
    private database: Database,
  ) {}

  static async inMemory(schema: Schema): Promise<Sqlite> {
    const sqlite3 = await loadSqlite();
    const made = new Sqlite(sqlite3, new sqlite3.oo1.DB(':memory:'));
    made.create(schema);
    return made;
  }

  /** Gives a new database its tables. */
  create({ version, tables }: Schema): void {
    if (this.database.selectValue('PRAGMA user_version') !== 0) return;
    this.transaction([...tables, `PRAGMA user_version = ${version}`].map((sql) => ({ sql })));
  }

  query({ sql, values = [] }: Statement): Row[] {
    return this.database.selectObjects(sql, values).map((row) => row as Row);
  }

  transaction(statements: readonly Statement[]): void {
    this.database.transaction(() => this.run(statements));
  }

  /** Many transactions for the price of one: each is done whole or not at all. Gives what went wrong in each. */
  transactions(all: readonly (readonly Statement[])[]): unknown[] {
    return this.database.transaction(() =>
      all.map((statements) => {
        try {
          this.database.savepoint(() => this.run(statements));
          return undefined;
        } catch (fault) {
          if (isStorageFault(fault)) throw fault;
          return fault;
        }
      }),
    );
  }

  /** Leaves a file that takes nothing more, and goes on with what it held. */
  moveToMemory(): void {
    const { capi, wasm, oo1 } = this.sqlite3;
    const image = capi.sqlite3_js_db_export(this.database);
    // Memory has no write-ahead log; these two bytes say whether the database keeps one.
    image[18] = image[19] = 1;
    const memory = new oo1.DB(':memory:');
    const start = wasm.allocFromTypedArray(image);
    const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
    const size = image.byteLength;
    memory.checkRc(capi.sqlite3_deserialize(memory.pointer!, 'main', start, size, size, flags));
    this.database.close();
    this.database = memory;
  }

  /** All that another database of the same tables holds, in place of what has the same keys here. */
  take(other: Sqlite): void {
    const tables = other.query({ sql: "SELECT name FROM sqlite_master WHERE type = 'table'" });
    this.transaction(
      tables.flatMap(({ name }) =>
        other.query({ sql: `SELECT * FROM ${name}` }).map((row) => ({
          sql: `INSERT OR REPLACE INTO ${name} VALUES (${Object.keys(row)
            .map(() => '?')
            .join()})`,
          values: Object.values(row),
        })),
      ),
    );
  }

  close(): void {
    this.database.close();
  }

  private run(statements: readonly Statement[]): void {
    for (const { sql, values = [] } of statements) {
      if (values.length > 0) this.database.exec({ sql, bind: values as SqlValue[] });
      else this.database.exec(sql);
    }
  }
}

/** Whether the storage refused, and not the statement. */
export function isStorageFault(fault: unknown): boolean {
  const code = typeof fault === 'object' && fault !== null && 'resultCode' in fault ? fault.resultCode : 0;
  return typeof code === 'number' && [IO_ERROR, FULL].includes(code & 0xff);
}
