// What home showed at last, to stand there at once the next time. It holds what its user follows, so nobody else sees
// it; what home shows to everybody also stands there for somebody who has signed in since.
import { signedIn } from '../../http/signed_in';
import type { JsonObject } from '../../model/codec';
import { SpUtil } from '../../platform/sp_util';

type Part = 'lastRooms' | 'lastBanners';

interface Reader<T> {
  fromJson(json: unknown): T;
  toJson(row: T): JsonObject;
}

export const lastVisit = {
  read<T>(part: Part, record: Reader<T>): T[] {
    const [owner, ...rows] = SpUtil.getObjectList(part) ?? [];
    if (owner?.userId && owner.userId !== signedIn.id) return [];
    try {
      return rows.map(record.fromJson);
    } catch {
      // An older version of the app has left it.
      return [];
    }
  },

  /** `userId` is who asked for them. */
  keep<T>(part: Part, record: Reader<T>, rows: readonly T[], userId: string): void {
    if (userId === signedIn.id) SpUtil.putObjectList(part, [{ userId }, ...rows.map(record.toJson)]);
  },
};
