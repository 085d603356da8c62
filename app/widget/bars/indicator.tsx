// Which page of a pager is shown: one short segment a page.
import { clsx } from 'clsx';

interface Props {
  index: number;
  count: number;
  /** Colours of the current segment. */
  className: string;
}

export function Indicator({ index, count, className }: Props) {
  return (
    <div className="flex justify-center" aria-hidden>
      {Array.from({ length: count }, (_, each) => (
        <i
          key={each}
          className={clsx('h-5 w-25 rounded-2 transition-colors', each === index % count && className)}
        />
      ))}
    </div>
  );
}
