// The emoji to pick from, a page at a time.
import { clsx } from 'clsx';
import { useState } from 'react';
import { EmojiUtil } from '../../utils/emoji_util';
import { Indicator } from '../bars/indicator';

interface Props {
  isPortrait?: boolean;
  onPick: (phrase: string) => void;
}

export function EmojiPanel({ isPortrait = true, onPick }: Props) {
  const [pages] = useState(() => EmojiUtil.getEmoji());
  const [index, setIndex] = useState(0);
  return (
    <div
      // Who types on a laptop goes on.
      onMouseDown={(event) => event.preventDefault()}
      className="h-215 border-b-[0.5px] border-line px-5 night:border-[#4e4e4e]"
    >
      <div
        className="no-scrollbar flex h-180 snap-x snap-mandatory overflow-x-auto"
        onScroll={({ currentTarget: pager }) => setIndex(Math.round(pager.scrollLeft / pager.clientWidth))}
      >
        {pages.map((emojis, each) => (
          <div
            key={each}
            className="grid w-full shrink-0 snap-center auto-rows-min grid-cols-6 content-start gap-5"
          >
            {emojis.map(({ phrase, url }) => (
              <button
                key={phrase}
                className={clsx(
                  // On a wide screen three rows must still fit.
                  'pressable flex max-h-56 w-full items-center justify-center',
                  isPortrait ? 'aspect-[1.2]' : 'aspect-[2.3]',
                )}
                aria-label={phrase ?? ''}
                onClick={() => phrase && onPick(phrase)}
              >
                <img src={`/${url}`} alt="" className="size-36" />
              </button>
            ))}
          </div>
        ))}
      </div>
      <div className="mx-auto mt-15 w-fit rounded-2 bg-paper night:bg-[#4e4e4e]">
        <Indicator index={index} count={pages.length} className="bg-slate night:bg-line" />
      </div>
    </div>
  );
}
