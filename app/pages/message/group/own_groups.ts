// The groups of the signed-in user at the backend: how one leaves them, and what they tell of a request whose answer was
// lost.
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnRefreshGroupDeleteEvent } from '../../../eventbus/events';
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { signedIn } from '../../../http/signed_in';
import type { Truth, WriteOptions } from '../../../http/write';
import { Group } from '../../../model/group';
import { carryOut } from '../../../utils/carry_out';
import { newEntry } from '../../../utils/recent_records';
import { endGroup } from '../engine/group_cache';

const ownGroups = () => ask.get(ServiceUrl.GET_GROUP_LIST, {}, rowsOf(Group));

export const newGroup = (name: string): Truth<Group> => newEntry(ownGroups, (group) => group.name === name);

/** Its owner dissolves it by that. Every page of the group closes. */
export async function leaveGroup(groupId: string, isOwner: boolean): Promise<void> {
  const request = isOwner
    ? ask.delete(ServiceUrl.DO_GROUP, { id: groupId }, () => true, leaving(groupId))
    : ask.delete(ServiceUrl.DO_MEMBER, { groupId }, () => true, leaving(groupId));
  await carryOut(request, () => HotEventBusUtils.fire(new OnRefreshGroupDeleteEvent(groupId)));
}

function leaving(groupId: string): WriteOptions<true> {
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
