// HTML of the backend: notices, articles, agreements. Paragraph styles come with `className`.
import { clsx } from 'clsx';
import { type MouseEvent, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { isLost, keepPicturePlaces } from './picture_places';

interface Props {
  html: string;
  className?: string;
  /** Takes the address of a tapped link, which otherwise opens outside the app. */
  onLink?: (address: string) => void;
  onPicture?: (address: string) => void;
}

let sanitiser: typeof import('../../utils/html') | null = null;

/** It is fetched by those pages alone that show HTML; they draw it at once if they have called this before. */
export async function loadSanitiser(): Promise<void> {
  sanitiser = await import('../../utils/html');
}

export function HtmlText({ html, className, onLink, onPicture }: Props) {
  const text = useRef<HTMLDivElement>(null);
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>(sanitiser ? 'ready' : 'loading');
  useEffect(() => {
    if (state !== 'loading') return;
    loadSanitiser().then(
      () => setState('ready'),
      () => setState('failed'),
    );
  }, [state]);
  const clean = useMemo(
    () => (state === 'failed' ? '内容加载失败' : (sanitiser?.cleanHtml(html) ?? '')),
    [html, state],
  );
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
