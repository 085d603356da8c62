// The signed-in user's groups: what every screen shows of them, also without a network. Each group is one record
// that changes in place, so that an open chat, its details and the lists always agree.
import { makeAutoObservable, observable, reaction, runInAction } from 'mobx';
import { OnRefreshGroupDeleteEvent, OnRefreshGroupEvent } from '../../../eventbus/events';
import { Lifetime } from '../../../eventbus/lifetime';
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { readDict, readOr } from '../../../model/codec';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import { growingPause } from '../../../platform/growing_pause';
import { SpUtil } from '../../../platform/sp_util';
import type { MessageStore } from './message_store';
import { byAge } from './message_order';
import { MessageType } from './message_types';

const REFRESH_AFTER = 1000;
/** Between the questions for two groups' members. */
const PAUSE = 100;
const FIRST_PAUSE = 6000;
const LONGEST_PAUSE = 60_000;
/** All groups are asked for no oftener, however often the connection breaks. */
const CATCHES_UP_EVERY = 60_000;

/** The groups that a user of this phone is no longer in, also from earlier runs of the app. */
const endedKey = (userId: string) => `endedGroups ${userId}`;

/** The user has left it, or it is no more. Its messages go at once, or when that user is next signed in. */
export function endGroup(userId: string, id: string): void {
  const ended = SpUtil.getStringList(endedKey(userId));
  if (!ended.includes(id)) SpUtil.putStringList(endedKey(userId), [...ended, id]);
}

export class GroupCache {
  readonly groups = observable.array<Group>();
  /** The backend has told them, so that others are no more. */
  isComplete = false;
  /** Why the backend has not told them yet. */
  failure = '';
  readonly #store: MessageStore;
  readonly #life = new Lifetime();
  readonly #meeting = new Set<string>();
  /** Of each group, the latest that the service has told of the user's coming or going. */
  readonly #latest = new Map<string | null, PrivateMessage>();
  #isOpen = false;
  #askedAt = 0;
  /** In a row. */
  #failures = 0;
  /** When they are asked for next. */
  #refreshesAt = Infinity;
  #endWaiting = () => {};

  constructor(store: MessageStore) {
    this.#store = store;
    makeAutoObservable(this, { groups: false }, { autoBind: true });
  }

  async open(): Promise<void> {
    this.#isOpen = true;
    this.#life.on(OnRefreshGroupEvent, ({ groupId }) => void this.fetch(groupId));
    this.#life.on(OnRefreshGroupDeleteEvent, ({ groupId }) => void this.forget(groupId));
    this.#life.after(REFRESH_AFTER, () => void this.refresh());
    const stored = await this.#store.groups();
    runInAction(() => this.groups.replace(stored));
    for (const { id } of stored) if (id && this.hasEnded(id)) await this.forget(id);
  }

  close(): void {
    this.#isOpen = false;
    this.#life.end();
  }

  find(id: string | null): Group | undefined {
    return this.groups.find((group) => group.id === id);
  }

  /** Runs `act` once the user is no longer in the group, or it is no more; returns what ends the waiting. */
  onEnd(id: string | null, act: () => void): () => void {
    return reaction(
      () => this.find(id) !== undefined,
      (isThere) => !isThere && act(),
    );
  }

