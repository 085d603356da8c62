// Draws a `Loaded` in a box that scrolls, and can be pulled down to load it again whatever there is to see.
import { observer } from 'mobx-react-lite';
import type { ReactNode, RefObject } from 'react';
import type { Loaded } from '../../utils/loaded';
import { EmptyWidget } from './empty_widget';
import { LoadingWidget } from './loading_widget';
import { RefreshScroll } from './refresh_scroll';
import { RetryNotice } from './retry_notice';

interface Props<T> {
  loaded: Loaded<T>;
  /** Draws the value; nothing gives the empty state. */
  children: (value: T) => ReactNode;
  /** Stays above the value, and above whatever stands in its place. */
  header?: ReactNode;
  className?: string;
  /** In place of the usual empty state. */
  empty?: ReactNode;
  /** In place of loading at a pull that ends at once. */
  onRefresh?: () => Promise<unknown>;
  scrollRef?: RefObject<HTMLDivElement | null>;
}

export const LoadedScroll = observer(function LoadedScroll<T>({
  loaded,
  children,
  header,
  className,
  empty = <EmptyWidget />,
  // The list goes back at once: what has changed shows when it comes.
  onRefresh = async () => void loaded.load(),
  scrollRef,
}: Props<T>) {
  const content = loaded.value === null ? null : children(loaded.value);
  return (
    <RefreshScroll onRefresh={onRefresh} className={className} scrollRef={scrollRef}>
      {header}
      {content || (
        <div className="flex min-h-200 grow flex-col items-center justify-center gap-20 pb-20">
          {loaded.isPending ? (
            <LoadingWidget />
          ) : loaded.failure ? (
            <RetryNotice text={loaded.failure} onRetry={loaded.retry} />
          ) : (
            empty
          )}
        </div>
      )}
    </RefreshScroll>
  );
}) as <T>(props: Props<T>) => ReactNode;
