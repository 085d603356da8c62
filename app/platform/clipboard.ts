// The phone's clipboard.
export const clipboard = {
  /** False when the browser refuses. */
  async write(text: string): Promise<boolean> {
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
