// Every record of this folder survives writing and reading, and refuses values of other kinds.
import { expect, test } from 'vitest';
import { RecordError, type JsonObject } from './codec';

interface Field {
  kind: string;
  record?: () => AnyRecordType;
  notRead?: boolean;
  notWritten?: boolean;
}
interface AnyRecordType {
  fields: Record<string, Field>;
  fromText(text: string): object;
  fromJson(json: unknown): object;
  toJson(record: object): JsonObject;
  create(values?: object): object;
}

const files = import.meta.glob<Record<string, unknown>>(['./*.ts', '!./*.test.ts'], { eager: true });
const records = Object.values(files)
  .flatMap((exports) => Object.entries(exports))
  .filter((entry): entry is [string, AnyRecordType] => {
    const value = entry[1];
    return typeof value === 'object' && value !== null && 'fields' in value;
  });

function sample(type: AnyRecordType): object {
  let number = 0;
  const value = ({ kind, record }: Field): unknown => {
    number += 1;
    if (kind === 'one') return sample(record!());
    if (kind === 'list') return [sample(record!()), sample(record!())];
    return {
      int: number,
      real: number + 0.5,
      text: `文${number}`,
      truth: number % 2 === 0,
      any: [number],
      ints: [number, -number],
      texts: ['', `文${number}`],
      rows: [[number, `文${number}`], []],
      textRows: [[`文${number}`], []],
    }[kind];
  };
  const read = Object.entries(type.fields).filter(([, field]) => !field.notRead);
  return type.create(Object.fromEntries(read.map(([name, field]) => [name, value(field)])));
}

test('finds the records', () => expect(records.length).toBeGreaterThan(40));

test.each(records)('%s', (_name, type) => {
  const original = sample(type);
  const written = JSON.stringify(type.toJson(original));
  const copy = type.fromText(written);
  expect(copy).toEqual(original);
  expect(JSON.stringify(type.toJson(copy))).toBe(written);

  const json = type.toJson(original);
  const writtenFields = Object.values(type.fields).filter((field) => !field.notWritten);
  expect(Object.keys(json)).toHaveLength(writtenFields.length);
  for (const [index, key] of Object.keys(json).entries()) {
    const { kind, notRead } = writtenFields[index]!;
    if (notRead || kind === 'any') continue;
    const wrong = { text: 7, ints: ['7'], texts: [7] }[kind] ?? 'seven';
    expect(() => type.fromJson({ ...json, [key]: wrong }), key).toThrow(RecordError);
  }
});