  /** A connection stands: what changed since the one before, nobody may have told. */
  catchUp(): void {
    // Otherwise they are about to be asked for.
    if (!this.isComplete) return;
    this.refreshWithin(Math.max(0, this.#askedAt + CATCHES_UP_EVERY - Date.now()));
  }

  /** All groups anew from the backend, then the members of each. */
  async refresh(): Promise<void> {
    this.#askedAt = Date.now();
    this.#refreshesAt = Infinity;
    this.#endWaiting();
    const endedBefore = this.ended;
    const latestBefore = new Map(this.#latest);
    const answer = await ask.get(ServiceUrl.GET_GROUP_LIST, {}, rowsOf(Group));
    if (!this.#isOpen) return;
    if (!answer.ok) {
      runInAction(() => (this.failure = answer.message));
      this.refreshWithin(this.pauseAfterFailure());
      return;
    }
    const listed = this.withoutEnded(answer.value, endedBefore).map((group) => this.merged(group));
    // Into these, somebody brought the user back while the backend answered.
    const reopened = this.groups.filter(
      (group) => this.#latest.get(group.id) !== latestBefore.get(group.id) && !listed.includes(group),
    );
    const groups = [...listed, ...reopened];
    runInAction(() => {
      this.groups.replace(groups);
      this.isComplete = true;
      this.failure = '';
      this.#failures = 0;
    });
    await this.#store.replaceGroups(groups);
    if (!this.#isOpen) return;
    groups.forEach((group, index) => this.#life.after(index * PAUSE, () => void this.fetchMembers(group)));
  }

  /** However many want it, they are asked for once. */
  private refreshWithin(pause: number): void {
    const time = Date.now() + pause;
    if (time >= this.#refreshesAt) return;
    this.#endWaiting();
    this.#refreshesAt = time;
    this.#endWaiting = this.#life.after(pause, () => void this.refresh());
  }

  private pauseAfterFailure(): number {
    return growingPause(this.#failures++, FIRST_PAUSE, LONGEST_PAUSE);
  }

  /** One group that is new here, or that somebody changed. Gives what went wrong, or nothing. */
  async fetch(id: string): Promise<string> {
    const endedBefore = this.ended;
    const answer = await ask.get(ServiceUrl.DO_GROUP, { id }, Group.fromJson);
    if (!this.#isOpen) return '';
    if (!answer.ok) {
      // Unless the backend lists all others, a new group would pass for one that is no more.
      runInAction(() => (this.isComplete = false));
      this.refreshWithin(this.pauseAfterFailure());
      return answer.message;
    }
    const [fetched] = this.withoutEnded([answer.value], endedBefore);
    if (!fetched) return '';
    const group = this.merged(fetched);
    runInAction(() => this.groups.replace([...this.groups.filter((each) => each.id !== id), group]));
    return this.fetchMembers(this.find(id) ?? group);
  }

  /** A notice of the service about a group. */
  take({ roomId, type, body }: PrivateMessage): void {
    const group = this.find(roomId);
    if (!group) {
      if (roomId) void this.meet(roomId);
      return;
    }
    switch (type) {
      case MessageType.INVITED:
        void this.fetchMembers(group);
        return;
      case MessageType.GROUP_MUTED:
      case MessageType.GROUP_UNMUTED:
        group.ban = type === MessageType.GROUP_MUTED;
        break;
      case MessageType.MEMBER_MUTED:
      case MessageType.MEMBER_UNMUTED:
        changeMember(group, readUserId(body), { ban: type === MessageType.MEMBER_MUTED });
        break;
      case MessageType.RENAMED:
        group.name = String(body);
        break;
      case MessageType.NEW_NOTICE:
        group.notice = String(body);
        break;
      case MessageType.INVITING_CHANGED:
        group.invite = String(body) === 'true';
        break;
      default:
        return;
    }
    void this.save(group);
  }

  /** Stores what a screen changed in the group, or a group that it made. */
  async save(group: Group): Promise<void> {
    if (!this.find(group.id)) this.groups.push(group);
    await this.#store.saveGroup(group);
  }

  /** The user is no longer in the group, or it is no more. What was said there before may still come. */
  hasEnded(id: string | null): boolean {
    return id !== null && this.ended.includes(id);
  }

  /** The user came or went. False for what was missed, and is told after what has happened since. */
  learnChange(change: PrivateMessage): boolean {
    if (change.roomId === null) {
      // Only the backend knows which group it was.
      this.catchUp();
      return false;
    }
    const latest = this.#latest.get(change.roomId);
    if (latest && byAge(change, latest) < 0) return false;
    this.#latest.set(change.roomId, change);
    return true;
  }

  /** Somebody has brought the user back in. */
  reopen(id: string | null): void {
    const others = this.ended.filter((each) => each !== id);
    if (this.hasEnded(id)) SpUtil.putStringList(endedKey(this.#store.userId), others);
  }

  async forget(id: string): Promise<void> {
    endGroup(this.#store.userId, id);
    const group = this.find(id);
    if (group) this.groups.remove(group);
    await this.#store.forgetGroup(id);
  }

  private get ended(): string[] {
    return SpUtil.getStringList(endedKey(this.#store.userId));
  }

  /** The backend still lists what ended while it answered; what had ended before and is listed goes on. */
  private withoutEnded(groups: readonly Group[], endedBefore: readonly string[]): Group[] {
    for (const id of endedBefore) if (groups.some((group) => group.id === id)) this.reopen(id);
    return groups.filter(({ id }) => !this.hasEnded(id));
  }

  /** Many messages of a new group may come before the backend has told about it. */
  private async meet(id: string): Promise<void> {
    if (this.#meeting.has(id)) return;
    this.#meeting.add(id);
    await this.fetch(id);
    this.#meeting.delete(id);
  }

  private async fetchMembers(group: Group): Promise<string> {
    const answer = await askMembers(group.id);
    if (!this.#isOpen || !this.find(group.id)) return '';
    if (!answer.ok) return answer.message;
    runInAction(() => setMembers(group, answer.value));
    await this.#store.saveGroup(group);
    return '';
  }

  /** The record that screens hold, with the backend's values. */
  private merged(group: Group): Group {
    const known = this.find(group.id);
    const members = membersOf(group);
    if (members.length > 0) setMembers(group, members);
    // Some backends only say how many there are. Who they are is asked for next.
    else group.members = known?.members ?? null;
    return known ? Object.assign(known, group) : observable(group);
  }
}

export const askMembers = (groupId: string | null) =>
  ask.get(ServiceUrl.GET_MEMBER_LIST, { groupId }, rowsOf(PrivateMessage));

/** The owner first. */
export function membersOf({ members }: Group): PrivateMessage[] {
  return readOr([], () => PrivateMessage.listFromJson(readDict(members)));
}

export function setMembers(group: Group, members: readonly PrivateMessage[]): void {
  group.members = JSON.stringify(members.map((member) => PrivateMessage.toJson(member)));
}

export function changeMember(group: Group, userId: string, news: Partial<PrivateMessage>): void {
  setMembers(
    group,
    membersOf(group).map((member) => (member.userId === userId ? { ...member, ...news } : member)),
  );
}

function readUserId(body: PrivateMessage['body']): string {
  return readOr('', () => PrivateMessage.fromText(String(body)).userId ?? '');
}
