// The bar of the tabbed room's tabs, and that of the match beside them.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { TabBar } from '../../../widget/bars/tabs';

interface Props {
  titles: readonly string[];
  index: number;
  onSelect: (index: number) => void;
  /** At the right end. */
  children?: ReactNode;
}

export function RoomTabBar({ children, ...tabs }: Props) {
  return (
    <div className="flex h-40 shrink-0 items-center border-b-[0.5px] border-paper bg-white night:border-midnight night:bg-black">
      <TabBar
        {...tabs}
        className="h-full min-w-0 grow"
        tabClassName={(isSelected) =>
          clsx('text-ink', isSelected ? 'text-16 font-semibold night:text-gold' : 'text-14 night:text-white')
        }
      />
      {children}
    </div>
  );
}
