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
    const address = image.getAttribute('src') ?? '';
    // WebKit asks for the same address again only once it was taken away.
    image.removeAttribute('src');
    image.src = address;
  }
}
