// Files of the app's own, under paths, in the browser's database.
const DATABASE = 'files';
const STORE = 'files';

let opening: Promise<IDBDatabase> | null = null;

function open(): Promise<IDBDatabase> {
  opening ??= new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    request.onsuccess = () => {
      // Phones cut the connection of an app that was long out of sight.
      request.result.onclose = () => (opening = null);
      resolve(request.result);
    };
    request.onerror = () => reject(request.error);
  }).catch((fault: unknown) => {
    opening = null;
    throw fault;
  });
  return opening;
}

async function run<T>(mode: IDBTransactionMode, act: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const database = await open();
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(STORE, mode);
    const request = act(transaction.objectStore(STORE));
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

export const files = {
  async write(path: string, content: Blob): Promise<void> {
    await run('readwrite', (store) => store.put(content, path));
  },

  async read(path: string): Promise<Blob | null> {
    const found: unknown = await run('readonly', (store) => store.get(path));
    return found instanceof Blob ? found : null;
  },

  async remove(path: string): Promise<void> {
    await run('readwrite', (store) => store.delete(path));
  },

  /** The paths that begin with `folder`. */
  async list(folder: string): Promise<string[]> {
    const keys = await run('readonly', (store) => store.getAllKeys());
    return keys.filter((key) => typeof key === 'string').filter((key) => key.startsWith(folder));
  },
};
