// The header of most pages: back arrow, title in the middle, and what else can be done there.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';

interface Props {
  title: ReactNode;
  /** At the right end: a button or two. */
  action?: ReactNode;
  isDark?: boolean;
  /** In place of closing the page. */
  onBack?: () => void;
  /** Another ground than white or dark. */
  className?: string;
}

export function TitleBar({ title, action, isDark = false, onBack, className }: Props) {
  const page = usePage();
  return (
    <header
      className={clsx(
        'shrink-0 pt-safe',
        className ?? (isDark ? 'bg-night' : 'bg-white'),
        isDark && 'text-white',
      )}
    >
      <div className="grid h-45 grid-cols-[1fr_auto_1fr] items-center">
        <button
          className="pressable flex h-45 w-50 items-center pl-16"
          aria-label="返回"
          onClick={onBack ?? page.close}
        >
          <img
            src={ownPicture(isDark ? 'live_Horizontal/Icon_return_white' : 'personal_center/icon_return')}
            alt=""
            className="size-18 object-contain"
          />
        </button>
        <h1 className="max-w-220 truncate text-18 font-semibold">{title}</h1>
        <div className="flex h-45 items-center justify-end pr-16 text-14">{action}</div>
      </div>
    </header>
  );
}
