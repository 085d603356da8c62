// The controls under a room's chat.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { hasOwnKeys, keepCursor } from '../../platform/keyboard';
import { PopRoute, pageStack } from '../../routers/page_stack';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { CommentDialogPage } from './chat/comment_dialog_page';
import { LineField } from './chat/line_field';
import { RemindButton } from './remind_button';
import type { RoomSession } from './room_session';
import { RoomSheets } from './sheets/room_sheets';

const HINT = '发一个弹幕~';

interface Writing {
  showEmoji?: boolean;
  isPortrait?: boolean;
  isBlack?: boolean;
}

export function writeLine(session: RoomSession, looks: Writing = {}): void {
  if (!session.mayWrite()) return;
  const { showEmoji = false, isPortrait = true, isBlack = session.isBlack } = looks;
  const { draft, keepDraft: onDraft, say: onSubmit } = session;
  const props = { isPortrait, showEmoji, isBlack, draft, onDraft, onSubmit };
  pageStack.push(PopRoute(CommentDialogPage, props));
}

/** A phone's keyboard brings a row of its own; a laptop has room for the field itself. */
function LineBox({ session, className }: { session: RoomSession; className: string }) {
  const looks = clsx('min-w-0 grow px-12 text-14', className);
  if (hasOwnKeys()) return <LineField session={session} hint={HINT} className={looks} />;
  return (
    <button
      className={clsx('pressable text-left text-[#bbc3cb] night:text-white', looks)}
      onClick={() => writeLine(session)}
    >
      {HINT}
    </button>
  );
}

/** Over the picture of the portrait room. */
export function VerticalRoomBottom({ session }: { session: RoomSession }) {
  return (
    <div className="flex h-50 shrink-0 items-center gap-5 px-12" onMouseDown={keepCursor}>
      <IconButton
        icon="live/icon_extra"
        label="更多"
        size="size-36"
        onClick={() => RoomSheets.more(session, true)}
      />
      <RemindButton session={session} size="size-36" />
      <LineBox session={session} className="h-36 rounded-4 bg-[#020202]/20" />
      {!Constant.check && (
        <IconButton
          icon="live/icon_present"
          label="礼物"
          size="size-45"
          onClick={() => RoomSheets.gifts(session, false)}
        />
      )}
    </div>
  );
}

/** Under the chat tab, with word of a new prediction above it. */
export const ChatTabBottom = observer(function ChatTabBottom({
  session,
  showProphesy,
}: {
  session: RoomSession;
  showProphesy: () => void;
}) {
  return (
    <div className="shrink-0 bg-white pb-safe night:bg-night">
      <ProphesyBanner session={session} showProphesy={showProphesy} />
      <div className="flex h-49 items-center px-4" onMouseDown={keepCursor}>
        <div
          className="flex h-36 min-w-0 grow items-center rounded-2 bg-[#f4f5f6] night:bg-black"
          // On a laptop the emoji's button, too, puts the cursor into the field, which has it back after the emoji.
          onMouseDown={({ currentTarget }) => currentTarget.querySelector('input')?.focus()}
        >
          <LineBox session={session} className="h-full" />
          <IconButton
            icon={session.isBlack ? 'live/icon_emoji' : 'video_message/emoji'}
            label="表情"
            size="size-28 mx-4"
            onClick={() => writeLine(session, { showEmoji: true })}
          />
        </div>
        {!Constant.check && (
          <div className="ml-8">
            <IconButton
              icon="common/icon_present"
              label="礼物"
              size="size-36"
              onClick={() => RoomSheets.gifts(session, true)}
            />
          </div>
        )}
      </div>
    </div>
  );
});

const ProphesyBanner = observer(function ProphesyBanner({
  session: { prophesies },
  showProphesy,
}: {
  session: RoomSession;
  showProphesy: () => void;
}) {
  const { bannerProphesy } = prophesies;
  if (!bannerProphesy) return null;
  return (
    <div
      className={clsx(
        'flex h-44 animate-[slide-in-up_.25s_var(--ease-page)] items-center gap-12 px-12',
        'border-b-[0.5px] border-line night:border-midnight',
      )}
    >
      <img src={ownPicture('live_Horizontal/icon_prediction')} alt="" className="size-22" />
      <p className="min-w-0 grow truncate text-14 font-semibold text-ink night:text-gold">
        {bannerProphesy.title}
      </p>
      <button
        className="pressable"
        aria-label="去预言"
        onClick={() => {
          prophesies.hideBanner();
          showProphesy();
        }}
      >
        <img src={ownPicture('live_Horizontal/button_prediction')} alt="" className="h-28 w-64" />
      </button>
    </div>
  );
});
