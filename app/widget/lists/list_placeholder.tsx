// Stands where a list's rows will be: loading, none, or not to be had.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { PagedList } from '../../utils/paged_list';
import { EmptyWidget } from './empty_widget';
import { LoadingWidget } from './loading_widget';
import { RetryNotice } from './retry_notice';

export const ListPlaceholder = observer(function ListPlaceholder<T extends object>({
  list,
  empty = <EmptyWidget />,
  onRetry = list.retry,
}: {
  list: PagedList<T>;
  empty: ReactNode;
  /** In place of asking for the list alone. */
  onRetry?: () => Promise<unknown>;
}) {
  if (list.isFirstLoad) return <LoadingWidget />;
  if (list.isEmpty) return empty;
  if (!list.failure) return null;
  return <RetryNotice text={list.failure} onRetry={onRetry} />;
});
