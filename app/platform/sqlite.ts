// One open SQLite database: in the worker that holds its file, or in memory.
import init, { type Database, type Sqlite3Static, type SqlValue } from '@sqlite.org/sqlite-wasm';
import type { Row, Schema, Statement, Value } from './database';

const IO_ERROR = 10;
const CORRUPT = 11;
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

  /** Gives a new database its tables, and an older one the indexes that it lacks. */
  create({ version, tables, indexes = [] }: Schema): void {
    if (this.database.selectValue('PRAGMA user_version') === 0)
      this.transaction([...tables, `PRAGMA user_version = ${version}`].map((sql) => ({ sql })));
    try {
      this.transaction(indexes.map((sql) => ({ sql })));
    } catch (fault) {
      // Full storage can still be read, if more slowly.
      console.warn('Without index:', fault);
    }
  }

  query({ sql, values = [] }: Statement): Row[] {
    return this.database.selectObjects(sql, values).map((row) => row as Row);
  }

  transaction(statements: readonly Statement[]): void {
    const [fault] = this.transactions([statements]);
    if (fault !== undefined) throw fault;
  }

  /** Many transactions for the price of one: each is done whole or not at all. Gives what went wrong in each. */
  transactions(all: readonly (readonly Statement[])[]): unknown[] {
    this.database.exec('BEGIN');
    try {
      const faults = all.map((statements) => this.attempt(statements));
      this.database.exec('COMMIT');
      return faults;
    } catch (fault) {
      this.rollBack();
      throw fault;
    }
  }

  /** Leaves a file that takes nothing more, and goes on with what can still be read of it. */
  moveToMemory(schema: Schema): void {
    const memory = new Sqlite(this.sqlite3, new this.sqlite3.oo1.DB(':memory:'));
    memory.create(schema);
    memory.take(this);
    this.database.close();
    this.database = memory.database;
  }

  /** All that another database of the same tables holds, in place of what has the same keys here. */
  take(other: Sqlite): void {
    const tables = this.query({ sql: "SELECT name FROM sqlite_master WHERE type = 'table'" });
    this.transaction(
      tables.flatMap(({ name }) =>
        other.readableRows(String(name)).map((row) => ({
          sql: `INSERT OR REPLACE INTO ${name} VALUES (${row.map(() => '?').join()})`,
          values: row,
        })),
      ),
    );
  }

  close(): void {
    this.database.close();
  }

  /** In their order. Where a part of the file is gone, those after it. */
  private readableRows(table: string): Value[][] {
    const rows: Value[][] = [];
    try {
      const sql = `SELECT * FROM ${table} ORDER BY rowid DESC`;
      this.database.exec({ sql, rowMode: 'array', callback: (row) => void rows.push(row as Value[]) });
    } catch (fault) {
      console.warn(`${table} can't be read to the end:`, fault);
    }
    return rows.reverse();
  }

  /** Gives what is wrong with them, and then none is done. */
  private attempt(statements: readonly Statement[]): unknown {
    let fault: unknown;
    this.database.exec('SAVEPOINT one');
    try {
      this.run(statements);
    } catch (thrown) {
      if (isStorageFault(thrown)) throw thrown;
      this.database.exec('ROLLBACK TO one');
      fault = thrown;
    }
    this.database.exec('RELEASE one');
    return fault;
  }

  private rollBack(): void {
    try {
      this.database.exec('ROLLBACK');
    } catch {
      // Storage that refuses has mostly undone it already. What counts is that it has refused.
    }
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
  return typeof code === 'number' && [IO_ERROR, CORRUPT, FULL].includes(code & 0xff);
}
