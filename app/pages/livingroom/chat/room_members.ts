// Who is in a room: an entry a connection, most of them with a signed-in user.
import { computed, makeObservable } from 'mobx';
import { RoomUserInfo } from '../../../model/user_info';
import type { Lifetime } from '../../../eventbus/lifetime';
import { PacedChange } from './paced_change';
import type { Member } from './room_protocol';

export class RoomMembers {
  private readonly byUid = new Map<string, RoomUserInfo>();
  private readonly change: PacedChange;

  constructor(life: Lifetime) {
    this.change = new PacedChange(life);
    makeObservable(this, { all: computed, distinct: computed });
  }

  get all(): readonly RoomUserInfo[] {
    this.change.observed();
    return [...this.byUid.values()];
  }

  /** An entry a user, those who came last at the end. */
  get distinct(): readonly RoomUserInfo[] {
    const users = new Map<string, RoomUserInfo>();
    for (const member of this.all) {
      if (!member.userid) continue;
      users.delete(member.userid);
      users.set(member.userid, member);
    }
    return [...users.values()];
  }

  get(uid: string | null): RoomUserInfo | undefined {
    return this.byUid.get(uid ?? '');
  }

  /** By the latest of their connections. Asked at once: the lists above may lag behind while they are drawn. */
  ofUser(userid: string | null): RoomUserInfo | undefined {
    return userid ? [...this.byUid.values()].findLast((member) => member.userid === userid) : undefined;
  }

  replace(members: readonly Member[]): void {
    this.byUid.clear();
    for (const member of members) this.join(member);
    this.change.soon();
  }

  /** Somebody who may have been there without a name. */
  join(member: Member): void {
    this.byUid.delete(member.uid);
    this.byUid.set(member.uid, RoomUserInfo.create(member));
    this.change.soon();
  }

  enter(uid: string | null): void {
    if (!this.get(uid)) this.join(RoomUserInfo.create({ uid }));
  }

  leave(uid: string | null): void {
    this.byUid.delete(uid ?? '');
    this.change.soon();
  }
}
