// The picture carousel on top of a tab: without end, and moving on by itself.
import { type KeyboardEvent, type ReactNode, useEffect, useState } from 'react';
import { useCarousel } from '../bars/carousel';
import { usePage } from '../../routers/page_context';
import { NetImage } from './net_image';

interface BannerItem {
  imageUrl: string;
  caption?: ReactNode;
}

interface Props {
  items: readonly BannerItem[];
  bannerPress?: (index: number, item: BannerItem) => void;
  /** Milliseconds from picture to picture. */
  duration?: number;
  /** Corners of the bars that mark the current picture. */
  pointRadius?: number;
}

/** With fewer the carousel can't go round: there is nothing to come in on the other side. */
const FEWEST_SLIDES = 3;
/** Until then the line is free for what can be seen. */
const OTHERS_WAIT = 2000;

export function BannerWidget({ items, bannerPress, duration = 5000, pointRadius = 3 }: Props) {
  const page = usePage();
  const [viewport, carousel] = useCarousel({ loop: true, duration: 20 });
  const [slide, setSlide] = useState(0);
  const [isAlone, setIsAlone] = useState(true);
  const rounds = items.length ? Math.ceil(FEWEST_SLIDES / items.length) : 0;
  const slides = Array.from({ length: rounds }, () => items).flat();
  const current = items.length ? slide % items.length : 0;

  useEffect(() => {
    if (!carousel) return;
    const follow = () => setSlide(carousel.selectedScrollSnap());
    carousel.on('select', follow).on('reInit', follow);
    const timer = setInterval(() => {
      const isHeld = carousel.internalEngine().dragHandler.pointerDown();
      if (!isHeld && !page.isCovered) carousel.scrollNext();
    }, duration);
    return () => {
      clearInterval(timer);
      carousel.off('select', follow).off('reInit', follow);
    };
  }, [carousel, duration, page]);

  useEffect(() => {
    const timer = setTimeout(() => setIsAlone(false), OTHERS_WAIT);
    return () => clearTimeout(timer);
  }, []);

  function pressKey(event: KeyboardEvent) {
    if (event.key === 'ArrowLeft') carousel?.scrollPrev();
    if (event.key === 'ArrowRight') carousel?.scrollNext();
  }

  return (
    <div className="relative h-150" role="region" aria-roledescription="轮播" onKeyDown={pressKey}>
      <div ref={viewport} data-swiped className="held h-full touch-pan-y">
        <div className="flex h-full">
          {slides.map((item, index) => (
            <button
              // Another picture is another button, so that no tap opens what has just come in its place.
              key={`${index} ${item.imageUrl}`}
              className="pressable h-full flex-[0_0_100%]"
              tabIndex={index === slide ? 0 : -1}
              aria-label={`第${(index % items.length) + 1}张`}
              onClick={() => bannerPress?.(index % items.length, item)}
            >
              {(index === slide || !isAlone) && (
                <NetImage
                  src={item.imageUrl}
                  fallback="cover.jpg"
                  isUrgent={isAlone}
                  isNext
                  className="size-full rounded-4"
                />
              )}
            </button>
          ))}
        </div>
      </div>
      <div className="pointer-events-none absolute inset-x-0 bottom-0 flex flex-col items-center p-6">
        <div className="text-12 text-white">{items[current]?.caption}</div>
        <div className="flex">
          {items.map((_, index) => (
            <i
              key={index}
              className="m-2 h-3 transition-[width]"
              style={{
                width: index === current ? 12 : 4,
                borderRadius: pointRadius,
                background: index === current ? 'white' : '#bbc3cb',
              }}
            />
          ))}
        </div>
      </div>
    </div>
  );
}
