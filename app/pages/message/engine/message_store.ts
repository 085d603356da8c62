// What one signed-in user's phone remembers of private messages: messages, unread counts, friends and groups. With a
// message that goes, its files go.
// Each user has a database, so nobody's messages are seen or overwritten by the next one on the same phone.
import type { Json } from '../../../model/codec';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import type { Database, Statement, Value } from '../../../platform/database';
import { files } from '../../../platform/files';
import { readFileInfo } from './message_frames';
import { messageOrder } from './message_order';
import {
  conversationName,
  friendColumns,
  groupColumns,
  isSaid,
  ownColumns,
  readRows,
  receivedColumns,
} from './message_tables';
import {
  CHAT_TYPES,
  type ConversationKey,
  Delivery,
  FILE_TYPES,
  MessageType,
  SYSTEM_NOTICES,
  conversationOf,
  isChatType,
  isGroupMessage,
  nameOf,
} from './message_types';

export const PAGE_SIZE = 100;
const MOST_COUNTED = 99;

/** Where older messages begin: before this one. */
export interface Start {
  time: number;
  /** What tells the order within a second, and its value. */
  by: Tie;
  tie: Value;
}

/** A row's number grows with each message that the service tells or places. */
type Tie = 'id' | 'rowid';
const tie = (): Tie => (messageOrder.idsGrow ? 'id' : 'rowid');
const NEXT = '(SELECT max(rowid) + 1 FROM private_message_table)';

interface MessagePage {
  /** Oldest first. */
  messages: PrivateMessage[];
  /** Null when there are no older ones. */
  older: Start | null;
}

type Fields = Readonly<Record<string, Json | undefined>>;

const hasFile = `type BETWEEN ${FILE_TYPES.join(' AND ')}`;
const isOfChat = `type BETWEEN ${CHAT_TYPES.join(' AND ')}`;
const isOfSystem = `type BETWEEN ${SYSTEM_NOTICES.join(' AND ')}`;
const inConversation = `${conversationName} = ? AND ${isSaid}`;
/** By conversation, the time of its last message. The order lets SQLite read them from the index alone. */
const lasts = (condition = isSaid) => `SELECT name, max(time) AS last FROM
  (SELECT ${conversationName} AS name, time FROM private_message_table WHERE ${condition} ORDER BY name, time)
  GROUP BY name`;

export class MessageStore {
  constructor(
    private readonly database: Database,
    /** Whose messages these are. */
    readonly userId: string,
  ) {}

  close(): void {
    this.database.close();
  }

  // Messages

  /**
   * What is here already stays: it may have been recalled since, or hold a downloaded file. The others count in the
   * same moment, but for those that the user has read elsewhere.
   */
  async addReceived(messages: readonly Partial<PrivateMessage>[], unread = messages): Promise<void> {
    const isRecalled = ({ type }: Partial<PrivateMessage>) => type === MessageType.RECALLED;
    await this.write(
      ...unread
        .map((message) => PrivateMessage.create(message))
        .filter((message) => this.counts(message))
        .flatMap((message) => this.changeUnread(conversationOf(message), 1, message.id)),
      ...messages
        .filter((message) => !isRecalled(message))
        .map((message) => this.insert('IGNORE', 'private_message_table', receivedColumns, message)),
    );
    const recalled = messages.filter(isRecalled);
    if (recalled.length > 0) await this.discard(...recalled.map((message) => this.recalled(message)));
  }

  /** One that the user just made. `second` names it to the service until that has given it an id. */
  addOwn(message: PrivateMessage, second: number | null = null): Promise<void> {
    const partner = isGroupMessage(message) ? 'roomId' : 'userId';
    const row = { ...message, extra: second };
    return this.write(this.insert('REPLACE', 'private_message_table', [partner, ...ownColumns], row));
  }

  /** The service took an own message, and names it and its time from now on. */
  confirm(message: PrivateMessage, id: string, time = message.time): Promise<void> {
    const becomesMemberMessage = isGroupMessage(message) ? ', self = NULL, userId = selfId' : '';
    return this.write({
      sql: `UPDATE OR REPLACE private_message_table
        SET id = ?, time = ?, rowid = ${NEXT}, isChat = NULL${becomesMemberMessage} WHERE id = ?`,
      values: [id, time, message.id],
    });
  }

  setDelivery(id: string, isChat: number | null): Promise<void> {
    return this.write({
      sql: 'UPDATE private_message_table SET isChat = ? WHERE id = ?',
      values: [isChat, id],
    });
  }

