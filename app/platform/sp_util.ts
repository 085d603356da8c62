// The preference store: small values that survive a restart. Reads never fail, they have defaults.
// Screens that read here are drawn again when the value changes.
import { type IAtom, createAtom } from 'mobx';
import { preferences } from './preferences';

type JsonMap = { [key: string]: unknown };

let isOpen = false;

const atoms = new Map<string, IAtom>();

function atomOf(key: string): IAtom {
  const atom = atoms.get(key) ?? createAtom(key);
  atoms.set(key, atom);
  return atom;
}

/** Also to who reads all that stand under "name/…". */
function tellChange(key: string): void {
  for (const name of [key, key.split('/')[0]]) atoms.get(name)?.reportChanged();
}

preferences.onForeignChange(tellChange);

function read(key: string): unknown {
  atomOf(key).reportObserved();
  if (!isOpen) return undefined;
  const stored = preferences.get(key);
  if (stored === null) return undefined;
  try {
    return JSON.parse(stored);
  } catch {
    return undefined;
  }
}

function write(key: string, value: unknown): void {
  if (!isOpen) return;
  if (value === null || value === undefined) preferences.remove(key);
  else preferences.set(key, JSON.stringify(value));
  tellChange(key);
}

function asMap(value: unknown): JsonMap | null {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : null;
}

export const SpUtil = {
  /** Opens the store; until then getters give defaults and writers do nothing. */
  async getInstance(): Promise<void> {
    isOpen = true;
  },

  getString(key: string): string {
    const value = read(key);
    return typeof value === 'string' ? value : '';
  },
  putString(key: string, value: string | null): void {
    write(key, value);
  },

  getInt(key: string): number {
    const value = read(key);
    return typeof value === 'number' ? value : 0;
  },
  putInt(key: string, value: number): void {
    write(key, value);
  },

  getBool(key: string, defValue = false): boolean {
    const value = read(key);
    return typeof value === 'boolean' ? value : defValue;
  },
  putBool(key: string, value: boolean): void {
    write(key, value);
  },

  getStringList(key: string): string[] {
    const value = read(key);
    return Array.isArray(value) ? value.filter((each) => typeof each === 'string') : [];
  },
  putStringList(key: string, value: string[] | null): void {
    write(key, value);
  },

  /** A record in its JSON form (`Record.toJson`); its reader is the record's `fromJson`. */
  getObject(key: string): JsonMap | null {
    return asMap(read(key));
  },
  putObject(key: string, value: object | null): void {
    write(key, value ?? '');
  },

  /**
   * All that were put under "name/…", in no order. Two windows that add one at the same moment lose none, as they would
   * from a list.
   */
  getObjects(name: string): JsonMap[] {
    atomOf(name).reportObserved();
    const keys = preferences.keys().filter((key) => key.startsWith(`${name}/`));
    return keys.map((key) => asMap(read(key))).filter((each) => each !== null);
  },

  getObjectList(key: string): JsonMap[] | null {
    const value = read(key);
    return Array.isArray(value) ? value.map(asMap).filter((each) => each !== null) : null;
  },
  putObjectList(key: string, value: object[] | null): void {
    write(key, value);
  },
};
