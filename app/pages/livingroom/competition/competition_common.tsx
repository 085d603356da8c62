// Looks and parts that the data tabs of a match share. Home is red and on the left, away blue and on the right.
import { clsx } from 'clsx';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import type { Loaded } from '../../../utils/loaded';
import { LoadedScroll } from '../../../widget/lists/loaded_scroll';
import { TabBar } from '../../../widget/bars/tabs';

export const tableHeaderTextStyle = 'text-[0.2rem] text-[#bbc3cb]';
export const tableRowGrey = 'text-[0.24rem] text-slate';
export const tableRowBlack = 'text-[0.24rem] font-semibold text-[#1d2023]';
export const tableRowRed = 'text-[0.24rem] font-semibold text-[#ff3f51]';
export const tableRowGreen = 'text-[0.24rem] font-semibold text-[#28ad24]';
export const tableRowBlue = 'text-[0.24rem] font-semibold text-[#2b75ff]';

interface TabProps<T> {
  loaded: Loaded<T>;
  /** Nothing gives the empty state. */
  children: (value: T) => ReactNode;
  header?: ReactNode;
}

/**
 * The frame of every tab. By `--tab-top` and `--tab-bottom` a page says how much of it something else covers; by
 * `--tab-pin` where, from there, a switch comes to rest; by `--tab-height` how high the content is at least.
 */
export function MatchTab<T>({ loaded, children, header }: TabProps<T>) {
  return (
    <LoadedScroll loaded={loaded} header={header} className="pt-[var(--tab-top,0px)]">
      {(value) => {
        const content = children(value);
        return (
          content && (
            <div className="flex min-h-[var(--tab-height,0px)] flex-col gap-12 p-12 pb-[calc(var(--safe-bottom)+var(--tab-bottom,24px))]">
              {content}
            </div>
          )
        );
      }}
    </LoadedScroll>
  );
}

export function Card({ children, className }: { children: ReactNode; className?: string }) {
  return (
    <section
      className={clsx(
        'overflow-hidden rounded-4 bg-white text-[#1d2023] shadow-[0_8px_12px_rgb(0_0_0/3%)]',
        className,
      )}
    >
      {children}
    </section>
  );
}

interface SwitchProps {
  titles: readonly string[];
  index: number;
  onSelect: (index: number) => void;
}

/** Chooses between the tables of one tab, and stays while they scroll. Each begins at its top. */
export function TableSwitch({ titles, index, onSelect }: SwitchProps) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { current } = place;
    // Where it had to come along, the beginning of the table is out of sight.
    if (current && current.offsetTop > 0) current.closest('.overflow-y-auto')?.scrollTo(0, 0);
  }, [index]);
  return (
    <div
      ref={place}
      className="sticky top-[var(--tab-pin,0px)] z-1 shrink-0 bg-paper pt-12 night:bg-midnight"
    >
      <div className="mx-auto h-[0.88rem] w-[5.12rem] rounded-6 border border-gold bg-white p-[0.06rem]">
        <div className="relative h-full">
          <i
            className="absolute inset-y-0 left-0 rounded-4 bg-linear-to-r from-[#ffdf9b] to-gold shadow-[0_8px_12px_rgb(0_0_0/3%)] transition-transform duration-250 ease-page"
            style={{ width: `${100 / titles.length}%`, transform: `translateX(${index * 100}%)` }}
          />
          <TabBar
            titles={titles.map((title) => (
              <span key={title} className="truncate px-6">
                {title}
              </span>
            ))}
            index={index}
            onSelect={onSelect}
            hasUnderline={false}
            className="h-full"
            tabClassName={(isSelected) =>
              clsx(
                'text-[0.28rem] transition-colors',
                isSelected
                  ? 'font-semibold text-white text-shadow-[0_0.5px_1.5px_rgb(150_85_10/70%)]'
                  : 'text-black',
              )
            }
          />
        </div>
      </div>
    </div>
  );
}

/** Home's share of a figure, from 0 to 1. */
export function homeShare(home: number, away: number, ofNothing: number): number {
  return home + away === 0 ? ofNothing : home / (home + away);
}

/** Two colours that meet where the sides' shares do. */
export function ShareBar({ share, className }: { share: number; className: string }) {
  return (
    <svg className={clsx('block w-full rounded-full', className)} aria-hidden>
      <rect width="100%" height="100%" fill="#2b75ff" />
      <rect
        width="100%"
        height="100%"
        fill="#ff3f51"
        className="origin-left transition-transform duration-500"
        style={{ transform: `scaleX(${share})` }}
      />
    </svg>
  );
}

/** Where a player plays. */
export function PositionTag({ children }: { children: string }) {
  return (
    <span className="truncate rounded-2 border-[0.5px] border-gold bg-[#fff1df] px-4 text-[0.2rem] text-[#c98a3f]">
      {children}
    </span>
  );
}
