// Brings the newest release: the one that this phone can fetch, or the address that offers one.
import { applyUpdate, updateReady } from './app_worker';

export const update = {
  async start(address: string | null): Promise<void> {
    const isElsewhere = address !== null && /^https?:\/\//i.test(address);
    if (!isElsewhere || (await updateReady())) {
      await applyUpdate();
      return;
    }
    // After the wait, some browsers open no window.
    const opened = window.open(address, '_blank');
    if (opened) opened.opener = null;
    else location.href = address;
  },
};
