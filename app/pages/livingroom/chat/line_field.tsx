// Where a line for a room's chat is typed on a laptop: it stays for the next one, and covers nothing.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { signedIn } from '../../../http/signed_in';
import { isEnter } from '../../../platform/keyboard';
import { LONGEST_LINE } from '../../../widget/inputs/writing_bar';
import { useTypingLimit } from '../../../widget/inputs/use_typing_limit';
import type { RoomSession } from '../room_session';

interface Props {
  session: RoomSession;
  hint: string;
  className: string;
}

export const LineField = observer(function LineField({ session, hint, className }: Props) {
  const { draft, keepDraft, say } = session;
  const limit = useTypingLimit(LONGEST_LINE, draft);
  // A field that goes with the end of the live has no blur.
  useEffect(() => () => session.setCursor(false), [session]);
  return (
    <input
      autoComplete="off"
      className={clsx(
        'bg-transparent text-ink caret-gold placeholder:text-[#bbc3cb] night:text-white night:placeholder:text-white',
        className,
      )}
      placeholder={hint}
      value={draft}
      {...limit}
      onChange={(event) => keepDraft(event.target.value)}
      readOnly={!signedIn.id}
      onClick={session.mayWrite}
      onFocus={() => session.setCursor(true)}
      onBlur={() => session.setCursor(false)}
      onKeyDown={(event) => {
        if (isEnter(event) && draft.trim() && say(draft)) keepDraft('');
      }}
    />
  );
});
