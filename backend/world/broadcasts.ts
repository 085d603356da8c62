// Broadcasts of this run, with what happened during each.
import { LiveRecord } from '../../app/model/broadcast';
import type { Json } from '../../app/model/codec';
import type { GivenGift } from './orders';

interface Broadcast {
  id: string;
  roomId: string;
  startTime: number;
  /** 0 while it goes on. */
  endTime: number;
  /** Users, and the connections of those who aren't signed in. */
  viewers: Set<string>;
  followers: Set<string>;
  comments: number;
}

export class Broadcasts {
  readonly #all: Broadcast[] = [];

  begin(roomId: string, now: number) {
    // Closing a broadcast that still runs keeps at most one open for each room, which current()
    // relies on.
    this.end(roomId, now);
    // Broadcasts are never removed, so the length of the list gives a fresh id each time.
    this.#all.push({
      id: String(800001 + this.#all.length),
      roomId,
      startTime: now,
      endTime: 0,
      viewers: new Set(),
      followers: new Set(),
      comments: 0,
    });
  }

  /**
   * Does nothing when the room has no open broadcast, so ending twice keeps the first end time.
   */
  end(roomId: string, now: number) {
    const current = this.current(roomId);
    if (current) current.endTime = now;
  }

  current(roomId: string): Broadcast | undefined {
    return this.#all.findLast((each) => each.roomId === roomId && each.endTime === 0);
  }

  /** The newest first. */
  ofRoom(roomId: string): Broadcast[] {
    // New ones are appended, so reversing the filtered copy is enough. The broadcasts in it are
    // the stored objects.
    return this.#all.filter((each) => each.roomId === roomId).toReversed();
  }
}

export function liveRecord(broadcast: Broadcast, gifts: readonly GivenGift[], now: number): Json {
  const { id, roomId, startTime, viewers, followers, comments } = broadcast;
  // One that still runs is measured up to now, while its stored end stays 0.
  const endTime = broadcast.endTime || now;
  const given = giftsBetween(gifts, roomId, startTime, endTime);
  // payTotal counts members, not gifts: two diamond gifts from one member make 1. Gifts for silver
  // add to giftCount only.
  return LiveRecord.toJson({
    id,
    roomId,
    uv: viewers.size,
    comment: comments,
    follow: followers.size,
    remind: 0,
    giftCount: given.reduce((sum, { count }) => sum + count, 0),
    giftGold: given.reduce((sum, { gold }) => sum + gold, 0),
    startTime,
    endTime,
    liveTime: endTime - startTime,
    avgTime: 0,
    payTotal: new Set(given.filter(({ gold }) => gold > 0).map(({ memberId }) => memberId)).size,
  });
}

export function giftsBetween(gifts: readonly GivenGift[], roomId: string, start: number, end: number) {
  // Both ends are included. Gifts are matched by room and time, as they aren't tied to a
  // broadcast's id.
  return gifts.filter((gift) => gift.roomId === roomId && gift.createdAt >= start && gift.createdAt <= end);
}
