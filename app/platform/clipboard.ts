// The phone's clipboard.
export const clipboard = {
  /** What this app put there last. */
  written: '',

  /** Null when the browser refuses. Reading in answer to a tap, it may ask the user. */
  async read(): Promise<string | null> {
    try {
      return await navigator.clipboard.readText();
    } catch {
      return null;
    }
  },

  /** For the app to look by itself: never a question to the user. */
  async canReadUnasked(): Promise<boolean> {
    try {
      // Not among TypeScript's names, since only some browsers know it.
      const name = 'clipboard-read' as PermissionName;
      return (await navigator.permissions.query({ name })).state === 'granted';
    } catch {
      return false;
    }
  },

  /** False when the browser refuses. */
  async write(text: string): Promise<boolean> {
    clipboard.written = text;
    try {
      await navigator.clipboard.writeText(text);
      return true;
    } catch {
      return writeByCommand(text);
    }
  },
};

/** Plain http pages have no other way. */
function writeByCommand(text: string): boolean {
  const field = document.createElement('textarea');
  field.value = text;
  field.style.cssText = 'position:absolute;opacity:0';
  // Beside the focus, since an inert part of the page can't be selected.
  (document.activeElement?.parentElement ?? document.body).append(field);
  field.select();
  const isCopied = document.execCommand('copy');
  field.remove();
  return isCopied;
}
