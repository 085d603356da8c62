// Draws a `PagedList`: pulled down it refreshes, its end loads the next page, and only the rows in sight exist.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import {
  type Key,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from 'react';
import { Virtualizer } from 'virtua';
import type { PagedList } from '../../utils/paged_list';
import { ListPlaceholder } from './list_placeholder';
import { RefreshScroll } from './refresh_scroll';
import { useRetry } from './use_retry';

/** The next page is asked for a little before the end comes into view. */
const AHEAD = '0px 0px 300px';

interface Props<T extends object> {
  list: PagedList<T>;
  /** Draws a row. What it reads of the row redraws that row alone. */
  children: (row: T, index: number) => ReactNode;
  /** Scrolls along above the rows. */
  header?: ReactNode;
  /** Scrolls along below the rows, or below the empty state. */
  below?: ReactNode;
  /** In place of the usual empty state. */
  empty?: ReactNode;
  /** More than one makes a grid. */
  columns?: number;
  /** Rows of a grid keep their own heights: each stands in the column that ends highest. Any unit will do. */
  heightOf?: (row: T) => number;
  /** A row that stays also while it is out of sight. */
  kept?: T | null;
  /** Looks of each line: paddings, and gaps of a grid. */
  lineClassName?: string;
  className?: string;
  /** In place of refreshing the list alone. */
  onRefresh?: () => Promise<unknown>;
  /** For callers who scroll it themselves. */
  scrollRef?: RefObject<HTMLDivElement | null>;
}

export const RefreshList = observer(function RefreshList<T extends object>(props: Props<T>) {
  const { list, header, className, onRefresh = list.refresh } = props;
  const ownRef = useRef<HTMLDivElement>(null);
  const scroller = props.scrollRef ?? ownRef;
  const top = useRef<HTMLDivElement>(null);
  const headerHeight = useHeight(top);
  useEffect(() => {
    list.isAtTop = () => (scroller.current?.scrollTop ?? 0) <= 0;
  }, [list, scroller]);

  return (
    <RefreshScroll onRefresh={onRefresh} onPullEnd={list.retry} className={className} scrollRef={scroller}>
      <div ref={top}>{header}</div>
      {list.rows.length > 0 ? (
        <>
          <Rows {...props} scroller={scroller} startMargin={headerHeight} />
          {/* Else the browser keeps these in sight, and new rows push them down with whoever waits there. */}
          <div className="[overflow-anchor:none]">
            {props.below}
            <Footer list={list} scroller={scroller} />
          </div>
        </>
      ) : (
        <>
          <div className="flex min-h-200 grow flex-col justify-center">
            <ListPlaceholder list={list} empty={props.empty} />
          </div>
          {props.below}
        </>
      )}
    </RefreshScroll>
  );
});

interface RowsProps<T extends object> extends Props<T> {
  scroller: RefObject<HTMLDivElement | null>;
  startMargin: number;
}

const Rows = observer(function Rows<T extends object>(props: RowsProps<T>) {
  const { list, columns = 1, heightOf, kept, lineClassName, children, scroller, startMargin } = props;
  const place = { scrollRef: scroller, startMargin };
  if (heightOf) {
    return (
      <div className={clsx('flex items-start *:min-w-0 *:flex-1', lineClassName)}>
        {columnsOf(list.rows, columns, heightOf).map((column, each) => (
          <div key={each}>
            <Virtualizer {...place} data={column}>
              {({ row, index }) => <div key={list.idOf(row) ?? index}>{children(row, index)}</div>}
            </Virtualizer>
          </div>
        ))}
      </div>
    );
  }
  const keptLine = kept ? Math.floor(list.rows.indexOf(kept) / columns) : -1;
  return (
    <Virtualizer
      {...place}
      data={linesOf(list.rows, columns)}
      keepMounted={keptLine < 0 ? undefined : [keptLine]}
    >
      {(line, index) => (
        <Line
          // A grid's lines stay, and its cards move in them.
          key={columns > 1 ? index : (list.idOf(line[0]) ?? index)}
          line={line}
          first={index * columns}
          columns={columns}
          className={lineClassName}
          idOf={list.idOf}
          draw={children}
        />
      )}
    </Virtualizer>
  );
}) as <T extends object>(props: RowsProps<T>) => ReactElement;

interface LineProps<T> {
  line: T[];
  /** Position of the line's first row in the list. */
  first: number;
  columns: number;
  className: string | undefined;
  idOf: (row: T) => Key | null;
  draw: (row: T, index: number) => ReactNode;
}

const Line = observer(function Line<T>({ line, first, columns, className, idOf, draw }: LineProps<T>) {
  if (columns === 1) return <div className={className}>{draw(line[0], first)}</div>;
  return (
    <div
      className={className}
      style={{ display: 'grid', gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
    >
      {line.map((row, index) => (
        <div key={idOf(row) ?? index}>{draw(row, first + index)}</div>
      ))}
    </div>
  );
}) as <T>(props: LineProps<T>) => ReactElement;

const Footer = observer(function Footer<T extends object>({
  list,
  scroller,
}: {
  list: PagedList<T>;
  scroller: RefObject<HTMLDivElement | null>;
}) {
  const end = useRef<HTMLDivElement>(null);
  const waits = list.hasMore && !list.isLoading && !list.failure;
  const { page } = list;
  useRetry(() => {
    void list.retry();
    void list.retryRefresh();
  });
  useEffect(() => {
    if (!waits || !end.current) return;
    const sight = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) void list.loadMore();
      },
      { root: scroller.current, rootMargin: AHEAD },
    );
    sight.observe(end.current);
    return () => sight.disconnect();
  }, [list, scroller, waits, page]);

  return (
    <div ref={end} className="flex h-40 shrink-0 items-center justify-center text-12">
      {list.failure && !list.isLoading ? (
        <button className="pressable h-full px-20 text-slate" onClick={list.retry}>
          加载失败，点击重试
        </button>
      ) : list.hasMore ? (
        '加载中……'
      ) : (
        <span className="text-[#9e9e9e]">没有更多的内容了～</span>
      )}
    </div>
  );
});

function linesOf<T>(rows: readonly T[], columns: number): T[][] {
  const lines: T[][] = [];
  for (let start = 0; start < rows.length; start += columns) lines.push(rows.slice(start, start + columns));
  return lines;
}

/** Rows that come later change no earlier one's place. */
function columnsOf<T>(rows: readonly T[], count: number, heightOf: (row: T) => number) {
  const columns = Array.from({ length: count }, () => ({
    height: 0,
    rows: [] as { row: T; index: number }[],
  }));
  rows.forEach((row, index) => {
    const shortest = columns.reduce((best, each) => (each.height < best.height ? each : best));
    shortest.rows.push({ row, index });
    shortest.height += heightOf(row);
  });
  return columns.map((column) => column.rows);
}

function useHeight(element: RefObject<HTMLElement | null>): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const { current } = element;
    if (!current) return;
    // Tells the first height, too: asking for it here would lay the new page out twice.
    const sight = new ResizeObserver(() => {
      // Without a frame of its own it is hidden, and has kept its height.
      if (current.offsetParent) setHeight(current.offsetHeight);
    });
    sight.observe(current);
    return () => sight.disconnect();
  }, [element]);
  return height;
}
