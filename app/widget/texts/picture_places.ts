// Keeps the places of the pictures in a text, so that the text doesn't jump when they come. Sizes are told by the
// text or learnt from an earlier showing; other pictures stand in a box of a usual shape.
import { network } from '../../platform/network';
import { ownPicture } from '../../utils/pictures';

const learnt = new Map<string, { width: number; height: number }>();

/** Marks on pictures, which their looks go by. */
const SHAPELESS = 'data-shapeless';
const LOST = 'data-lost-address';

export const isLost = (picture: HTMLImageElement) => picture.hasAttribute(LOST);

/** Call it before the text is painted; returns what ends it. */
export function keepPicturePlaces(text: HTMLElement): () => void {
  for (const picture of text.querySelectorAll('img')) {
    if (picture.complete && picture.naturalWidth > 0) learn(picture);
    if (picture.hasAttribute('width')) continue;
    if (learnt.has(picture.src)) giveShape(picture);
    else picture.setAttribute(SHAPELESS, '');
  }

  const load = ({ target }: Event) => {
    if (!(target instanceof HTMLImageElement) || isLost(target)) return;
    learn(target);
    // Further down nobody sees it move.
    const isAhead = target.getBoundingClientRect().top > window.innerHeight;
    if (target.hasAttribute(SHAPELESS) && isAhead) giveShape(target);
  };
  const lose = ({ target }: Event) => {
    if (!(target instanceof HTMLImageElement) || isLost(target)) return;
    target.setAttribute(LOST, target.src);
    target.src = ownPicture('cover.jpg');
  };
  const tryAgain = () => {
    for (const picture of text.querySelectorAll<HTMLImageElement>(`img[${LOST}]`)) {
      picture.src = picture.getAttribute(LOST) ?? '';
      picture.removeAttribute(LOST);
    }
  };

  // Neither event bubbles.
  text.addEventListener('load', load, { capture: true });
  text.addEventListener('error', lose, { capture: true });
  const endWaiting = network.onReturn(tryAgain);
  return () => {
    text.removeEventListener('load', load, { capture: true });
    text.removeEventListener('error', lose, { capture: true });
    endWaiting();
  };
}

function learn({ src, naturalWidth: width, naturalHeight: height }: HTMLImageElement): void {
  learnt.set(src, { width, height });
}

function giveShape(picture: HTMLImageElement): void {
  const size = learnt.get(picture.src);
  if (!size) return;
  picture.setAttribute('width', String(size.width));
  picture.setAttribute('height', String(size.height));
  picture.removeAttribute(SHAPELESS);
}
