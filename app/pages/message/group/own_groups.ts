// The groups of the signed-in user at the backend: they tell what became of a request whose answer was lost.
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import type { Truth, WriteOptions } from '../../../http/write';
import { Group } from '../../../model/group';
import { newEntry } from '../../../utils/recent_records';
import { endGroup } from '../engine/group_cache';

const ownGroups = () => ask.get(ServiceUrl.GET_GROUP_LIST, {}, rowsOf(Group));

export const newGroup = (name: string): Truth<Group> => newEntry(ownGroups, (group) => group.name === name);

/** For a request that leaves or dissolves it. */
export function leaving(groupId: string): WriteOptions<true> {
  const userId = signedIn.id;
  const find = async () => {
    const groups = await ownGroups();
    if (!groups.ok) return groups;
    return {
      ok: true as const,
      value: groups.value.some(({ id }) => id === groupId) ? undefined : (true as const),
    };
  };
  return { ifLost: { find }, onDone: () => endGroup(userId, groupId) };
}
