// Says for a moment that something has worked: a stake, a reward received.
import { useEffect } from 'react';
import { usePage } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';

const SHOWN_FOR = 1500;

interface Props {
  title: string;
  /** A second line, or the empty text. */
  content: string;
}

export function ProphesySuccessDialog({ title, content }: Props) {
  const page = usePage();
  useEffect(() => {
    const timer = setTimeout(page.close, SHOWN_FOR);
    return () => clearTimeout(timer);
  }, [page]);
  return (
    <div
      role="status"
      className="flex min-h-110 min-w-150 flex-col items-center justify-center gap-8 rounded-8 bg-[#323234] px-24 py-16 text-14 text-white"
    >
      <img src={ownPicture('sign_in/status_finished')} alt="" className="size-28" />
      <p className="font-semibold">{title}</p>
      {content && <p className="text-gold">{content}</p>}
    </div>
  );
}
