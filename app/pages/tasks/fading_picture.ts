// The ground of a page: a picture across its top that fades into a colour. It scrolls away with what stands on it.
import { ownPicture } from '../../utils/pictures';

/** `height` is that of the picture, in widths. */
export function fadingPicture(picture: string, height: number, colour: string): string {
  const at = (share: number) => `calc(var(--app-width) * ${height * share})`;
  const fade = `linear-gradient(transparent ${at(0.6)}, ${colour} ${at(0.98)}) local`;
  return `${fade}, ${colour} url(${ownPicture(picture)}) top / 100% auto no-repeat local`;
}
