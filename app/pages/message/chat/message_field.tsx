// The line in which a message is written, and its emoji.
import { observer } from 'mobx-react-lite';
import { hideKeyboardOnEnter } from '../../../platform/keyboard';
import { IconButton } from '../../../widget/buttons/icon_button';
import type { ChatInput } from './chat_input';

const LONGEST = 500;

export const MessageField = observer(function MessageField({
  input,
  autoFocus,
}: {
  input: ChatInput;
  autoFocus?: boolean;
}) {
  const { text } = input;
  return (
    <>
      <input
        className="h-full min-w-0 grow bg-transparent text-14 text-ink caret-gold placeholder:text-[#bbc3cb]"
        placeholder="说点什么~"
        aria-label="说点什么"
        enterKeyHint="done"
        autoComplete="off"
        autoCorrect="off"
        autoFocus={autoFocus}
        // Emoji may take the text past the limit; typing may not.
        maxLength={Math.max(LONGEST, text.length)}
        value={text}
        onChange={(event) => input.type(event.target.value)}
        onKeyDown={hideKeyboardOnEnter}
        onClick={() => {
          input.closePanel();
          input.actions.scrollToEnd();
        }}
      />
      <IconButton
        icon="NEWS/icon_emoji"
        label="表情"
        size="size-28"
        onClick={() => input.togglePanel('emoji')}
      />
    </>
  );
});
