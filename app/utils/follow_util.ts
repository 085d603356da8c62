// Following people, the same from every row and card.
import { runInAction } from 'mobx';
import { OnRefreshBlackListEvent, OnRefreshFollowStatusEvent } from '../eventbus/events';
import type { Lifetime } from '../eventbus/lifetime';
import { ask } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { isolated } from './isolated';
import { Mark } from './mark';
import { ToastUtil } from './toast_util';

/** Somebody who can be followed: an anchor or a user. */
export interface Followable {
  id: string | null;
  isFollow: boolean | null;
  fans: number | null;
}

const follows = new Mark<Followable>({
  id: ({ id }) => id,
  isOn: ({ isFollow }) => isFollow,
  async send({ id: selectId }, on) {
    const answer = await (on ? ask.post : ask.delete)(ServiceUrl.DO_FOLLOW, { selectId }, String, {
      ifLost: 'repeat',
    });
    return answer.ok ? { ok: true, value: on } : answer;
  },
  take(person, isFollow) {
    FollowUtil.take(person, isFollow);
    HotEventBusUtils.fire(new OnRefreshFollowStatusEvent(person.id ?? '', isFollow));
  },
});

export const FollowUtil = {
  async doFollowOrDelete(person: Followable): Promise<void> {
    await follows.tap(person);
  },

  /** Whoever is blocked can no longer follow, comment on or write to the user. */
  async block(id: string, name: string | null): Promise<boolean> {
    const outcome = await ask.post(ServiceUrl.DO_BLACKLIST, { selectId: id }, String, { ifLost: 'repeat' });
    ToastUtil.show(outcome.ok ? `已将${isolated(name)}加入黑名单` : outcome.message);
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
