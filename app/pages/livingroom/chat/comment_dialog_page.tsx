// Where a line for a room's chat is typed: one row over the keyboard, or over the emoji.
import { useEffect, useRef, useState } from 'react';
import { watchKeyboard } from '../../../platform/keyboard';
import { isTurned } from '../../../platform/landscape';
import { usePage } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { EmojiPanel } from '../../../widget/inputs/emoji_panel';

const LONGEST = 50;
/** Room for the longest emoji code. */
const LONGEST_BEFORE_EMOJI = 46;

interface Props {
  isPortrait: boolean;
  /** Opens with the emoji instead of the keyboard. */
  showEmoji: boolean;
  isBlack: boolean;
  /** What was typed before and not sent. */
  draft?: string;
  onDraft?: (text: string) => void;
  onSubmit: (text: string) => void;
}

export function CommentDialogPage({ isPortrait, showEmoji, isBlack, draft = '', onDraft, onSubmit }: Props) {
  const page = usePage();
  const field = useRef<HTMLInputElement>(null);
  const [text, setText] = useState(draft);
  const [hasEmoji, setEmoji] = useState(showEmoji);
  const [keyboard, setKeyboard] = useState(0);

  useEffect(() => watchKeyboard(setKeyboard), []);
  useEffect(() => onDraft?.(text), [onDraft, text]);
  useEffect(() => {
    if (hasEmoji) field.current?.blur();
    else field.current?.focus({ preventScroll: true });
  }, [hasEmoji]);

  const submit = () => {
    if (text === '') return;
    onSubmit(text);
    setText('');
    page.close();
  };

  return (
    <div className="relative h-full" data-look={isBlack ? 'night' : 'day'} onClick={page.dismiss}>
      <div
        className="absolute inset-x-0 bottom-0 animate-[slide-in-up_.2s_var(--ease-page)] bg-white pb-safe night:bg-night"
        // On an app that is drawn turned the keyboard comes from the right.
        style={hasEmoji ? undefined : { [isTurned() ? 'right' : 'bottom']: keyboard }}
        onClick={(event) => event.stopPropagation()}
      >
        <form
          className="flex h-50 items-center gap-8 px-12"
          onSubmit={(event) => {
            event.preventDefault();
            submit();
          }}
        >
          <div className="flex h-36 min-w-0 grow items-center rounded-4 bg-[#f4f5f6] pr-5 pl-12 night:bg-black">
            <input
              ref={field}
              className="h-full min-w-0 grow bg-transparent text-14 text-ink caret-gold placeholder:text-[#bbc3cb] night:text-white night:caret-white night:placeholder:text-mist"
              placeholder="发一个弹幕~"
              aria-label="发一个弹幕"
              enterKeyHint="send"
              value={text}
              // Emoji may take the text past the limit; typing may not.
              maxLength={Math.max(LONGEST, text.length)}
              onChange={(event) => setText(event.target.value)}
              onClick={() => setEmoji(false)}
            />
            <button
              type="button"
              className="pressable ml-5 shrink-0"
              aria-label="表情"
              aria-pressed={hasEmoji}
              onClick={() => setEmoji(true)}
            >
              <img
                src={ownPicture(isBlack ? 'live/icon_emoji' : 'video_message/emoji')}
                alt=""
                className="size-28"
              />
            </button>
          </div>
          <button className="pressable shrink-0" aria-label="发送">
            <img src={ownPicture('video_message/buttom_send')} alt="" className="h-32 w-60" />
          </button>
        </form>
        {hasEmoji && (
          <EmojiPanel
            isPortrait={isPortrait}
            onPick={(phrase) =>
              setText((before) => (before.length > LONGEST_BEFORE_EMOJI ? before : before + phrase))
            }
          />
        )}
      </div>
    </div>
  );
}
