// The tables in which private messages are kept, and how their rows are read.
import type { RecordOf, RecordType } from '../../../model/codec';
import type { Row, Schema, Value } from '../../../platform/database';
import { MessageType, NOTICES } from './message_types';

export const DATABASE_NAME = 'privatemessage.db';

/** Notices of followers and of the system are said in no conversation. */
export const isSaid = `type NOT BETWEEN ${NOTICES.join(' AND ')}`;

/** Of a row's conversation, as `nameOf` names it; null for one with nobody, which earlier releases kept. */
export const conversationName = `CASE WHEN roomId IS NULL OR roomId IN ('', 'null')
  THEN 'user ' || nullif(nullif(userId, ''), 'null') ELSE 'group ' || roomId END`;

export const schema: Schema = {
  version: 1,
  tables: [
    'CREATE TABLE private_message_table (id TEXT PRIMARY KEY, roomId TEXT,userId TEXT,nickname TEXT,face TEXT,sex INTEGER,userLevel INTEGER,body TEXT,type INTEGER,time INTEGER,count INTEGER,self INTEGER,extra TEXT,selfId TEXT,isChat INTEGER)',
    'CREATE TABLE unread_private_message_table (userId TEXT PRIMARY KEY,count INTEGER,isFollow INTEGER,showToast INTEGER,selfId TEXT,type INTEGER)',
    'CREATE TABLE friends_table (userId TEXT PRIMARY KEY,selfId TEXT,nickname TEXT,face TEXT,sex INTEGER,userLevel INTEGER)',
    'CREATE TABLE groups_table (id TEXT PRIMARY KEY,selfId TEXT,name TEXT,members TEXT,addTime INTEGER,notice TEXT,ban BLOB,mute BLOB,invite BLOB)',
  ],
  // Serves queries that name the conversation, and ask for what is said, in these very words.
  indexes: [
    `CREATE INDEX IF NOT EXISTS conversation_index
      ON private_message_table (${conversationName}, time, isChat) WHERE ${isSaid}`,
  ],
};

export const receivedColumns = [
  'id',
  'roomId',
  'userId',
  'nickname',
  'face',
  'sex',
  'userLevel',
  'body',
  'type',
  'time',
];
export const ownColumns = ['id', 'nickname', 'face', 'self', 'body', 'type', 'time', 'isChat', 'extra'];
export const friendColumns = ['userId', 'nickname', 'face', 'sex', 'userLevel'];
export const groupColumns = ['id', 'name', 'members', 'addTime', 'notice', 'ban', 'mute', 'invite'];

/** Rows that can't be read are left out: one bad message must not take a whole chat away. */
export function readRows<F>(type: RecordType<F>, rows: readonly Row[]): RecordOf<RecordType<F>>[] {
  return rows.flatMap((row) => {
    try {
      return [type.fromJson(withoutMissing(row))];
    } catch (fault) {
      console.warn('Unreadable row:', fault instanceof Error ? fault.message : fault);
      return [];
    }
  });
}

/** Missing values are stored as the text "null", which people may also write or be called. */
function withoutMissing(row: Row): Row {
  const isMissing = (column: string, value: Value) =>
    value === 'null' && column !== 'nickname' && !(column === 'body' && row.type === MessageType.TEXT);
  return Object.fromEntries(
    Object.entries(row).map(([column, value]) => [column, isMissing(column, value) ? null : value]),
  );
}
