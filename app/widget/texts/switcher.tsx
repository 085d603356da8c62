// A ticker: one line at a time, and after a pause the next one slides up.
import { Children, type ReactNode, useEffect, useRef, useState } from 'react';
import { Lifetime } from '../../eventbus/lifetime';

interface Props {
  children: ReactNode;
  /** Milliseconds that a line rests. */
  pause: number;
}

/** Pixels a second. */
const SPEED = 30;

export function Switcher({ children, pause }: Props) {
  const lines = Children.toArray(children);
  const count = lines.length;
  const box = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  const [index, setIndex] = useState(0);
  const [shownCount, setShownCount] = useState(count);
  const duration = Math.floor((height * 1000) / SPEED);
  if (count !== shownCount) {
    setShownCount(count);
    setIndex(0);
  }

  useEffect(() => {
    if (count === 0) return;
    const life = new Lifetime();
    const goOn = () => {
      setHeight(box.current?.clientHeight ?? 0);
      setIndex(index + 1);
    };
    // Behind the last line stands the first one again: from there back to the beginning nobody sees.
    if (index === count) life.after(duration, () => setIndex(0));
    else life.after(pause + (index === 0 ? 0 : duration), goOn);
    return () => life.end();
  }, [index, count, pause, duration]);

  if (count === 0) return null;
  return (
    <div ref={box} className="h-full overflow-hidden">
      <div
        className="h-full"
        style={{
          transform: `translateY(${-100 * index}%)`,
          transition: index === 0 ? 'none' : `transform ${duration}ms cubic-bezier(0.35, 0.91, 0.33, 0.97)`,
        }}
      >
        {[...lines, lines[0]].map((line, each) => (
          <div key={each} className="h-full" inert={each !== index}>
            {line}
          </div>
        ))}
      </div>
    </div>
  );
}
