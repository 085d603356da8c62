// Files that the app can do without: the user clears them in the settings.
import { files } from './files';

const FOLDER = '/temporary/';

export const temporaryFiles = {
  /** Keeps the file under a new path. */
  async write(name: string, content: Blob): Promise<string> {
    const path = `${FOLDER}${Date.now()}_${name}`;
    await files.write(path, content);
    return path;
  },

  /** In bytes. A file that can't be read counts nothing. */
  async size(): Promise<number> {
    const sizes = (await files.list(FOLDER)).map(async (path) => {
      const file = await files.read(path).catch(() => null);
      return file?.size ?? 0;
    });
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  },

  /** Removes what can be removed, and tells whether that was all. */
  async clear(): Promise<boolean> {
    const removals = (await files.list(FOLDER)).map((path) => files.remove(path));
    await Promise.allSettled(removals);
    return (await files.list(FOLDER)).length === 0;
  },
};
