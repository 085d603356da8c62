// A picture from a file that is shown only once it is decoded, so that a bubble can take its proportions.
import { type ReactNode, useEffect, useState } from 'react';
import { usePictureAddress } from './file_image';

interface Props {
  file: string;
  /** Gets the decoded picture, with its true width and height. */
  children: (picture: HTMLImageElement) => ReactNode;
}

export function AsperctRaioImage({ file, children }: Props) {
  const address = usePictureAddress(file);
  const [decoded, setDecoded] = useState<HTMLImageElement | null>(null);
  useEffect(() => {
    if (!address) return;
    let isCurrent = true;
    const picture = new Image();
    picture.src = address;
    picture.decode().then(
      () => isCurrent && setDecoded(picture),
      (fault: unknown) => isCurrent && console.warn('image failed to precache', fault),
    );
    return () => {
      isCurrent = false;
    };
  }, [address]);
  return decoded && children(decoded);
}
