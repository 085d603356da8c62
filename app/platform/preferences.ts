// Small values that the browser keeps. Where it refuses (private windows, a full store), they last this run.
const PREFIX = 'sp:';
const unsaved = new Map<string, string>();
/** The backend has these as well: they make room for what it hasn't, such as who is signed in. */
const FETCHED = [
  'lastRooms',
  'lastBanners',
  'searchHotKey',
  'anchorGrade',
  'userGrade',
  'glVideoType',
  'newsType',
  'roomType',
];

function isSaved(key: string, value: string): boolean {
  try {
    localStorage.setItem(PREFIX + key, value);
    return true;
  } catch {
    return false;
  }
}

/** Makes it last this run only. False when there was none. */
function giveUp(key: string): boolean {
  const value = preferences.get(key);
  if (value === null || unsaved.has(key)) return false;
  preferences.remove(key);
  unsaved.set(key, value);
  return true;
}

export const preferences = {
  get(key: string): string | null {
    const kept = unsaved.get(key);
    if (kept !== undefined) return kept;
    try {
      return localStorage.getItem(PREFIX + key);
    } catch {
      return null;
    }
  },

  set(key: string, value: string): void {
    const isKept =
      isSaved(key, value) ||
      (!FETCHED.includes(key) && FETCHED.some((other) => giveUp(other) && isSaved(key, value)));
    if (isKept) unsaved.delete(key);
    else unsaved.set(key, value);
  },

  remove(key: string): void {
    unsaved.delete(key);
    try {
      localStorage.removeItem(PREFIX + key);
    } catch {
      // Nothing was stored there.
    }
  },

  keys(): string[] {
    let stored: string[] = [];
    try {
      stored = Object.keys(localStorage).filter((key) => key.startsWith(PREFIX));
    } catch {
      // Nothing is stored there.
    }
    return [...new Set([...stored.map((key) => key.slice(PREFIX.length)), ...unsaved.keys()])];
  },

  /** Another tab of the app changed a value, or may have while the browser kept this page for the way back. */
  onForeignChange(handler: (key: string) => void): void {
    if (typeof window === 'undefined') return;
    window.addEventListener('pageshow', ({ persisted }) => {
      if (persisted) preferences.keys().forEach(handler);
    });
    window.addEventListener('storage', (event) => {
      if (event.key?.startsWith(PREFIX)) handler(event.key.slice(PREFIX.length));
    });
  },
};
