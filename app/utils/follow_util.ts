// Following people, the same from every row and card.
import { runInAction } from 'mobx';
import { OnRefreshBlackListEvent, OnRefreshFollowStatusEvent } from '../eventbus/events';
import type { Lifetime } from '../eventbus/lifetime';
import { DioManager } from '../http/dio_manager';
import { ServiceUrl } from '../http/service_url';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { ToastUtil } from './toast_util';
import { UserInfoUtil } from './user_info_util';

/** Somebody who can be followed: an anchor or a user. */
export interface Followable {
  id: string | null;
  isFollow: boolean | null;
  fans: number | null;
}

/** People whose answer is still on its way: a second tap meanwhile changes nothing. */
const underWay = new Set<string>();

export const FollowUtil = {
  async doFollowOrDelete(person: Followable): Promise<void> {
    const { id } = person;
    if (!id || !UserInfoUtil.isLoginOrGotoLogin() || underWay.has(id)) return;
    underWay.add(id);
    const follows = !person.isFollow;
    const requests = DioManager.getInstance();
    const request = follows
      ? requests.postMap(ServiceUrl.DO_FOLLOW, { selectId: id })
      : requests.delete(ServiceUrl.DO_FOLLOW, { selectId: id });
    const outcome = await request.settled;
    underWay.delete(id);
    if (!outcome.ok) {
      ToastUtil.show(outcome.message ?? '');
      return;
    }
    FollowUtil.take(person, follows);
    HotEventBusUtils.fire(new OnRefreshFollowStatusEvent(id, follows));
  },

  /** Whoever is blocked can no longer follow, comment on or write to the user. */
  async block(id: string, name: string | null): Promise<boolean> {
    const outcome = await DioManager.getInstance().postMap(ServiceUrl.DO_BLACKLIST, { selectId: id }).settled;
    ToastUtil.show(outcome.ok ? `已将${name ?? ''}加入黑名单` : (outcome.message ?? ''));
    if (outcome.ok) HotEventBusUtils.fire(new OnRefreshBlackListEvent());
    return outcome.ok;
  },

  /** Hears of what other screens follow; `find` gives the person of that id, if there is one here. */
  hear(life: Lifetime, find: (id: string) => Followable | undefined): void {
    life.on(OnRefreshFollowStatusEvent, ({ userId, isFollow }) => FollowUtil.take(find(userId), isFollow));
  },

  /** Notes the new state, and counts the fan once however often one hears of it. */
  take(person: Followable | undefined, follows: boolean): void {
    if (!person || Boolean(person.isFollow) === follows) return;
    runInAction(() => {
      person.isFollow = follows;
      person.fans = Math.max(0, (person.fans ?? 0) + (follows ? 1 : -1));
    });
  },
};
