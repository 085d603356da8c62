// The browser's private file system, in which each database has a folder.
export const DATABASES = 'databases';

/** Rejects when there is none. */
export async function findFolder(path: string): Promise<FileSystemDirectoryHandle> {
  let folder = await navigator.storage.getDirectory();
  for (const name of path.split('/')) folder = await folder.getDirectoryHandle(name);
  return folder;
}
