// The lines of a record's page: a name on the left, what it is on the right.
import { Fragment, type ReactNode } from 'react';

export function RecordLines({ lines }: { lines: [name: string, value: ReactNode][] }) {
  return (
    <dl className="grid grid-cols-[1fr_2fr] gap-x-24 gap-y-15 pb-30 text-14">
      {lines.map(([name, value]) => (
        <Fragment key={name}>
          <dt className="text-right text-mist">{name}</dt>
          <dd className="selectable flex min-w-0 items-center gap-4 font-semibold wrap-anywhere text-ink">
            {value}
          </dd>
        </Fragment>
      ))}
    </dl>
  );
}
