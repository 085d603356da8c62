// The app's own pictures that didn't come: nothing stands in their place, never the browser's frame.

/** Emoji say in words what they show. */
const SPEAKS = /^\[/;

export function watchOwnPictures(): void {
  const note = ({ type, target }: Event) => {
    if (!(target instanceof HTMLImageElement) || SPEAKS.test(target.alt)) return;
    target.toggleAttribute('data-lost', type === 'error');
  };
  for (const type of ['error', 'load']) document.addEventListener(type, note, { capture: true });
}

export function tryOwnPictures(): void {
  for (const image of document.querySelectorAll<HTMLImageElement>('img[data-lost]')) {
    // Browsers ask again even for the same address.
    image.src = image.getAttribute('src') ?? '';
  }
}
