// What the backend sends, as it sends it: a key that a record misspells would be lost here.
import { expect, test } from 'vitest';
import type { JsonObject } from './codec';
import samples from './sample_answers.json';

interface Reader {
  fromJson(json: unknown): object;
  toJson(record: object): JsonObject;
}

const files = import.meta.glob<Record<string, Reader>>(['./*.ts', '!./*.test.ts'], { eager: true });
const readers = Object.assign({}, ...Object.values(files)) as Record<string, Reader>;

test.each(Object.entries(samples))('%s', (name, answer) => {
  const reader = readers[name]!;
  expect(reader.toJson(reader.fromJson(answer))).toMatchObject(answer);
});
