// Where a message is written, and its emoji.
import { observer } from 'mobx-react-lite';
import { hasOwnKeys, isEnter } from '../../../platform/keyboard';
import { IconButton } from '../../../widget/buttons/icon_button';
import { GrowingField } from '../../../widget/inputs/growing_field';
import { useTypingLimit } from '../../../widget/inputs/use_typing_limit';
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
  const limit = useTypingLimit(LONGEST, text);
  return (
    <>
      <GrowingField
        className="text-ink placeholder:text-[#bbc3cb]"
        placeholder="说点什么~"
        aria-label="说点什么"
        autoCorrect="off"
        autoFocus={autoFocus}
        {...limit}
        value={text}
        onChange={(event) => input.type(event.target.value)}
        onKeyDown={(event) => {
          if (!hasOwnKeys() || !isEnter(event) || event.shiftKey) return;
          event.preventDefault();
          input.send();
        }}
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
