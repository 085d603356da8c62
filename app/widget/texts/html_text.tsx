// HTML of the backend: notices, articles, agreements. Paragraph styles come with `className`.
import { clsx } from 'clsx';
import { type MouseEvent, useEffect, useState } from 'react';

interface Props {
  html: string;
  className?: string;
  /** Takes the address of a tapped link, which otherwise opens outside the app. */
  onLink?: (address: string) => void;
  onPicture?: (address: string) => void;
}

export function HtmlText({ html, className, onLink, onPicture }: Props) {
  const [clean, setClean] = useState('');
  useEffect(() => {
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

  function tap(event: MouseEvent) {
    const { target } = event;
    if (!(target instanceof Element)) return;
    const link = target.closest('a');
    if (link && onLink) {
      event.preventDefault();
      if (link.href) onLink(link.href);
    } else if (!link && target instanceof HTMLImageElement) {
      onPicture?.(target.src);
    }
  }

  return (
    <div
      className={clsx(
        'wrap-anywhere [&_:is(h1,h2,h3,h4)]:font-semibold [&_a]:text-gold [&_img]:mx-auto [&_img]:block [&_img]:max-w-full [&_li]:ml-20 [&_ol]:list-decimal [&_ul]:list-disc',
        className,
      )}
      onClick={tap}
      dangerouslySetInnerHTML={{ __html: clean }}
    />
  );
}
