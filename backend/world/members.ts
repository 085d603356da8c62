// The people: viewers and anchors, what they own, whom they know, and the tokens they are signed in with.
import { createHash, createHmac } from 'node:crypto';
import { unixNow } from '../clock';
import { levelOf, userLevels } from './catalogue';
import { Purse } from './purse';

const WELCOME_SILVER = 100;

export interface Member {
  id: string;
  username: string;
  area: string;
  phone: string;
  /** MD5 of the password, as clients send it; empty when none is set. */
  password: string;
  face: string;
  sex: number;
  intro: string;
  honor: string;
  certName: string;
  isAnchor: boolean;
  isAgent: boolean;
  frozen: boolean;
  purse: Purse;
  goldSent: number;
  silverSent: number;
  goldReceived: number;
  userExp: number;
  anchorExp: number;
  /** Followers from before this run; those of this run are counted from `follows`. */
  earlierFans: number;
  /** Whom this member follows, with the time (unix seconds) since when. */
  follows: Map<string, number>;
  blacklist: Map<string, number>;
  /** Rooms whose next broadcast this member wants to hear of. */
  reminders: Set<string>;
  /** When this member last watched a room or a short video, by its id. */
  watchedRooms: Map<string, number>;
  watchedStories: Map<string, number>;
  wxOpenid: string;
  wxName: string;
  takesMessages: boolean;
  createdAt: number;
  signIn: number;
  signInTimes: number;
  /** Where push notices reach the member's phone. */
  pushId: string;
  /** Who brought the member here, if an agent did, and when. */
  agentId: string;
  agentSince: number;
}

export const md5 = (text: string) => createHash('md5').update(text).digest('hex');

export class Members {
  readonly #byId = new Map<string, Member>();
  readonly #signedOut = new Set<string>();
  /** Who a digest of id and token stands for, by which files are sent and fetched. */
  readonly #byDigest = new Map<string, { member: Member; token: string }>();
  readonly #tokenKey: string;
  #nextId = 200001;
  #issued = 0;

  constructor(seed: number) {
    this.#tokenKey = `members of world ${seed}`;
  }

  get all(): Member[] {
    return [...this.#byId.values()];
  }

  add(member: Member): Member {
    this.#byId.set(member.id, member);
    return member;
  }

  find(id: string): Member | undefined {
    return this.#byId.get(id);
  }

  get(id: string): Member {
    const member = this.#byId.get(id);
    if (!member) throw new Error(`no member ${id}`);
    return member;
  }

  byPhone(area: string, phone: string) {
    return this.all.find((member) => member.phone === phone && member.area === area);
  }

  byWechat(openId: string) {
    return this.all.find((member) => member.wxOpenid === openId);
  }

  /** Somebody signs in with a phone that nobody has yet. */
  register(area: string, phone: string): Member {
    const id = String(this.#nextId++);
    const now = unixNow();
    const username = `球迷${id.slice(-4)}${phone.slice(-2)}`;
    const member = this.add({ ...newcomer(), id, area, phone, username, createdAt: now });
    member.purse.change('silver', WELCOME_SILVER, 'welcome', now);
    return member;
  }

  /** Whom a list of ids and times stands for, the newest first. */
  withTime(relations: Map<string, number>): [Member, number][] {
    const people = [...relations].map(([id, time]): [Member, number] => [this.get(id), time]);
    return people.sort(([, a], [, b]) => b - a);
  }

  fans(id: string): Member[] {
    return this.all.filter((member) => member.follows.has(id));
  }

  fanCount(member: Member): number {
    return member.earlierFans + this.fans(member.id).length;
  }

  // Tokens carry their owner and a signature, so that developers stay signed in when the backend restarts.

  signIn(member: Member, hasSigns = false): string {
    const claim = `${member.id}.${Date.now().toString(36)}${(this.#issued++).toString(36)}`;
    const token = `${claim}.${this.#sign(claim)}`;
    return hasSigns ? `a:/${token}==` : token;
  }

  signOut(token: string) {
    this.#signedOut.add(token);
  }

  byToken(token: string): Member | null {
    const word = token.replace(/^a:\/(.*)==$/, '$1');
    const claim = word.slice(0, word.lastIndexOf('.'));
    if (this.#signedOut.has(token) || word !== `${claim}.${this.#sign(claim)}`) return null;
    const member = this.#byId.get(claim.slice(0, claim.indexOf('.'))) ?? null;
    if (member) this.#byDigest.set(md5(`${member.id}${token}`), { member, token });
    return member;
  }

  byDigest(digest: string): Member | null {
    const known = this.#byDigest.get(digest);
    return known ? this.byToken(known.token) : null;
  }

  #sign(claim: string) {
    return createHmac('sha256', this.#tokenKey).update(claim).digest('hex').slice(0, 32);
  }
}

/** Somebody who owns nothing and knows nobody. */
export const newcomer = (): Omit<Member, 'id' | 'area' | 'phone' | 'username' | 'createdAt'> => ({
  password: '',
  face: 'images/face/01.jpg',
  sex: 0,
  intro: '',
  honor: '',
  certName: '',
  isAnchor: false,
  isAgent: false,
  frozen: false,
  purse: new Purse(),
  goldSent: 0,
  silverSent: 0,
  goldReceived: 0,
  userExp: 0,
  anchorExp: 0,
  earlierFans: 0,
  follows: new Map(),
  blacklist: new Map(),
  reminders: new Set(),
  watchedRooms: new Map(),
  watchedStories: new Map(),
  wxOpenid: '',
  wxName: '',
  takesMessages: true,
  signIn: 0,
  signInTimes: 0,
  pushId: '',
  agentId: '',
  agentSince: 0,
});

/** By the ids that the world gives them. */
export const isViewer = ({ id }: Member) => id.startsWith('11');
export const isSimulated = (member: Member) => isViewer(member) || member.id.startsWith('10');

export const userGrade = (member: Member) => levelOf(userLevels, member.userExp);
