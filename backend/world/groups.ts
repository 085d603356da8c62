// Chat groups and who is in them.
import { randomBytes } from 'node:crypto';
import { unixNow } from '../clock';
import type { Member } from './members';

export interface Membership {
  /** What the group calls this member; empty for the member's own name. */
  nickname: string;
  /** This member wants no notices from the group. */
  mute: boolean;
  /** This member may not write. */
  ban: boolean;
}

export interface Group {
  id: string;
  name: string;
  notice: string;
  /** Nobody but the owner may write. */
  ban: boolean;
  /** Members may bring others in. */
  invite: boolean;
  addTime: number;
  /** The word that lets its finder in. */
  command: string;
  ownerId: string;
  /** By member id, the owner first. */
  members: Map<string, Membership>;
}

export class Groups {
  readonly #byId = new Map<string, Group>();
  #nextId = 500001;

  create(owner: Member, name: string): Group {
    const group: Group = {
      id: String(this.#nextId++),
      name,
      notice: '',
      ban: false,
      invite: true,
      addTime: unixNow(),
      command: randomBytes(5).toString('hex'),
      ownerId: owner.id,
      members: new Map(),
    };
    this.join(group, owner);
    this.#byId.set(group.id, group);
    return group;
  }

  join(group: Group, { id }: Member) {
    if (!group.members.has(id)) group.members.set(id, { nickname: '', mute: false, ban: false });
  }

  find(id: string): Group | undefined {
    return this.#byId.get(id);
  }

  byCommand(command: string): Group | undefined {
    return [...this.#byId.values()].find((group) => group.command === command);
  }

  of({ id }: Member): Group[] {
    return [...this.#byId.values()].filter((group) => group.members.has(id));
  }

  dissolve(group: Group) {
    this.#byId.delete(group.id);
  }
}
