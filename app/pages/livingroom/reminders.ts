// The rooms whose next broadcast the signed-in user wants to hear of.
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshListDataEvent, OnRefreshRemindListEvent } from '../../eventbus/events';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import type { AnchorEntity } from '../../model/anchor_entity';
import { Mark } from '../../utils/mark';
import { ToastUtil } from '../../utils/toast_util';

export const reminders = new Mark<AnchorEntity>({
  id: ({ id }) => id,
  isOn: ({ isRemind }) => isRemind,
  async send({ id: selectId }, on) {
    const answer = await (on ? ask.post : ask.delete)(ServiceUrl.DO_REMIND, { selectId }, String, {
      ifLost: 'repeat',
    });
    return answer.ok ? { ok: true, value: on } : answer;
  },
  take(room, isRemind) {
    room.isRemind = isRemind;
    HotEventBusUtils.fire(
      isRemind ? new OnRefreshRemindListEvent() : new OnRefreshListDataEvent('zqtx', room.id),
    );
    ToastUtil.show(isRemind ? '设置开播提醒成功' : '您已取消开播提醒');
  },
});
