// The row to write in at the foot of a page. While one writes, a tap on what lies above only ends that.
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  isTextField,
  leaveField,
  leaveFieldsWithKeyboard,
  NO_KEYBOARD,
  riseOver,
  watchKeyboard,
} from '../../platform/keyboard';
import { useBack } from '../../routers/page_context';
import { WritingBar } from '../../widget/inputs/writing_bar';
import type { Writing } from './writing';

interface Props {
  writing: Writing;
  hint: string;
  sendsOnEnter?: boolean;
  isRound?: boolean;
  /** In place of the button that sends, while nobody writes. */
  idle?: ReactNode;
}

export const FootBar = observer(function FootBar({ writing, idle, ...looks }: Props) {
  const [keyboard, setKeyboard] = useState(NO_KEYBOARD);
  const [hasFocus, setFocus] = useState(false);
  const [hasEmoji, setEmoji] = useState(false);
  const isWriting = hasFocus || hasEmoji;
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => watchKeyboard(setKeyboard), []);
  useEffect(leaveFieldsWithKeyboard, []);
  // The phone itself closes the keyboard with Back; the emoji stand in its place.
  useBack(() => {
    setEmoji(false);
    return hasEmoji;
  });

  function leave() {
    // Another field may have the cursor by the time the answer comes.
    bar.current?.querySelector('textarea')?.blur();
    setEmoji(false);
  }
  function showEmoji(isOpen: boolean) {
    if (isOpen) leaveField();
    setEmoji(isOpen);
  }
  async function send() {
    if (await writing.send()) leave();
  }

  return (
    <>
      {isWriting && <div className="absolute inset-0 z-2" onClick={leave} />}
      <div
        ref={bar}
        className="absolute inset-x-0 bottom-0 z-2 border-t-[0.5px] border-line bg-white pb-safe"
        style={{ bottom: hasFocus ? riseOver(keyboard) : 0 }}
        onFocus={({ target }) => setFocus(isTextField(target))}
        onBlur={() => setFocus(false)}
      >
        <WritingBar
          {...looks}
          text={writing.text}
          onType={writing.type}
          onSend={() => void send()}
          hasEmoji={hasEmoji}
          onEmoji={showEmoji}
          beside={isWriting ? undefined : idle}
        />
      </div>
    </>
  );
});
