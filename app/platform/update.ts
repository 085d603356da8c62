// Brings the newest release: the one that this phone can fetch, or the address that offers one.
import type { VerisonInfo } from '../model/config';
import { applyUpdate, updateReady } from './app_worker';
import { device } from './device';

export const update = {
  async start({ version, url: address }: VerisonInfo): Promise<void> {
    // First, as the page may end below. Whatever comes of it, nobody is asked for the same release for ever.
    if (version !== null) device.takeRelease(version);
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
