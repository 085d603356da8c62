// Work that only one window of the app may do at a time.

/** False, and nothing is done, while another window is at it. */
export async function holdAlone(name: string, work: () => Promise<void>): Promise<boolean> {
  // Over plain http there are no locks.
  if (!navigator.locks) return work().then(() => true);
  return navigator.locks.request(name, { ifAvailable: true }, async (lock) => {
    if (lock) await work();
    return lock !== null;
  });
}
