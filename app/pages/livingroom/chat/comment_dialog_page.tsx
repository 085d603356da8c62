// Where a line for a room's chat is typed: one row over the keyboard, or over the emoji.
import { useEffect, useState } from 'react';
import { usePage } from '../../../routers/page_context';
import { WritingSheet } from '../../../widget/inputs/writing_sheet';

interface Props {
  isPortrait: boolean;
  /** Opens with the emoji instead of the keyboard. */
  showEmoji: boolean;
  isBlack: boolean;
  /** What was typed before and not sent. */
  draft?: string;
  onDraft?: (text: string) => void;
  /** False when the line can't be taken now; it then stays here. */
  onSubmit: (text: string) => boolean;
}

export function CommentDialogPage({ isPortrait, showEmoji, isBlack, draft = '', onDraft, onSubmit }: Props) {
  const page = usePage();
  const [text, setText] = useState(draft);
  useEffect(() => onDraft?.(text), [onDraft, text]);

  const submit = () => {
    if (text === '' || !onSubmit(text)) return;
    setText('');
    page.close();
  };

  return (
    <WritingSheet
      text={text}
      onType={setText}
      onSend={submit}
      hint="发一个弹幕~"
      sendsOnEnter
      startsWithEmoji={showEmoji}
      isPortrait={isPortrait}
      isBlack={isBlack}
    />
  );
}
