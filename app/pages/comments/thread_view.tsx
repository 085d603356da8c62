// A page's remarks with the row to write one at its foot. It fills a box that is `relative`, down to the screen's
// lower edge, and gives way to the keyboard itself.
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { RefreshList } from '../../widget/lists/refresh_list';
import type { Thread } from './thread';

/** What stays in sight above the remarks when the newest is shown. */
const ABOVE = 25;

interface Props<T extends { id: string }> {
  thread: Thread<T>;
  /** Scrolls along above the remarks, such as an article. */
  header?: ReactNode;
  /** Right above the remarks; comes into sight with a new one. */
  title?: ReactNode;
  empty: ReactNode;
  /** Where one writes. */
  bar: ReactNode;
  children: (remark: T) => ReactNode;
}

export const ThreadView = observer(function ThreadView<T extends { id: string }>(props: Props<T>) {
  const { thread, header, title, empty, bar, children } = props;
  const { added } = thread;
  const scroller = useRef<HTMLDivElement>(null);
  const start = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (added === 0 || !start.current) return;
    scroller.current?.scrollTo({ top: start.current.offsetTop - ABOVE, behavior: 'smooth' });
  }, [added]);

  return (
    <>
      <div className="flex h-full flex-col">
        <div className="min-h-0 grow" onPointerDown={thread.readOn} onWheel={thread.readOn}>
          <RefreshList
            list={thread.remarks}
            scrollRef={scroller}
            onRefresh={thread.refresh}
            empty={empty}
            header={
              <>
                {header}
                <div ref={start}>{title}</div>
              </>
            }
          >
            {children}
          </RefreshList>
        </div>
        <div className="box-content h-50 shrink-0 pb-safe" />
      </div>
      {bar}
    </>
  );
}) as <T extends { id: string }>(props: Props<T>) => ReactNode;
