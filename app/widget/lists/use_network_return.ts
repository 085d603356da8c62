// What failed for want of a network is asked for again as soon as there is one.
import { useEffect, useRef } from 'react';
import { network } from '../../platform/network';

export function useNetworkReturn(retry: () => void): void {
  const latest = useRef(retry);
  useEffect(() => {
    latest.current = retry;
  });
  useEffect(() => network.onReturn(() => latest.current()), []);
}
