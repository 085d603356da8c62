// Chat groups.
import { any_, int, record, text, type Json, type RecordOf } from './codec';

/** A chat group, as the backend sends it and as a row of the local table. */
export const Group = record('Group', {
  selfId: text,
  name: text,
  members: any_,
  addTime: int,
  id: text,
  notice: text,
  ban: any_,
  mute: any_,
  invite: any_,
});
export type Group = RecordOf<typeof Group>;

/** `ban`, `mute` and `invite` of a group: truth values from the backend, texts from the local table. */
export function isGroupFlagOn(flag: Json): boolean {
  return String(flag) === 'true';
}
