// A few lines to write in, with emoji to pick: the row at the lower edge of whatever is commented on.
import { clsx } from 'clsx';
import type { ReactNode } from 'react';
import { isEnter } from '../../platform/keyboard';
import { ownPicture } from '../../utils/pictures';
import { EmojiPanel } from './emoji_panel';
import { GrowingField } from './growing_field';
import { useTypingLimit } from './use_typing_limit';

export const LONGEST_LINE = 50;
/** Room for the longest emoji code. */
const LONGEST_BEFORE_EMOJI = 46;

export interface WritingBarProps {
  text: string;
  onType: (text: string) => void;
  onSend: () => void;
  hint: string;
  hasEmoji: boolean;
  /** The emoji were asked for, or the field, which has the keyboard instead. */
  onEmoji: (isOpen: boolean) => void;
  /** Otherwise it begins a new line. */
  sendsOnEnter?: boolean;
  isPortrait?: boolean;
  isRound?: boolean;
  /** In place of the button that sends. */
  beside?: ReactNode;
}

export function WritingBar(props: WritingBarProps) {
  const { text, onType, onSend, hint, hasEmoji, onEmoji, sendsOnEnter = false, isPortrait, isRound } = props;
  const limit = useTypingLimit(LONGEST_LINE, text);
  return (
    <>
      <form
        // Who sends before a word is composed to its end may be past the limit.
        noValidate
        className="flex min-h-50 items-center gap-8 px-12 py-7"
        onSubmit={(event) => {
          event.preventDefault();
          onSend();
        }}
        // A tap on a button leaves the keyboard where it is.
        onMouseDown={(event) => {
          if (event.target instanceof Element && event.target.closest('button')) event.preventDefault();
        }}
      >
        <div
          className={clsx(
            'flex min-w-0 grow items-center bg-[#f4f5f6] pr-5 pl-12 night:bg-black',
            isRound ? 'rounded-20' : 'rounded-4',
          )}
        >
          <GrowingField
            className="text-ink placeholder:text-[#bbc3cb] night:text-white night:caret-white night:placeholder:text-mist"
            placeholder={hint}
            aria-label={hint.replace(/[~：]$/, '')}
            enterKeyHint={sendsOnEnter ? 'send' : 'enter'}
            value={text}
            {...limit}
            onChange={(event) => onType(event.target.value)}
            onClick={() => onEmoji(false)}
            onKeyDown={(event) => {
              if (!sendsOnEnter || !isEnter(event)) return;
              event.preventDefault();
              onSend();
            }}
          />
          <button
            type="button"
            className="pressable ml-5 shrink-0"
            aria-label="表情"
            aria-pressed={hasEmoji}
            onClick={() => onEmoji(true)}
          >
            <img src={ownPicture('NEWS/icon_emoji')} alt="" className="size-28 night:hidden" />
            <img src={ownPicture('live/icon_emoji')} alt="" className="hidden size-28 night:block" />
          </button>
        </div>
        {props.beside ?? (
          <button className="pressable shrink-0" aria-label="发送">
            <img src={ownPicture('live/buttom_send')} alt="" className="h-32 w-60" />
          </button>
        )}
      </form>
      {hasEmoji && (
        <EmojiPanel
          isPortrait={isPortrait}
          onPick={(phrase) => text.length <= LONGEST_BEFORE_EMOJI && onType(text + phrase)}
        />
      )}
    </>
  );
}
