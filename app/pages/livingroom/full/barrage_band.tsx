// Where the full-screen room's lines fly.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { memo, useLayoutEffect, useRef } from 'react';
import { isolated } from '../../../utils/isolated';
import { EmojiText } from '../../../widget/texts/emoji_text';
import { UserLevel } from '../../../widget/texts/user_level';
import type { ChatLine } from '../chat/chat_line';
import type { Barrage, Bullet } from './barrage';

/** While it isn't shown the lines fly unseen. */
export const BarrageBand = observer(function BarrageBand(props: { barrage: Barrage; isShown: boolean }) {
  const { barrage, isShown } = props;
  const band = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { current } = band;
    if (!current) return;
    const measure = new ResizeObserver(() => barrage.resize(current.clientWidth, current.clientHeight));
    measure.observe(current);
    return () => measure.disconnect();
  }, [barrage]);
  return (
    <div
      ref={band}
      aria-label="弹幕"
      className={clsx(
        'pointer-events-none absolute inset-x-0 top-150 bottom-60 text-14 leading-24 text-white',
        'text-shadow-[0_0_2px_rgb(0_0_0/80%),0_1px_2px_rgb(0_0_0/60%)]',
        !isShown && 'invisible',
      )}
    >
      {barrage.bullets.map((bullet) => (
        <Flight key={bullet.line.id} bullet={bullet} barrage={barrage} />
      ))}
    </div>
  );
});

const Flight = memo(function Flight({ bullet, barrage }: { bullet: Bullet; barrage: Barrage }) {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { current } = place;
    if (!current) return;
    const duration = barrage.fly(bullet, current.offsetWidth);
    const way = (current.offsetParent?.clientWidth ?? 0) + current.offsetWidth;
    const flight = current.animate(
      { transform: ['none', `translateX(${-way}px)`] },
      { duration, fill: 'forwards' },
    );
    // A phone that is slow to draw would begin later, and the next in the lane would fly into it.
    flight.startTime = performance.now();
    return () => flight.cancel();
  }, [bullet, barrage]);
  return (
    <div
      ref={place}
      className="absolute left-full max-h-120 w-max overflow-hidden px-4 will-change-transform"
      style={{ top: bullet.lane * barrage.laneHeight }}
    >
      <Content line={bullet.line} />
    </div>
  );
});

function Content({ line: { message, gift } }: { line: ChatLine }) {
  if (!gift) return <EmojiText content={message.content ?? ''} imageSize={24} />;
  return (
    <span className="text-[#ffe081]">
      <UserLevel grade={message.userGrade} />
      <span className="mx-5">{isolated(message.username)}:</span>
      为主播送出 {gift.giftName}*{gift.giftCount}
    </span>
  );
}
