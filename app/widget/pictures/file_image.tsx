// Pictures from the app's own files.
import { useEffect, useState } from 'react';
import { files } from '../../platform/files';
import { picture } from '../../utils/pictures';
import { useAddressOf } from './blob_image';

interface Found {
  path: string;
  /** Null: no file of ours, so the path is an address by itself. */
  file: Blob | null;
}

/** Where the picture can be loaded from, be it a file or on the network; '' while that is looked up. */
export function usePictureAddress(path: string): string {
  const [found, setFound] = useState<Found | null>(null);
  const fileAddress = useAddressOf(found?.file ?? null);
  const isRemote = path.startsWith('http');

  // Looks at every drawing, since a file may have been written again under the same path.
  useEffect(() => {
    if (isRemote) return;
    let isCurrent = true;
    void read(path).then((file) => {
      if (!isCurrent) return;
      setFound((known) => (known?.path === path && known.file?.size === file?.size ? known : { path, file }));
    });
    return () => {
      isCurrent = false;
    };
  });

  if (isRemote) return picture(path);
  if (found?.path !== path) return '';
  return found.file ? fileAddress : path;
}

async function read(path: string): Promise<Blob | null> {
  try {
    return await files.read(path);
  } catch {
    return null;
  }
}

interface Props {
  file: string;
  className?: string;
  alt?: string;
}

/** A picture from a file, shown anew once the file was written again. */
export function FileImageEx({ file, className, alt = '' }: Props) {
  const address = usePictureAddress(file);
  return address ? <img src={address} alt={alt} className={className} /> : null;
}
