// The top bar of the pages on which short videos are made.
import type { ReactNode } from 'react';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';

interface Props {
  title: string;
  actions?: ReactNode;
  /** In place of closing the page. */
  onBack?: () => void;
}

export function MyAppBar({ title, actions, onBack }: Props) {
  const page = usePage();
  return (
    <header className="relative z-10 shrink-0 bg-white pt-safe shadow-[0_1px_3px_rgb(0_0_0/12%)]">
      <div className="grid h-50 grid-cols-[1fr_auto_1fr] items-center">
        <button
          className="pressable flex h-full w-44 items-center pl-5"
          aria-label="返回"
          onClick={onBack ?? page.close}
        >
          <img src={ownPicture('video_message/return')} alt="" className="size-24 object-contain" />
        </button>
        <h1 className="max-w-220 truncate text-18 font-bold text-black">{title}</h1>
        <div className="flex h-full items-center justify-end">{actions}</div>
      </div>
    </header>
  );
}
