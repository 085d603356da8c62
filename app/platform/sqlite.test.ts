import { expect, it } from 'vitest';
import { Sqlite, isStorageFault, loadSqlite } from './sqlite';

it('keeps transactions that go together apart when one fails', async () => {
  const sqlite = await Sqlite.inMemory({ version: 1, tables: ['CREATE TABLE t (id INTEGER PRIMARY KEY)'] });
  const insert = (id: number) => ({ sql: 'INSERT INTO t VALUES (?)', values: [id] });
  const faults = sqlite.transactions([[insert(1)], [insert(2), insert(1)], [insert(3)]]);
  expect(faults.map(Boolean)).toEqual([false, true, false]);
  expect(sqlite.query({ sql: 'SELECT id FROM t' })).toEqual([{ id: 1 }, { id: 3 }]);
});

it('goes on in memory with all it held', async () => {
  const schema = { version: 1, tables: ['CREATE TABLE t (id TEXT)'] };
  const sqlite = await Sqlite.inMemory(schema);
  const insert = { sql: 'INSERT INTO t VALUES (?)', values: ['x'.repeat(5000)] };
  sqlite.transaction([insert]);
  sqlite.moveToMemory(schema);
  sqlite.transaction(Array.from({ length: 50 }, () => insert));
  expect(sqlite.query({ sql: 'SELECT count(*) AS count FROM t' })).toEqual([{ count: 51 }]);
});

it('says of a disk that is full at the end of a transaction that the storage refused, and loses nothing', async () => {
  const sqlite3 = await loadSqlite();
  const { capi, oo1, wasm } = sqlite3;
  const disk = new oo1.DB('file:/disk?vfs=memdb');
  const sqlite = new Sqlite(sqlite3, disk);
  const schema = { version: 1, tables: ['CREATE TABLE t (id TEXT)'] };
  sqlite.create(schema);
  const insert = (id: string) => [{ sql: 'INSERT INTO t VALUES (?)', values: [id] }];
  sqlite.transactions([insert('before')]);
  const noneMore = wasm.allocFromTypedArray(new Uint8Array(8));
  capi.sqlite3_file_control(disk, 'main', capi.SQLITE_FCNTL_SIZE_LIMIT, noneMore);

  const jobs = [insert('after'), insert('x'.repeat(50_000))];
  let fault: unknown;
  try {
    sqlite.transactions(jobs);
  } catch (thrown) {
    fault = thrown;
  }
  expect(isStorageFault(fault), String(fault)).toBe(true);
  sqlite.moveToMemory(schema);
  expect(sqlite.transactions(jobs)).toEqual([undefined, undefined]);
  const rows = sqlite.query({ sql: 'SELECT substr(id, 1, 6) AS id FROM t' });
  expect(rows.map(({ id }) => id)).toEqual(['before', 'after', 'xxxxxx']);
});

it('gives an older database its index as soon as the disk has room', async () => {
  const { capi, oo1, wasm } = await loadSqlite();
  const disk = new oo1.DB('file:/old?vfs=memdb');
  const sqlite = new Sqlite(await loadSqlite(), disk);
  const schema = { version: 1, tables: ['CREATE TABLE t (id TEXT)'] };
  sqlite.create(schema);
  sqlite.transaction([{ sql: 'INSERT INTO t VALUES (?)', values: ['x'.repeat(50_000)] }]);
  const limit = (bytes: bigint) => {
    const size = wasm.allocFromTypedArray(new Uint8Array(new BigInt64Array([bytes]).buffer));
    capi.sqlite3_file_control(disk, 'main', capi.SQLITE_FCNTL_SIZE_LIMIT, size);
  };
  const indexes = () => sqlite.query({ sql: "SELECT name FROM sqlite_master WHERE type = 'index'" });
  const newer = { ...schema, indexes: ['CREATE INDEX IF NOT EXISTS i ON t (id)'] };
  limit(0n);
  sqlite.create(newer);
  expect([indexes(), sqlite.query({ sql: 'SELECT length(id) AS length FROM t' })]).toEqual([
    [],
    [{ length: 50_000 }],
  ]);
  limit(1_000_000n);
  for (let start = 0; start < 2; start++) sqlite.create(newer);
  expect(indexes()).toEqual([{ name: 'i' }]);
});

it('takes over what another one holds', async () => {
  const schema = { version: 1, tables: ['CREATE TABLE t (id TEXT PRIMARY KEY, body TEXT)'] };
  const [kept, other] = [await Sqlite.inMemory(schema), await Sqlite.inMemory(schema)];
  const insert = (...values: string[]) => ({ sql: 'INSERT INTO t VALUES (?, ?)', values });
  kept.transaction([insert('a', 'old'), insert('b', 'old')]);
  other.transaction([insert('b', 'new'), insert('c', 'new')]);
  kept.take(other);
  expect(kept.query({ sql: 'SELECT id, body FROM t ORDER BY id' })).toEqual([
    { id: 'a', body: 'old' },
    { id: 'b', body: 'new' },
    { id: 'c', body: 'new' },
  ]);
});
