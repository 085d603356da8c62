// A row with a cover at the left, and at its right a title over a line of details.
import type { ReactNode } from 'react';
import { ownPicture } from '../../../utils/pictures';
import { NetImage } from '../../../widget/pictures/net_image';

interface Props {
  cover: string | null;
  /** In place of a missing cover. */
  fallback: string;
  /** Lies on the cover. */
  sign?: ReactNode;
  title: string | null;
  children: ReactNode;
}

export function CoverRow({ cover, fallback, sign, title, children }: Props) {
  return (
    <div className="flex gap-8 px-12 py-10 text-left">
      <div className="relative flex h-62 w-110 shrink-0 items-center justify-center">
        <NetImage src={cover} fallback={fallback} className="absolute inset-0 size-full rounded-4" />
        {sign}
      </div>
      <div className="flex min-w-0 grow flex-col justify-between">
        <p className="line-clamp-2 text-14 leading-tight font-semibold text-ink night:text-white">{title}</p>
        <p className="flex items-center gap-8 text-12 text-slate night:text-mist">{children}</p>
      </div>
    </div>
  );
}

export function IconText({ icon, children }: { icon: string; children: ReactNode }) {
  return (
    <span className="flex min-w-0 items-center gap-3">
      <img src={ownPicture(icon)} alt="" className="size-12" />
      <span className="truncate">{children}</span>
    </span>
  );
}
