// The controls under a room's chat.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { PopRoute, pageStack } from '../../routers/page_stack';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { CommentDialogPage } from './chat/comment_dialog_page';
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

/** Over the picture of the portrait room. */
export function VerticalRoomBottom({ session }: { session: RoomSession }) {
  return (
    <div className="flex h-50 shrink-0 items-center gap-5 px-12">
      <IconButton
        icon="live/icon_extra"
        label="更多"
        size="size-36"
        onClick={() => RoomSheets.more(session, true)}
      />
      <RemindButton session={session} size="size-36" />
      <button
        className="pressable h-36 min-w-0 grow rounded-4 bg-[#020202]/20 px-12 text-left text-14 text-white"
        onClick={() => writeLine(session)}
      >
        {HINT}
      </button>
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
      <div className="flex h-49 items-center px-4">
        <div className="flex h-36 min-w-0 grow items-center rounded-2 bg-[#f4f5f6] night:bg-black">
          <button
            className="pressable h-full min-w-0 grow px-12 text-left text-14 text-[#bbc3cb] night:text-white"
            onClick={() => writeLine(session)}
          >
            {HINT}
          </button>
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
