// Addresses of the app's pictures.
import { when } from 'mobx';
import { Constant } from '../constant/constant';
import { reachPicture } from '../platform/relay';

/** Those of the first screen, which the build writes here. */
declare const __FIRST_PICTURES__: Readonly<Record<string, string>>;
const first = __FIRST_PICTURES__;

/** One of the app's own pictures: `ownPicture('home/icon_play2')`, or with its ending where it isn't a PNG. */
export function ownPicture(name: string): string {
  const file = name.includes('.') ? name : `${name}.png`;
  return first[file] ?? `/assets/images/gold/${file}`;
}

/** A picture of the backend's, by its path or full address; empty for as long as nobody knows where paths lead. */
export function picture(path: string | null): string {
  if (!path) return '';
  if (!Constant.pictureUrl && !/^https?:/.test(path)) return '';
  return reachPicture(Constant.pictureUrl, path);
}

export function isFromPictureHost(address: string): boolean {
  return Constant.pictureUrl !== '' && address.startsWith(Constant.pictureUrl);
}

/** For a picture that is drawn soon: fetches it once it is known where it lies. */
export function fetchAhead(path: string): void {
  when(
    () => picture(path) !== '',
    () => {
      const image = new Image();
      image.fetchPriority = 'high';
      image.src = picture(path);
    },
  );
}
