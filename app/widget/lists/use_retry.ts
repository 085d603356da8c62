// What failed is asked for again as soon as that may help: when there is a network again, or another user.
import { useEffect, useRef } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { signedIn } from '../../http/signed_in';
import { network } from '../../platform/network';

export function useRetry(retry: () => void): void {
  const latest = useRef(retry);
  useEffect(() => {
    latest.current = retry;
  });
  useEffect(() => {
    const life = new Lifetime();
    life.add(network.onReturn(() => latest.current()));
    life.add(signedIn.onChange(() => latest.current()));
    return () => life.end();
  }, []);
}
