// The browser's private file system, in which each database has a folder.
export const DATABASES = 'databases';

/** The lock of whoever has a folder open, and the channel on which others ask for it. */
export const lockOf = (folder: string) => `database ${folder}`;

/** Rejects when there is none. */
export async function findFolder(path: string): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory();
  for (const name of path.split('/')) folder = await folder.getDirectoryHandle(name);
  return folder;
}
