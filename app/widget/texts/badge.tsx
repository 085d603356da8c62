// What a badge of the backend's has under its text: its picture, by its path, and a colour until that has come.
import type { ReactNode } from 'react';
import { clsx } from 'clsx';
import { picture } from '../../utils/pictures';

interface Props {
  path: string;
  className: string;
  children: ReactNode;
}

/**
 * The colour stays inside the outline, which it would blur. The picture is no ground of a style: of those, Chromium names
 * the page to the picture server, whatever the page says, and many then refuse them.
 */
export function Badge({ path, className, children }: Props) {
  return (
    <span
      className={clsx(
        'relative isolate inline-flex shrink-0 items-center rounded-full bg-[#9aa5b4] bg-clip-content p-2 align-middle text-10 leading-none text-white text-shadow-none',
        className,
      )}
    >
      <img src={picture(path) || undefined} alt="" className="absolute inset-0 -z-1 size-full" />
      {children}
    </span>
  );
}
