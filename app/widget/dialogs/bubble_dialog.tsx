// The menu over a chat message that was pressed long.
// Opened by `FunctionUtil.popDialog2(BubbleDialog, { items, message, width, x, y })`.
import { type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import { OnCopyValueEvent, OnOperateMessageEvent } from '../../eventbus/events';
import type { PrivateMessage } from '../../model/private_message';
import { clipboard } from '../../platform/clipboard';
import { usePage } from '../../routers/page_context';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { ToastUtil } from '../../utils/toast_util';
import { bubblePath, placeBubble } from './bubble';

const HEIGHT = 40;
/** A finger that moved further has dragged. */
const DRAG = 10;

interface Props {
  /** "复制", "删除" and "撤回" act on the message; any other only closes the menu. */
  items: readonly string[];
  message: PrivateMessage;
  width: number;
  /** Centre of what the menu refers to, and the menu's top, as the browser measures them. */
  x: number;
  y: number;
}

const ACTIONS: Readonly<Record<string, (message: PrivateMessage) => void>> = {
  复制: (message) => void copy(message),
  删除: (message) => HotEventBusUtils.fire(new OnOperateMessageEvent(message, 1)),
  撤回: (message) => HotEventBusUtils.fire(new OnOperateMessageEvent(message, 0)),
};

async function copy({ body }: PrivateMessage): Promise<void> {
  if (typeof body !== 'string') return;
  if (await clipboard.write(body)) HotEventBusUtils.fire(new OnCopyValueEvent());
  else ToastUtil.show('复制失败');
}

export function BubbleDialog({ items, message, width, x, y }: Props) {
  const page = usePage();
  const screen = useRef<HTMLDivElement>(null);
  const pressedAt = useRef<{ x: number; y: number } | null>(null);
  const [place, setPlace] = useState<ReturnType<typeof placeBubble> | null>(null);

  useLayoutEffect(() => {
    const bounds = screen.current?.getBoundingClientRect();
    if (!bounds) return;
    setPlace(placeBubble({ x: x - bounds.left, y: y - bounds.top, width, height: HEIGHT }, bounds));
  }, [x, y, width]);

  const release = (event: PointerEvent) => {
    const start = pressedAt.current;
    if (start && Math.hypot(event.clientX - start.x, event.clientY - start.y) > DRAG) page.close();
  };
  const choose = (item: string) => {
    ACTIONS[item]?.(message);
    page.close();
  };

  return (
    <div
      ref={screen}
      className="relative size-full touch-none"
      onPointerDown={(event) => (pressedAt.current = { x: event.clientX, y: event.clientY })}
      onPointerUp={release}
      onClick={page.dismiss}
    >
      {place && (
        <div
          className="absolute flex text-10 text-white"
          style={{ left: place.left, top: place.top, width, height: HEIGHT }}
          role="menu"
        >
          <svg className="absolute size-full fill-ink">
            <path
              d={bubblePath({
                width,
                height: HEIGHT,
                radius: 4,
                arrowLocation: 'bottom',
                arrowWidth: 10,
                arrowHeight: 10,
                arrowPosition: place.arrowPosition,
              })}
            />
          </svg>
          {items.map((item) => (
            <button
              key={item}
              className="pressable relative flex-1 pb-10"
              role="menuitem"
              onClick={() => choose(item)}
            >
              {item}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}
