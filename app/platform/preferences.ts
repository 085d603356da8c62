// Small values that the browser keeps. Where it refuses (private windows, a full store), they last this run.
const PREFIX = 'sp:';
const unsaved = new Map<string, string>();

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
    try {
      localStorage.setItem(PREFIX + key, value);
      unsaved.delete(key);
    } catch {
      unsaved.set(key, value);
    }
  },

  remove(key: string): void {
    unsaved.delete(key);
    try {
      localStorage.removeItem(PREFIX + key);
    } catch {
      // Nothing was stored there.
    }
  },

  /** Another tab of the app changed a value. */
  onForeignChange(handler: (key: string) => void): void {
    if (typeof window === 'undefined') return;
    window.addEventListener('storage', (event) => {
      if (event.key?.startsWith(PREFIX)) handler(event.key.slice(PREFIX.length));
    });
  },
};
