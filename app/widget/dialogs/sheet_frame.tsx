// The body of a sheet that has a dark and a light look, and the close button in its head.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';

interface Props {
  /** What a screen reader calls it. */
  label: string;
  isBlack: boolean;
  /** Its height; on a phone that lies on its side a sheet leaves a strip of the picture in sight anyway. */
  className?: string;
  children: ReactNode;
}

export function SheetFrame({ label, isBlack, className, children }: Props) {
  return (
    <section
      aria-label={label}
      data-look={isBlack ? 'night' : 'day'}
      className={clsx(
        'relative flex flex-col overflow-hidden rounded-t-8 bg-white pb-safe text-14 text-ink',
        'night:bg-night night:text-white landscape:max-h-[90dvh] sideways:max-h-[90vmin] sideways:px-safe',
        className,
      )}
    >
      {children}
    </section>
  );
}

/** The first row of a sheet: what it is for, and at the right end what else it offers. */
export function SheetHeader({ children }: { children: ReactNode }) {
  return (
    <header className="flex h-45 shrink-0 items-center gap-8 border-b-[0.5px] border-line px-12 night:border-[#4e4e4e]">
      {children}
    </header>
  );
}

/** The name of a sheet, in its header. */
export function SheetTitle({ icon, children }: { icon?: string; children: string }) {
  return (
    <>
      {icon && <img src={ownPicture(icon)} alt="" className="size-20" />}
      <h2 className="min-w-0 grow truncate text-16 font-semibold">{children}</h2>
    </>
  );
}

/** Closes the sheet around it. */
export function SheetClose() {
  const page = usePage();
  return (
    <button className="pressable -mr-12 shrink-0 p-12" aria-label="关闭" onClick={page.close}>
      <img src={ownPicture('common/icon_delete')} alt="" className="size-14 night:hidden" />
      <img src={ownPicture('live/icon_delete2')} alt="" className="hidden size-14 night:block" />
    </button>
  );
}
