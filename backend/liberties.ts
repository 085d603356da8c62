// What other backends may do as well: clients are promised none of it, and have to bear all of it. Off by default;
// `LIBERTIES=all`, `all,-ids`, or some of the names below, takes them from the start, and the switch `liberties` at any
// time.
import type { FastifyRequest } from 'fastify';
import { Refusal } from './refusal';
import { settings } from './settings';
import type { Member } from './world/members';

export const liberties = {
  ids: 'ids of messages are random texts',
  keys: 'frames and records have further keys, and null for what is empty',
  clock: 'the time in im.health only counts whole seconds',
  uploads: 'no im.confirm after uploads',
  echo: 'lines in groups come back to who wrote them',
  times: 'messages tell the time of their sender’s phone, whose clock may be minutes slow or ahead',
  history:
    'the history holds recalls, group changes and notices, and what was read before, not only what is unread',
  phones: 'a second connection of a member ends the first',
  delivery: 'a message counts as delivered once it is written to a phone, and is never sent again',
  lists: 'null for lists without rows, the last page again for those behind it, members of groups as a list',
  records: 'what members paid and earned comes oldest first, ten a page, and gifts without their room’s id',
  watched: 'the list of watched videos only tells what it takes to show and play them',
  config: 'odd entries in the configuration, no address for publishing, and releases that count on from 57',
  tokens: 'tokens that are no word: with "=", "/" and ":"; another one, of no use, in a member’s own record',
  streams: 'addresses of streams have a query of their own, and only pages of their own origin may read them',
  hosts:
    'streams come from a host that the configuration doesn’t name, which sends some viewers on to another',
  silence: 'streams from the studio announce sound that never comes',
  copies: 'streams of basketball have no smaller copy',
  writes: 'changes are answered with anything, and new comments don’t say to what; texts come as plain text',
  strict: 'requests name their platform, uploads their user, and expired tokens are refused everywhere',
} as const;

type Liberty = keyof typeof liberties;
type Fields = Readonly<Record<string, unknown>>;

/** Each has a meaning for some other kind of frame or record. */
const FURTHER_KEYS = {
  node: 'im-3',
  code: 0,
  time: '2026-01-01 20:15:00',
  type: 'push',
  list: null,
  body: {},
  content: {},
};
const FURTHER_COLUMNS = { createBy: null, updateBy: 'admin', tenant: '7' };

/** What an address of a stream asks for by itself. */
export const STREAM_LINE = 'line=cdn-2';

/** From there, viewers are sent on to where a stream really lies. */
export const MOVED = '/moved/';

export class Liberties {
  #taken = new Set<string>();

  constructor() {
    this.take(settings.liberties);
  }

  /** Names with commas between, "all", "all" without some, or nothing. */
  take(names: string) {
    const listed = names.split(',').filter(Boolean);
    const taken = listed.includes('all') ? Object.keys(liberties) : listed;
    this.#taken = new Set(taken.filter((name) => !listed.includes(`-${name}`)));
  }

  has(liberty: Liberty): boolean {
    return this.#taken.has(liberty);
  }

  /** What a chat service writes to its sockets. */
  frame(frame: { id: string }): string {
    if (this.#taken.size === 0) return JSON.stringify(frame);
    const time = this.has('clock') && frame.id === 'im.health' && { time: Math.floor(process.uptime()) };
    return JSON.stringify({ ...(this.has('keys') && FURTHER_KEYS), ...frame, ...time }, this.#value);
  }

  /** What a request is answered with; `undefined` where nobody reads the answer. */
  answer(method: string, answer: unknown): { type: string; body: string } {
    const json = { type: 'application/json; charset=utf-8', body: '' };
    const text = { type: 'text/plain; charset=utf-8', body: '' };
    if (this.has('writes') && typeof answer === 'string') return { ...text, body: answer };
    if (this.has('writes') && answer === undefined) {
      if (method === 'DELETE') return text;
      return { ...json, body: method === 'PUT' ? '"1"' : '{"code":0,"msg":"success"}' };
    }
    return { ...json, body: JSON.stringify(answer ?? 'ok', this.#value) };
  }

  /** Changes what stands in an answer or a frame, however deep. */
  readonly #value = (_key: string, value: unknown): unknown => {
    if (Array.isArray(value)) return this.has('lists') && value.length === 0 ? null : value;
    if (typeof value !== 'object' || value === null) return value;
    // An empty record says that there is none.
    if (Object.keys(value).length === 0) return value;
    const row = this.#streams(this.#columns(value));
    return this.has('lists') && row.members ? { ...row, members: JSON.parse(String(row.members)) } : row;
  };

  #columns(row: object): Fields {
    if (!this.has('keys')) return { ...row };
    const values = Object.entries(row).map(([key, value]) => [key, value === '' ? null : value]);
    return { ...FURTHER_COLUMNS, ...Object.fromEntries(values) };
  }

  #streams(row: Fields): Fields {
    if (!row.flv) return row;
    const flv = this.has('hosts') ? elsewhere(String(row.flv), Number(row.id) % 2 === 0) : row.flv;
    if (!this.has('streams')) return { ...row, flv };
    return { ...row, flv: `${flv}?${STREAM_LINE}`, rtmp: `${row.rtmp}?${STREAM_LINE}` };
  }
}

/** Another name of this machine. */
function elsewhere(stream: string, isMoved: boolean): string {
  const address = new URL(stream);
  address.hostname = 'localhost';
  return isMoved ? address.href.replace('/live/', MOVED) : address.href;
}

/** What a member's phone sends as the time: each keeps its error, and some have none. */
export const byOwnClock = ({ id }: Member, time: number) => time + ((Number(id) % 4) - 2) * 150;

/** What it takes to show and play a watched video. */
const WATCHED = ['id', 'title', 'video', 'videoCover', 'videoLen', 'pv', 'createTime', 'state'];
export const watchedRow = (row: object) =>
  Object.fromEntries(Object.entries(row).filter(([key]) => WATCHED.includes(key)));

/** The configuration, with what nobody would miss. */
export function withOddEntries(config: {
  url: object;
  anchorGrade: object[];
  userGrade: object[];
  version: { version?: unknown };
}) {
  return {
    ...config,
    anchorGrade: [null, ...config.anchorGrade],
    userGrade: config.userGrade.map((grade, i) => (i === 1 ? { ...grade, exp: 'n/a' } : grade)),
    newsType: null,
    url: { ...config.url, pushUrl: null },
    version: { ...config.version, version: 56 + Number(config.version.version), force: true },
  };
}

/** Refuses what lacks the headers that clients always send. */
export function insistOnHeaders(request: FastifyRequest, member: Member | null) {
  const { authorization, 'user-agent': platform = '' } = request.headers;
  if (!/^(Android|IOS)$/.test(platform)) throw new Refusal('没有权限', 403);
  if ((authorization || request.isMultipart()) && !member) throw new Refusal('请先登录', 401);
}