  /** Moves a message behind those that are here of the same second. */
  setTime(id: string, time: number): Promise<void> {
    const sql = `UPDATE private_message_table SET time = ?, rowid = ${NEXT} WHERE id = ?`;
    return this.write({ sql, values: [time, id] });
  }

  /** What is known of a message's file by now. False when the message was deleted or taken back. */
  async setFile(id: string, body: string): Promise<boolean> {
    const isThere = `id = ? AND ${hasFile}`;
    await this.write({
      sql: `UPDATE private_message_table SET body = ? WHERE ${isThere}`,
      values: [body, id],
    });
    const sql = `SELECT 1 FROM private_message_table WHERE ${isThere}`;
    return (await this.database.query({ sql, values: [id] })).length > 0;
  }

  recallOwn(id: string): Promise<void> {
    return this.discard({
      sql: `UPDATE private_message_table
        SET type = ${MessageType.RECALLED_BY_ME}, body = NULL, self = NULL, isChat = NULL WHERE id = ?`,
      values: [id],
    });
  }

  /** The other side took a message back. It keeps its place, or gets one if it was never here. */
  recall(notice: Partial<PrivateMessage>): Promise<void> {
    return this.discard(this.recalled(notice));
  }

  /** Its id stays: the service may tell the message once more. */
  delete(id: string): Promise<void> {
    return this.discard(this.forgotten('id = ?', id));
  }

  /** The newest messages, or those before a place. */
  async page(conversation: ConversationKey, before?: Start, size = PAGE_SIZE): Promise<MessagePage> {
    const by = before?.by ?? tie();
    const rows = await this.database.query({
      sql: `SELECT *, ${by} AS tie FROM private_message_table
        WHERE ${inConversation} AND selfId = ? AND id <> 'im.receive'
        ${before ? `AND (time, ${by}) < (?, ?)` : ''}
        ORDER BY time DESC, ${by} DESC LIMIT ${size}`,
      values: [nameOf(conversation), this.userId, ...(before ? [before.time, before.tie] : [])],
    });
    const oldest = rows.at(-1);
    const isFull = rows.length === size;
    return {
      messages: readRows(PrivateMessage, rows.reverse()),
      older: isFull && oldest ? { time: Number(oldest.time), by, tie: oldest.tie ?? '' } : null,
    };
  }

  /** The paths of all files that messages have on this phone. */
  async heldFiles(): Promise<Set<string>> {
    const rows = await this.database.query({
      sql: `SELECT body FROM private_message_table WHERE ${hasFile}`,
    });
    const paths = rows.flatMap(({ body }) => {
      const { localUrl, cover } = readFileInfo({ body: body ?? null });
      return [localUrl ?? '', cover ?? ''];
    });
    return new Set(paths.filter((path) => path !== ''));
  }

  latest(conversation: ConversationKey): Promise<PrivateMessage | null> {
    return this.newest(inConversation, nameOf(conversation));
  }

  /** Of each conversation, the newest conversation first. */
  async newestOfEach(): Promise<PrivateMessage[]> {
    const sql = `SELECT * FROM (
        SELECT message.*, message.${tie()} AS tie,
          ROW_NUMBER() OVER (PARTITION BY name ORDER BY message.${tie()} DESC) AS place
        FROM (${lasts()}) JOIN private_message_table AS message
          ON ${conversationName} = name AND ${isSaid} AND time = last
        WHERE selfId = ?)
      WHERE place = 1 ORDER BY time DESC, tie DESC`;
    return readRows(PrivateMessage, await this.database.query({ sql, values: [this.userId] }));
  }

  latestFollower(): Promise<PrivateMessage | null> {
    return this.newest('type = ?', MessageType.FOLLOWER);
  }

  latestSystemNotice(): Promise<PrivateMessage | null> {
    return this.newest(isOfSystem);
  }

  /** Newest first. */
  async systemNotices(): Promise<PrivateMessage[]> {
    const sql = `SELECT * FROM private_message_table WHERE ${isOfSystem} AND selfId = ?
      ORDER BY time DESC, ${tie()} DESC`;
    return readRows(PrivateMessage, await this.database.query({ sql, values: [this.userId] }));
  }

  /** Own messages that an earlier run of the app never saw confirmed, in the order of sending. */
  async unconfirmed(): Promise<{ message: PrivateMessage; second: number }[]> {
    const { SENDING, TAKEN, FAILED, SENT_AGAIN } = Delivery;
    const sql = `SELECT * FROM private_message_table
      WHERE self = 1 AND isChat IN (${SENDING}, ${TAKEN}, ${FAILED}, ${SENT_AGAIN}) AND extra <> 'null' AND selfId = ?
      ORDER BY rowid`;
    const rows = await this.database.query({ sql, values: [this.userId] });
    return rows.flatMap((row) =>
      readRows(PrivateMessage, [row]).map((message) => ({ message, second: Number(row.extra) })),
    );
  }

