// Files of the app's own, under paths, in the browser's database.
const DATABASE = 'files';
const STORE = 'files';

type Kept = Blob | { type: string; bytes: ArrayBuffer };

/** By their ending. Many storages call every file the same, and iPhones play nothing that doesn't say what it is. */
const TYPES: Readonly<Record<string, string>> = {
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  mp4: 'video/mp4',
  m4v: 'video/mp4',
  mov: 'video/quicktime',
};

function withType(file: Blob, path: string): Blob {
  const type = TYPES[path.slice(path.lastIndexOf('.') + 1).toLowerCase()];
  return type && !/^(audio|video)\//.test(file.type) ? file.slice(0, file.size, type) : file;
}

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
    const put = (kept: Kept) => run('readwrite', (store) => store.put(kept, path));
    // WebKit's private windows refuse Blobs.
    await put(content).catch(async () => put({ type: content.type, bytes: await content.arrayBuffer() }));
  },

  async read(path: string): Promise<Blob | null> {
    const found: Kept | undefined = await run('readonly', (store) => store.get(path));
    if (!found) return null;
    return withType(found instanceof Blob ? found : new Blob([found.bytes], { type: found.type }), path);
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
