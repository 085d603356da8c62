// A chat with a partner or in a group, on a page of its own or as a sheet over a live room.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type MouseEvent, useEffect, useState } from 'react';
import { isKeyboardOpen, keepCursor, NO_KEYBOARD, riseOver, watchKeyboard } from '../../../platform/keyboard';
import { usePageState } from '../../../routers/page_context';
import { CustomRoute, pageStack } from '../../../routers/page_stack';
import { GroupDetailPage } from '../pages';
import { ToastUtil } from '../../../utils/toast_util';
import { EmojiPanel } from '../../../widget/inputs/emoji_panel';
import { IconButton } from '../../../widget/buttons/icon_button';
import { TitleBar } from '../../../widget/bars/title_bar';
import { DoRecordDialog } from './do_record_dialog';
import type { ChatWith } from './chat_session';
import { GroupInvitationCard } from '../group/group_invitation_card';
import { ChatMessages } from './chat_messages';
import { ChatState } from './chat_state';
import { FollowPrompt } from './follow_prompt';
import { PrivateMessageNewWidget, MediaPanel } from './private_message_new_widget';
import { PrivateMessageWidget } from './private_message_widget';

interface Props {
  chat: ChatWith;
  isSheet?: boolean;
  /** The user has just created the group. */
  isNew?: boolean;
}

export const ChatView = observer(function ChatView({ chat, isSheet = false, isNew }: Props) {
  const state = usePageState((page) => new ChatState(page, chat, isNew));
  const { session, input, voice, isUnderPopup } = state;
  const { group, partner } = session;
  const [keyboard, setKeyboard] = useState(NO_KEYBOARD);
  // A message's menu takes the keyboard away: if the messages moved then, it would point at another one.
  useEffect(() => (isUnderPopup ? undefined : watchKeyboard(setKeyboard)), [isUnderPopup]);
  /** A tap on the messages first only ends the writing. */
  const leaveInput = (event: MouseEvent) => {
    if (!isKeyboardOpen() && input.panel === null) return;
    event.stopPropagation();
    input.leave();
  };
  return (
    <section
      className={clsx(
        'relative flex flex-col overflow-hidden bg-[#f2f3f5]',
        isSheet ? 'rounded-t-8 [--safe-top:0px]' : 'h-full',
      )}
      style={isSheet ? sheetSize(keyboard.covers, input.panel !== null) : undefined}
      aria-label={isSheet ? (group?.name ?? partner?.nickname ?? undefined) : undefined}
    >
      <TitleBar
        title={group?.name ?? partner?.nickname}
        className="border-b-[0.5px] border-line bg-white"
        action={
          group && (
            <IconButton
              icon="NEWS/icon_more2"
              label="群聊详情"
              size="size-28"
              onClick={() => pageStack.push(CustomRoute(GroupDetailPage, { group }))}
            />
          )
        }
      />
      {partner && !isSheet && <FollowPrompt partnerId={session.key.id} />}
      {group && state.isNew && keyboard.height === 0 && (
        <GroupInvitationCard group={group} onClose={state.closeInvitation} />
      )}
      <div
        className="flex min-h-0 grow flex-col"
        onClickCapture={leaveInput}
        // The right button opens a message's menu; what was copied there goes to where the cursor is.
        onMouseDown={(event) => event.button === 2 && event.preventDefault()}
      >
        <ChatMessages state={state} />
      </div>
      <footer
        className="relative shrink-0 border-t-[0.5px] border-line bg-white pb-safe"
        onMouseDown={keepCursor}
      >
        {isSheet ? (
          <PrivateMessageWidget input={input} />
        ) : (
          <PrivateMessageNewWidget input={input} voice={voice} />
        )}
        {input.panel === 'emoji' && <EmojiPanel onPick={input.addEmoji} />}
        {input.panel === 'media' && <MediaPanel input={input} />}
        {session.muteReason && (
          <button
            className="absolute inset-0 bg-white/60"
            aria-label={session.muteReason}
            onClick={() => ToastUtil.show(session.muteReason)}
          />
        )}
      </footer>
      <div style={{ marginTop: riseOver(keyboard) }} />
      {voice.isRecording && <DoRecordDialog />}
    </section>
  );
});

/** Whatever opens below, some of the messages stay in sight. */
function sheetSize(keyboard: number, hasPanel: boolean): CSSProperties {
  const height = hasPanel ? '85dvh' : '56.25dvh';
  return { height: `min(800px + ${keyboard}px, ${height} + ${keyboard}px, 100dvh - 20px)` };
}
