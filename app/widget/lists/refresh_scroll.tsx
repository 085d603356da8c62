// Anything that scrolls and can be pulled down to refresh. Lists with pages use `RefreshList`.
import { clsx } from 'clsx';
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { Spinner } from '../../routers/loading_dots';
import { tryLostPictures } from '../pictures/net_image';
import { attachPull } from './pull_to_refresh';

interface Props {
  /** The pull is over when this settles. */
  onRefresh: () => Promise<unknown>;
  /** The user draws upwards at the very end. */
  onPullEnd?: () => void;
  children: ReactNode;
  className?: string;
  /** For callers who scroll it themselves. */
  scrollRef?: RefObject<HTMLDivElement | null>;
}

export function RefreshScroll({ onRefresh, onPullEnd, children, className, scrollRef }: Props) {
  const ownRef = useRef<HTMLDivElement>(null);
  const scroller = scrollRef ?? ownRef;
  const refresh = () => {
    tryLostPictures();
    return onRefresh();
  };
  const body = useRef<HTMLDivElement>(null);
  const header = useRef<HTMLDivElement>(null);
  const latest = useRef({ refresh, onPullEnd });
  useEffect(() => {
    latest.current = { refresh, onPullEnd };
  });

  useEffect(() => {
    if (!scroller.current || !body.current || !header.current) return;
    return attachPull(scroller.current, {
      body: body.current,
      header: header.current,
      refresh: () => latest.current.refresh(),
      pullEnd: () => latest.current.onPullEnd?.(),
    });
  }, [scroller]);

  return (
    <div
      ref={scroller}
      tabIndex={0}
      className={clsx(
        'no-scrollbar relative h-full overflow-x-hidden overflow-y-auto overscroll-none',
        className,
      )}
    >
      <div ref={body} className="relative flex min-h-full flex-col">
        <div
          ref={header}
          // Not there until it is pulled into sight: even unseen it would turn, and have every frame drawn.
          className="absolute inset-x-0 -top-70 hidden h-70 items-center justify-center"
        >
          <RefreshHeader />
        </div>
        <RefreshButton onRefresh={refresh} />
        {children}
      </div>
    </div>
  );
}

function RefreshHeader() {
  return (
    <div className="flex items-center text-13 whitespace-pre" role="status">
      <Spinner />
      {'  加载中……'}
    </div>
  );
}

/** The pull, for those who use the keyboard: seen only while it has the focus. */
function RefreshButton({ onRefresh }: Pick<Props, 'onRefresh'>) {
  const [isBusy, setIsBusy] = useState(false);
  async function refresh() {
    setIsBusy(true);
    try {
      await onRefresh();
    } finally {
      setIsBusy(false);
    }
  }
  return (
    <button
      className="sr-only z-10 self-center rounded-4 bg-gold px-16 py-8 text-13 text-white focus-visible:not-sr-only focus-visible:absolute"
      aria-disabled={isBusy}
      onClick={() => !isBusy && void refresh()}
    >
      {isBusy ? '加载中……' : '刷新'}
    </button>
  );
}
