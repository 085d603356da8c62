// Draws a `Loaded` answer: a sign while it is on its way, and another try when it didn't come.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { LoadingDots } from '../../routers/loading_dots';
import type { Loaded } from '../../utils/loaded';
import { RetryNotice } from './retry_notice';

interface Props<T> {
  of: Loaded<T>;
  children: (value: T) => ReactNode;
}

export const LoadedView = observer(function LoadedView<T>({ of, children }: Props<T>) {
  if (of.value !== null) return children(of.value);
  if (of.failure) return <RetryNotice text={of.failure} onRetry={of.retry} />;
  return <LoadingDots />;
});
