// The ground of a page: a picture across its top that fades into a colour. It scrolls away with what stands on it.
import { ownPicture } from '../../utils/pictures';

/** `height` is that of the picture, in widths. Its `ground` is seen where the picture couldn't be had. */
export function fadingPicture(picture: string, height: number, colour: string, ground = colour): string {
  const at = (share: number) => `calc(var(--app-width) * ${height * share})`;
  return [
    `linear-gradient(transparent ${at(0.6)}, ${colour} ${at(0.98)}) local`,
    `url(${ownPicture(picture)}) top / 100% auto no-repeat local`,
    `${colour} linear-gradient(${ground} 0 0) top / 100% ${at(1)} no-repeat local`,
  ].join();
}
