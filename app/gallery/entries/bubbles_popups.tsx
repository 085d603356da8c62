import { PrivateMessage } from '../../model/private_message';
import { FunctionUtil, PopRoute, pageStack } from '../../routers/page_stack';
import { ToastUtil } from '../../utils/toast_util';
import { type ArrowLocation, bubblePath } from '../../widget/dialogs/bubble';
import { BubbleDialog } from '../../widget/dialogs/bubble_dialog';
import { FollowText } from '../../widget/buttons/follow_text';
import { Popupwindow } from '../../widget/dialogs/popupwindow';
import type { Exhibit } from '../exhibit';

const message = PrivateMessage.create({ body: '今晚的比赛太精彩了！' });
const SIDES: readonly ArrowLocation[] = ['left', 'top', 'right', 'bottom'];

function Messages() {
  const open = (target: HTMLElement) => {
    const { left, width, top } = target.getBoundingClientRect();
    FunctionUtil.popDialog2(BubbleDialog, {
      items: ['复制', '删除', '撤回'],
      message,
      width: 120,
      x: left + width / 2,
      y: top - 42,
    });
  };
  return (
    <div className="flex justify-between px-8 pt-20">
      {['左边', '中间的一条消息', '右边'].map((text) => (
        <button
          key={text}
          className="rounded-4 bg-white px-12 py-8"
          onClick={(event) => open(event.currentTarget)}
        >
          {text}
        </button>
      ))}
    </div>
  );
}

function PopupButton() {
  const open = () =>
    pageStack.push(
      PopRoute(Popupwindow, {
        top: 60,
        onClick: () => ToastUtil.show('Tapped'),
        children: <span className="block rounded-4 bg-white px-16 py-12 shadow-lg">发起群聊</span>,
      }),
    );
  return (
    <button className="mx-16 h-36 rounded-4 bg-gold px-12 text-white" onClick={open}>
      Open
    </button>
  );
}

export default {
  title: 'Bubbles and popups',
  states: {
    'Menu over a message': Messages,
    'Arrow on each side': () => (
      <div className="flex gap-12 px-16">
        {SIDES.map((arrowLocation) => (
          <svg key={arrowLocation} width="70" height="50" className="fill-ink">
            <path
              d={bubblePath({
                width: 70,
                height: 50,
                radius: 4,
                arrowLocation,
                arrowWidth: 10,
                arrowHeight: 10,
              })}
            />
          </svg>
        ))}
      </div>
    ),
    Popup: PopupButton,
    'Follow button': () => (
      <div className="flex gap-12 px-16">
        <FollowText isFollow={null} width={60} height={30} />
        <FollowText isFollow width={60} height={30} />
        <FollowText isFollow={false} width={74} height={28} />
      </div>
    ),
  },
} satisfies Exhibit;
