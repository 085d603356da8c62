// Pictures from the phone's camera or gallery. To be called right in a tap: later, browsers open neither.

/** Null when the user picked none. */
export function pickPicture(source: 'camera' | 'gallery'): Promise<File | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = 'image/*';
  if (source === 'camera') input.capture = 'environment';
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.oncancel = () => resolve(null);
    input.click();
  });
}
