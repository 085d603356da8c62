// HTML of the backend: notices, articles, agreements. Paragraph styles come with `className`.
import { clsx } from 'clsx';
import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react';
import { isLost, keepPicturePlaces } from './picture_places';

interface Props {
  html: string;
  className?: string;
  /** Takes the address of a tapped link, which otherwise opens outside the app. */
  onLink?: (address: string) => void;
  onPicture?: (address: string) => void;
}

export function HtmlText({ html, className, onLink, onPicture }: Props) {
  const [clean, setClean] = useState('');
  const text = useRef<HTMLDivElement>(null);
  // Where the sanitiser is there already, the text is painted at once.
  useLayoutEffect(() => {
    let isLatest = true;
    // The sanitiser is fetched by those pages alone that show HTML.
    import('../../utils/html').then(
      ({ cleanHtml }) => isLatest && setClean(cleanHtml(html)),
      () => isLatest && setClean('内容加载失败'),
    );
    return () => {
      isLatest = false;
    };
  }, [html]);
  useLayoutEffect(() => (text.current ? keepPicturePlaces(text.current) : undefined), [clean]);

  function tap(event: MouseEvent) {
    const { target } = event;
    if (!(target instanceof Element)) return;
    const link = target.closest('a');
    if (link && onLink) {
      event.preventDefault();
      if (link.href) onLink(link.href);
    } else if (!link && target instanceof HTMLImageElement && !isLost(target)) {
      onPicture?.(target.src);
    }
  }

  return (
    <div
      ref={text}
      className={clsx('html-text wrap-anywhere', className)}
      onClick={tap}
      dangerouslySetInnerHTML={{ __html: clean }}
    />
  );
}