  /** The second that named the latest own message to the service. */
  async lastSecond(): Promise<number> {
    const sql = `SELECT extra FROM private_message_table WHERE extra <> 'null' AND selfId = ?
      ORDER BY time DESC, extra DESC LIMIT 1`;
    return Number((await this.database.query({ sql, values: [this.userId] }))[0]?.extra ?? 0);
  }

  /** Those since then, and in each conversation at least the last that the service has placed, however old. */
  async since(time: number): Promise<PrivateMessage[]> {
    const sql = `SELECT message.* FROM (${lasts(`${isSaid} AND isChat IS NULL`)})
      JOIN private_message_table AS message ON ${conversationName} = name AND ${isSaid} AND time >= min(last, ?)
      WHERE selfId = ? ORDER BY time, ${tie()}`;
    return readRows(PrivateMessage, await this.database.query({ sql, values: [time, this.userId] }));
  }

  async known(ids: readonly string[]): Promise<Set<string>> {
    const sql = 'SELECT id FROM private_message_table WHERE id IN (SELECT value FROM json_each(?))';
    const rows = await this.database.query({ sql, values: [JSON.stringify(ids)] });
    return new Set(rows.map(({ id }) => String(id)));
  }

  async has(id: string): Promise<boolean> {
    const sql = 'SELECT 1 FROM private_message_table WHERE id = ?';
    return (await this.database.query({ sql, values: [id] })).length > 0;
  }

  /** False for one that was deleted. */
  async holds(id: string): Promise<boolean> {
    const sql = 'SELECT 1 FROM private_message_table WHERE id = ? AND type IS NOT NULL';
    return (await this.database.query({ sql, values: [id] })).length > 0;
  }

  /** Those that are here, oldest first, but for what was deleted. */
  async held(ids: readonly string[]): Promise<PrivateMessage[]> {
    const sql = `SELECT * FROM private_message_table
      WHERE id IN (SELECT value FROM json_each(?)) AND type IS NOT NULL ORDER BY time, ${tie()}`;
    return readRows(PrivateMessage, await this.database.query({ sql, values: [JSON.stringify(ids)] }));
  }

  // Unread counts, one row a conversation. `userId` is the partner's or the group's id; groups have `type` 1.

  async unread(): Promise<PrivateMessage[]> {
    const sql = 'SELECT * FROM unread_private_message_table WHERE selfId = ?';
    return readRows(PrivateMessage, await this.database.query({ sql, values: [this.userId] }));
  }

  async unreadOf({ isGroup, id }: ConversationKey): Promise<PrivateMessage | null> {
    const sql = 'SELECT * FROM unread_private_message_table WHERE userId = ? AND type = ? AND selfId = ?';
    const rows = await this.database.query({ sql, values: [id, isGroup ? 1 : 0, this.userId] });
    return readRows(PrivateMessage, rows)[0] ?? null;
  }

  /** Notices and the user's own lines don't. */
  counts({ type, userId }: PrivateMessage): boolean {
    return isChatType(type) && userId !== this.userId;
  }

  /** So many messages, or all. */
  markRead(conversation: ConversationKey, messages = Infinity): Promise<void> {
    return this.write(...this.changeUnread(conversation, -messages));
  }

  /** `showToast` 0 keeps the hint to follow the partner from showing. */
  saveUnread(rows: readonly { key: ConversationKey; count: number; showToast?: number }[]): Promise<void> {
    const columns = ['userId', 'count', 'isFollow', 'showToast', 'type'];
    return this.write(
      ...rows.map(({ key, count, showToast = 1 }) =>
        this.insert('REPLACE', 'unread_private_message_table', columns, {
          userId: key.id,
          count,
          isFollow: 0,
          showToast,
          type: key.isGroup ? 1 : 0,
        }),
      ),
    );
  }

  /** With all its messages. */
  deleteConversation(conversation: ConversationKey): Promise<void> {
    return this.discard(this.forgotten(inConversation, nameOf(conversation)), {
      sql: 'DELETE FROM unread_private_message_table WHERE userId = ?',
      values: [conversation.id],
    });
  }

  // Friends

  async friends(): Promise<PrivateMessage[]> {
    const sql = 'SELECT * FROM friends_table WHERE selfId = ?';
    return readRows(PrivateMessage, await this.database.query({ sql, values: [this.userId] }));
  }

