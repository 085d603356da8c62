// The service worker that keeps the app's files and shows notices.

/** What the first screen shows comes before what is kept for later. */
const FIRST_SCREEN = 4000;

/** Now and then Chromium lets a new version begin only once the page is loaded again. */
const BEGINS_WITHIN = 5000;

export async function startWorker(): Promise<void> {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return;
  if (!navigator.serviceWorker.controller) await new Promise((done) => setTimeout(done, FIRST_SCREEN));
  try {
    await navigator.serviceWorker.register('/service_worker.js', { updateViaCache: 'none' });
  } catch (fault) {
    console.warn('The app is not kept on this phone', fault);
  }
}

/** Looks for a new version. True when one is ready, which `applyUpdate` or the next launch puts in place. */
export async function updateReady(): Promise<boolean> {
  const registration = await workerRegistration();
  if (!registration) return false;
  // One file of many that doesn't come spoils the whole version.
  return (await fetchUpdate(registration)) || fetchUpdate(registration);
}

async function fetchUpdate(registration: ServiceWorkerRegistration): Promise<boolean> {
  await registration.update().catch(() => undefined);
  const { installing } = registration;
  if (installing) await settled(installing);
  return registration.waiting !== null;
}

/** Starts the newest version now. */
export async function applyUpdate(): Promise<void> {
  const waiting = (await updateReady()) ? (await workerRegistration())?.waiting : undefined;
  if (waiting) {
    waiting.postMessage('apply-update');
    await Promise.race([settled(waiting), new Promise((done) => setTimeout(done, BEGINS_WITHIN))]);
  }
  location.reload();
}

export async function workerRegistration(): Promise<ServiceWorkerRegistration | undefined> {
  return 'serviceWorker' in navigator ? navigator.serviceWorker.getRegistration() : undefined;
}

/** Resolves when the worker has done its present step. */
function settled(worker: ServiceWorker): Promise<void> {
  return new Promise((resolve) => {
    worker.addEventListener('statechange', () => {
      if (worker.state !== 'activating') resolve();
    });
  });
}
