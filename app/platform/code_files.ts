// Code that comes later. A browser never asks again for a module that it once failed to fetch, nor for those that
// the module imports. So the build lets every `import()` wait until all its files have arrived in the browser's cache.
import { network } from './network';

/** The server is there and has this file no more: a newer version of the app has taken its place. */
export class OutdatedApp extends Error {}

const arrived = new Map<string, Promise<void>>();

async function fetchFile(file: string): Promise<void> {
  const response = await fetch(import.meta.resolve(file)).catch((fault: unknown) => {
    void network.awaitReturn();
    throw fault;
  });
  if (response.status === 404) throw new OutdatedApp(file);
  if (!response.ok) throw new Error(`${file}: ${response.status}`);
  // An answer that breaks off is found out only by reading it.
  await response.arrayBuffer();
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
