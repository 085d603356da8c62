// Files of chats that no message holds: it was deleted as the app ended, or the file came too late.
import { databaseFolders, openDatabase } from '../../platform/database';
import { files } from '../../platform/files';
import { FOLDER } from './engine/chat_files';
import { MessageStore } from './engine/message_store';
import { DATABASE_NAME, schema } from './engine/message_tables';
import { messaging } from './messenger';

/** Leaves everything where it can't be known what is held: another window may have a user's messages. */
export async function removeLeftoverFiles(): Promise<void> {
  const kept = await files.list(`${FOLDER}/`);
  if (kept.length === 0) return;
  const held = new Set<string>();
  for (const userId of await databaseFolders()) {
    const ofUser = await heldBy(userId);
    if (!ofUser) return;
    for (const path of ofUser) held.add(path);
  }
  await Promise.allSettled(kept.filter((path) => !held.has(path)).map(files.remove));
}

async function heldBy(userId: string): Promise<Set<string> | null> {
  const { messenger, keeping } = messaging;
  if (messenger?.userId === userId) return keeping === 'here' ? messenger.store.heldFiles() : null;
  let isWhole = true;
  const onChange = () => (isWhole = false);
  const database = await openDatabase({ folder: userId, name: DATABASE_NAME, schema, onChange });
  try {
    const held = await new MessageStore(database, userId).heldFiles();
    return isWhole ? held : null;
  } finally {
    database.close();
  }
}
