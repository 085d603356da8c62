// The mark of a selected tab: a short bar in the middle of its lower edge, which glides from tab to tab.
import { useEffect, useRef, useState } from 'react';

/** Stands in a tab list that is `relative`. */
interface Props {
  index: number;
  width?: number;
  thickness?: number;
  color?: string;
}

export function MyUnderlineTabIndicator(props: Props) {
  const { index, width = 25, thickness = 3, color = 'var(--color-gold)' } = props;
  const mark = useRef<HTMLElement>(null);
  const [center, setCenter] = useState<number | null>(null);

  useEffect(() => {
    const tabs = mark.current?.parentElement?.querySelectorAll<HTMLElement>('[role=tab]') ?? [];
    const tab = tabs[index];
    if (!tab) return;
    const measure = () => {
      if (tab.offsetParent) setCenter(tab.offsetLeft + tab.offsetWidth / 2);
    };
    // It measures at once, but not before the browser has laid out the tabs anyway.
    const sight = new ResizeObserver(measure);
    for (const each of tabs) sight.observe(each);
    return () => sight.disconnect();
  }, [index]);

  return (
    <i
      ref={mark}
      hidden={center === null}
      className="absolute bottom-0 left-0 rounded-full transition-transform duration-250 ease-page"
      style={{
        width,
        height: thickness,
        background: color,
        transform: `translateX(${(center ?? 0) - width / 2}px)`,
      }}
    />
  );
}
