// Brings the newest release: the one that this phone can fetch, or the address that offers one.
import { applyUpdate, updateReady } from './app_worker';

export const update = {
  async start(address: string | null): Promise<void> {
    const isElsewhere = address !== null && /^https?:\/\//i.test(address);
    if (isElsewhere && !(await updateReady())) window.open(address, '_blank', 'noopener');
    else await applyUpdate();
  },
};
