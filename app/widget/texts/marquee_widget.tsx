// One line that may be longer than its box: then it moves to its end, rests, and jumps back.
import type { ReactNode } from 'react';

export function MarqueeWidget({ text }: { text: ReactNode }) {
  return (
    <div className="@container w-full overflow-hidden whitespace-nowrap">
      <span className="inline-block animate-[marquee_4.7s_infinite]">{text}</span>
    </div>
  );
}
