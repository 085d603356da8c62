// Pictures that are in memory.
import { useEffect, useState } from 'react';

/** Where a page can load it from; '' for nothing, and until the first drawing is over. */
export function useAddressOf(file: Blob | null): string {
  const [address, setAddress] = useState('');
  useEffect(() => {
    if (!file) return;
    const made = URL.createObjectURL(file);
    setAddress(made);
    return () => {
      URL.revokeObjectURL(made);
      setAddress('');
    };
  }, [file]);
  return address;
}

interface Props {
  file: Blob;
  alt?: string;
  className?: string;
}

export function BlobImage({ file, alt = '', className }: Props) {
  const address = useAddressOf(file);
  return address ? <img src={address} alt={alt} className={className} /> : <span className={className} />;
}
