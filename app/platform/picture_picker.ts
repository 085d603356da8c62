// Pictures and videos from the phone's camera or gallery. To be called right in a tap: later, browsers open neither.

export type Source = 'camera' | 'gallery';

/** Null when the user picked none. */
export const pickPicture = (source: Source) => pick('image/*', source);
export const pickVideo = (source: Source) => pick('video/*', source);

function pick(accept: string, source: Source): Promise<File | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.hidden = true;
  if (source === 'camera') input.capture = 'environment';
  // Outside the document WebKit may discard it while the user still chooses.
  document.body.append(input);
  return new Promise<File | null>((resolve) => {
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.oncancel = () => resolve(null);
    input.click();
  }).finally(() => input.remove());
}
