// Code that comes later. A browser never asks again for a module that it once failed to fetch, nor for those that
// the module imports. So the build lets every `import()` wait until all its files have arrived in the browser's cache.
import { HOST_ANSWER, network } from './network';

/** The server is there and has this file no more: a newer version of the app has taken its place. */
export class OutdatedApp extends Error {}

const arrived = new Map<string, Promise<void>>();
/** How long nothing may come: a connection that is dead doesn't say so. */
const PATIENCE = 15_000;

async function fetchFile(file: string): Promise<void> {
  const giveUp = new AbortController();
  let patience: ReturnType<typeof setTimeout> | undefined;
  const wait = () => {
    clearTimeout(patience);
    patience = setTimeout(() => giveUp.abort(), PATIENCE);
  };
  wait();
  try {
    const { status, ok, body } = await fetch(import.meta.resolve(file), { signal: giveUp.signal });
    if (status === 404) throw new OutdatedApp(file);
    if (!ok) throw new Error(`${file}: ${status}`);
    // An answer that breaks off is found out only by reading it.
    await body?.pipeTo(new WritableStream({ write: wait }));
  } catch (fault) {
    if (!(fault instanceof OutdatedApp)) void network.awaitReturn(HOST_ANSWER);
    throw fault;
  } finally {
    clearTimeout(patience);
  }
}

function fetchOnce(file: string): Promise<void> {
  const known = arrived.get(file);
  if (known) return known;
  const coming = fetchFile(file);
  arrived.set(file, coming);
  coming.catch(() => arrived.delete(file));
  return coming;
}

declare global {
  /** Written by the build before each `import()`, with the names that stand in the page's import map. */
  var codeFiles: (files: readonly string[]) => Promise<unknown>;
}

globalThis.codeFiles = (files) => Promise.all(files.map(fetchOnce));
