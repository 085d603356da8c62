// A database for what runs without a browser: the same SQLite, in memory and beside nothing.
import type { Database, Schema } from './database';
import { Sqlite } from './sqlite';

export async function openMemoryDatabase(schema: Schema): Promise<Database> {
  const sqlite = await Sqlite.inMemory(schema);
  return {
    query: async (statement) => sqlite.query(statement),
    transaction: async (statements) => sqlite.transaction(statements),
    close: () => sqlite.close(),
  };
}
