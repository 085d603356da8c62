// The groups of the signed-in user at the backend: they tell what became of a request whose answer was lost.
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import type { Truth } from '../../../http/write';
import { Group } from '../../../model/group';
import { newEntry } from '../../../utils/recent_records';

const ownGroups = () => ask.get(ServiceUrl.GET_GROUP_LIST, {}, rowsOf(Group));

export const newGroup = (name: string): Truth<Group> => newEntry(ownGroups, (group) => group.name === name);

/** Left or dissolved. */
export function goneFrom(groupId: string): Truth<true> {
  return {
    async find() {
      const groups = await ownGroups();
      if (!groups.ok) return groups;
      return { ok: true, value: groups.value.some(({ id }) => id === groupId) ? undefined : true };
    },
  };
}
