// The one way to exchange records with the backend: a table of key and kind gives a record's type,
// strict reading and writing in order. Records are plain objects. A field is null where the backend leaves it
// out, or empty (`''`, 0, false, no rows) if it is marked `always`.

export type Json = null | boolean | number | string | Json[] | JsonObject;
export type JsonObject = { [key: string]: Json };

interface PlainValues {
  int: number;
  real: number;
  text: string;
  truth: boolean;
  any: Json;
  ints: number[];
  texts: string[];
  /** Tables whose columns are known by their position. */
  rows: Json[][];
  textRows: string[][];
}
type PlainKind = keyof PlainValues;

interface Field {
  kind: PlainKind | 'one' | 'list';
  // `void` keeps TypeScript from looking into the function too early, so that a record may hold itself.
  record?: () => void;
  required?: boolean;
  notRead?: boolean;
  notWritten?: boolean;
  initial?: Json;
  always?: boolean;
}
type Fields = Record<string, Field>;

type ValueOf<F> = F extends { kind: infer K extends PlainKind }
  ? PlainValues[K]
  : F extends { kind: 'one'; record: () => infer R }
    ? RecordOf<R>
    : F extends { kind: 'list'; record: () => infer R }
      ? RecordOf<R>[]
      : never;

export type RecordOf<R> =
  R extends RecordType<infer F>
    ? { -readonly [K in keyof F]: ValueOf<F[K]> | (F[K] extends { always: true } ? never : null) }
    : never;

type Values<F> = { [K in keyof F]?: ValueOf<F[K]> | null };

export interface RecordType<F> {
  readonly fields: F;
  /** Reads a decoded JSON object; throws `RecordError` when a value is of another kind. */
  fromJson(json: unknown): RecordOf<RecordType<F>>;
  listFromJson(json: unknown): RecordOf<RecordType<F>>[];
  fromText(text: string): RecordOf<RecordType<F>>;
  listFromText(text: string): RecordOf<RecordType<F>>[];
  toJson(record: RecordOf<RecordType<F>>): JsonObject;
  /** A new record; fields that aren't given are as if the backend had left them out. */
  create(values?: Values<F>): RecordOf<RecordType<F>>;
  /** A copy that says nothing of a field, nor of what its source has left out. */
  without(record: RecordOf<RecordType<F>>, field: keyof F): RecordOf<RecordType<F>>;
}

export class RecordError extends Error {
  override name = 'RecordError';

  constructor(
    readonly record: string,
    readonly key: string | null,
    problem: string,
  ) {
    super(`${key === null ? record : `${record}.${key}`}: ${problem}`);
  }
}

export const int = { kind: 'int' } as const;
export const real = { kind: 'real' } as const;
export const text = { kind: 'text' } as const;
export const truth = { kind: 'truth' } as const;
/** Taken as it comes. */
export const any_ = { kind: 'any' } as const;
export const ints = { kind: 'ints' } as const;
export const texts = { kind: 'texts' } as const;
export const rows = { kind: 'rows' } as const;
export const textRows = { kind: 'textRows' } as const;

export function one<R extends () => void>(record: R) {
  return { kind: 'one', record } as const;
}

export function listOf<R extends () => void>(record: R) {
  return { kind: 'list', record } as const;
}

/** Reading fails when the key is missing or null. */
export function required<F extends Field>(field: F) {
  return { ...field, required: true };
}

/** Never null: what the backend leaves out is empty, zero, false or a list without rows. */
export function always<const F extends Field>(field: F) {
  return { ...field, always: true } as const;
}

/** Belongs to the screens alone: neither read nor written. */
export function pageState<F extends Field>(field: F) {
  return { ...field, notRead: true, notWritten: true };
}

/** Written, but never read: every new record starts with `initial`. */
export function startsAs<F extends Field>(field: F, initial: Json) {
  return { ...field, notRead: true, initial };
}

interface Options {
  /** The JSON key of a field, where it isn't the field's own name. */
  keyOf?: (field: string) => string;
  /** Keys whose kind is checked although the record doesn't keep them. */
  alsoCheck?: Fields;
  /** Writes nested records that are null as null; usually their keys are left out. */
  writesNullRecords?: boolean;
}

type AnyRecord = Record<string, unknown>;
interface AnyRecordType {
  fromJson(json: unknown): AnyRecord;
  toJson(record: unknown): JsonObject;
}

const isText = (value: unknown) => typeof value === 'string';
const isList = (value: unknown): value is unknown[] => Array.isArray(value);
const isListOf = (accepted: (value: unknown) => boolean) => (value: unknown) =>
  isList(value) && value.every(accepted);

/** Those of a field that is `always` there, new for each record. */
const EMPTY: Partial<Record<Field['kind'], () => Json>> = {
  int: () => 0,
  real: () => 0,
  text: () => '',
  truth: () => false,
};
const emptyOf = ({ kind, always: isAlways }: Field) => (isAlways ? (EMPTY[kind]?.() ?? []) : null);

/** A list that is null has no entries, which says something. */
const isLeftOut = (value: unknown, { kind, always: isAlways }: Field) =>
  value === undefined || (value === null && !(isAlways && !EMPTY[kind]));

/** What a record's source didn't say: `always` hides it. */
const gaps = new WeakMap<object, ReadonlySet<string>>();
export const leftOut = (source: object): ReadonlySet<string> => gaps.get(source) ?? new Set();