  replaceFriends(friends: readonly PrivateMessage[]): Promise<void> {
    return this.write(
      { sql: 'DELETE FROM friends_table WHERE selfId = ?', values: [this.userId] },
      ...friends.map((friend) => this.insert('REPLACE', 'friends_table', friendColumns, friend)),
    );
  }

  // Groups

  async groups(): Promise<Group[]> {
    const sql = 'SELECT * FROM groups_table WHERE selfId = ?';
    return readRows(Group, await this.database.query({ sql, values: [this.userId] }));
  }

  saveGroup(group: Group): Promise<void> {
    return this.write(this.insert('REPLACE', 'groups_table', groupColumns, group));
  }

  replaceGroups(groups: readonly Group[]): Promise<void> {
    return this.write(
      { sql: 'DELETE FROM groups_table WHERE selfId = ?', values: [this.userId] },
      ...groups.map((group) => this.insert('REPLACE', 'groups_table', groupColumns, group)),
    );
  }

  /** With its messages. */
  forgetGroup(id: string): Promise<void> {
    return this.discard(
      { sql: 'DELETE FROM groups_table WHERE id = ?', values: [id] },
      { sql: 'DELETE FROM private_message_table WHERE roomId = ?', values: [id] },
      { sql: 'DELETE FROM unread_private_message_table WHERE userId = ?', values: [id] },
    );
  }

  /** Adds so many, unless `message` is here already. */
  private changeUnread({ isGroup, id }: ConversationKey, by: number, message: string | null = null) {
    const isSaidBefore = `${conversationName} = 'user ' || ?2 AND ${isSaid} AND self IS NOT 1 AND ${isOfChat}`;
    // What a partner said before anybody counted stands for one.
    const uncounted = isGroup ? 0 : `EXISTS (SELECT 1 FROM private_message_table WHERE ${isSaidBefore})`;
    return [
      {
        sql: `INSERT OR REPLACE INTO unread_private_message_table (selfId, userId, type, count, isFollow, showToast)
          SELECT ?1, ?2, ?3, ${uncounted}, 0, 1
          WHERE NOT EXISTS (SELECT 1 FROM unread_private_message_table WHERE userId = ?2 AND type = ?3)`,
        values: [this.userId, id, isGroup ? 1 : 0],
      },
      {
        sql: `UPDATE unread_private_message_table SET count = max(0, min(count + ?, ${MOST_COUNTED}))
          WHERE userId = ? AND NOT EXISTS (SELECT 1 FROM private_message_table WHERE id = ?)`,
        values: [by, id, message],
      },
    ];
  }

  private async newest(condition: string, ...values: Value[]): Promise<PrivateMessage | null> {
    const sql = `SELECT * FROM private_message_table WHERE ${condition} AND selfId = ?
      ORDER BY time DESC, ${tie()} DESC LIMIT 1`;
    const rows = await this.database.query({ sql, values: [...values, this.userId] });
    return readRows(PrivateMessage, rows)[0] ?? null;
  }

  /** Unless it was deleted, or taken back by the user. */
  private recalled(message: Partial<PrivateMessage>): Statement {
    const columns = ['id', 'userId', 'nickname', 'time', 'face', 'type', 'roomId'];
    const row = { ...message, type: MessageType.RECALLED };
    const { sql, values } = this.insert('ABORT', 'private_message_table', columns, row);
    return {
      sql: `${sql} ON CONFLICT (id) DO UPDATE
        SET type = excluded.type, nickname = excluded.nickname, body = NULL
        WHERE private_message_table.type <> ${MessageType.RECALLED_BY_ME}`,
      values,
    };
  }

  /** Of such a message only the id is left. Without a type it is found nowhere. */
  private forgotten(condition: string, value: Value): Statement {
    return {
      sql: `INSERT OR REPLACE INTO private_message_table (id, selfId)
        SELECT id, selfId FROM private_message_table WHERE ${condition}`,
      values: [value],
    };
  }

  private insert(orElse: string, table: string, columns: readonly string[], values: Fields) {
    const names = ['selfId', ...columns];
    return {
      sql: `INSERT OR ${orElse} INTO ${table} (${names.join()}) VALUES (${names.map(() => '?').join()})`,
      values: [this.userId, ...columns.map((column) => String(values[column] ?? null))],
    };
  }

  /** Files that nobody holds after it leave the phone, too. */
  private async discard(...statements: Statement[]): Promise<void> {
    const before = await this.heldFiles();
    await this.write(...statements);
    if (before.size === 0) return;
    const held = await this.heldFiles();
    await Promise.allSettled([...before].filter((path) => !held.has(path)).map(files.remove));
  }

  private write(...statements: Statement[]): Promise<void> {
    return this.database.transaction(statements);
  }
}