const accepts: Record<PlainKind, (value: unknown) => boolean> = {
  // JSON.parse doesn't tell 1.0 from 1, so whole numbers and reals can't be stricter than this.
  int: Number.isInteger,
  real: Number.isFinite,
  text: isText,
  truth: (value) => typeof value === 'boolean',
  any: () => true,
  ints: isListOf(Number.isInteger),
  texts: isListOf(isText),
  rows: isList,
  textRows: isList,
};
/** Of lists whose entries stand for themselves. */
const acceptsEntry: Partial<Record<Field['kind'], (value: unknown) => boolean>> = {
  rows: isList,
  textRows: isListOf(isText),
};

export function record<const F extends Fields>(
  name: string,
  fields: F,
  options: Options = {},
): RecordType<F> {
  const keyOf = options.keyOf ?? ((field: string) => field);
  const table = Object.entries<Field>(fields).map(([field, rule]) => ({ field, key: keyOf(field), rule }));
  const checked = Object.entries(options.alsoCheck ?? {});

  function read(key: string, value: unknown, rule: Field): unknown {
    if (value === undefined || value === null) {
      if (rule.required) throw new RecordError(name, key, 'is missing');
      return emptyOf(rule);
    }
    if (rule.kind === 'one') return nested(rule).fromJson(value);
    const isFit = rule.kind === 'list' ? isList(value) : accepts[rule.kind](value);
    if (!isFit) throw new RecordError(name, key, `expected ${rule.kind}, got ${kindName(value)}`);
    if (rule.kind === 'list') return readList(value, nested(rule).fromJson);
    const isEntry = acceptsEntry[rule.kind];
    return isEntry && isList(value) ? value.filter(isEntry) : value;
  }

  function fromJson(json: unknown): AnyRecord {
    if (!isObject(json)) throw new RecordError(name, null, `expected object, got ${kindName(json)}`);
    for (const [key, rule] of checked) read(key, json[key], rule);
    const result: AnyRecord = {};
    gaps.set(
      result,
      new Set(table.filter(({ key, rule }) => isLeftOut(json[key], rule)).map(({ field }) => field)),
    );
    for (const { field, key, rule } of table) {
      result[field] = rule.notRead ? (rule.initial ?? null) : read(key, json[key], rule);
    }
    return result;
  }

  function toJson(values: AnyRecord): JsonObject {
    const json: JsonObject = {};
    for (const { field, key, rule } of table) {
      if (rule.notWritten) continue;
      const value = values[field] ?? null;
      if (rule.kind !== 'one' && rule.kind !== 'list') json[key] = plainCopy(value as Json);
      else if (Array.isArray(value)) json[key] = value.map((element) => nested(rule).toJson(element));
      else if (value !== null) json[key] = nested(rule).toJson(value);
      else if (options.writesNullRecords) json[key] = null;
    }
    return json;
  }

  const listFromJson = (json: unknown) => readList(json, fromJson);

  function decode(jsonText: string): unknown {
    try {
      return JSON.parse(jsonText);
    } catch {
      throw new RecordError(name, null, 'not a JSON text');
    }
  }

  const type = {
    fields,
    fromJson,
    listFromJson,
    toJson,
    fromText: (jsonText: string) => fromJson(decode(jsonText)),
    listFromText: (jsonText: string) => listFromJson(decode(jsonText)),
    create(values: AnyRecord = {}) {
      const created = Object.fromEntries(
        table.map(({ field, rule }) => [field, values[field] ?? rule.initial ?? emptyOf(rule)]),
      );
      gaps.set(
        created,
        new Set(table.map(({ field }) => field).filter((field) => (values[field] ?? null) === null)),
      );
      return created;
    },
    without(source: AnyRecord, omitted: string) {
      const told = Object.entries(source).filter(
        ([field]) => field !== omitted && !leftOut(source).has(field),
      );
      return type.create(Object.fromEntries(told));
    },
  };
  // The table decides the fields at run time exactly as `RecordOf` does for the compiler.
  return type as unknown as RecordType<F>;
}

/** An entry that can't be read is left out, and takes no other with it. */
export function readList<T>(json: unknown, read: (entry: unknown) => T): T[] {
  // So comes an empty list from some backends, or as nothing at all.
  if (json === null || json === undefined || json === '') return [];
  if (!isList(json)) throw new RecordError('list', null, `got ${kindName(json)}`);
  return json.flatMap((entry) => {
    try {
      return [read(entry)];
    } catch (fault) {
      console.warn('Unreadable entry:', fault instanceof Error ? fault.message : fault);
      return [];
    }
  });
}

/** For what people on other phones may have written: `otherwise` in place of what can't be read. */
export function readOr<T>(otherwise: T, read: () => T): T {
  try {
    return read();
  } catch {
    return otherwise;
  }
}

/** Reads a dictionary answer: JSON, often inside a JSON string or two. Text that isn't JSON stays text. */
export function readDict(answer: unknown): Json {
  // What `JSON.parse` has read, or can.
  let value = answer as Json;
  while (typeof value === 'string') {
    try {
      value = JSON.parse(value) as Json;
    } catch {
      break;
    }
  }
  return value;
}

/** Reads a number, which may come as a text. */
export function readNumber(answer: unknown): number {
  const number = readDict(answer);
  if (typeof number !== 'number') throw new TypeError('not a number');
  return number;
}

/** A dictionary answer that holds settings; null for anything but an object. */
export function readSettings(answer: unknown): JsonObject | null {
  const value = readDict(answer);
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? value : null;
}

function nested(rule: Field): AnyRecordType {
  return rule.record?.() as unknown as AnyRecordType;
}

/** Observable values are proxies, which workers and databases refuse. */
function plainCopy(value: Json): Json {
  if (Array.isArray(value)) return value.map(plainCopy);
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, plainCopy(inner)]));
}

function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

function kindName(value: unknown): string {
  if (value === null) return 'null';
  return Array.isArray(value) ? 'list' : typeof value;
}
