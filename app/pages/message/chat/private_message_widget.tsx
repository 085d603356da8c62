// The input of a chat over a live room: text, emoji, pictures and videos in one row.
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { hasOwnKeys } from '../../../platform/keyboard';
import { IconButton } from '../../../widget/buttons/icon_button';
import type { ChatInput } from './chat_input';
import { MessageField } from './message_field';

const media = [
  { icon: 'video_message/icon_camera', label: '拍摄', action: 'shoot' },
  { icon: 'video_message/icon_photos', label: '照片', action: 'pickPicture' },
  { icon: 'video_message/icon_live', label: '视频', action: 'pickVideo' },
] as const;

export const PrivateMessageWidget = observer(function PrivateMessageWidget({ input }: { input: ChatInput }) {
  const [hasMedia, setMedia] = useState(false);
  const [returns, setReturns] = useState(false);
  const toggle = () => {
    input.leave();
    setReturns(hasOwnKeys());
    setMedia(!hasMedia);
  };
  return (
    <div className="flex min-h-50 items-center gap-12 px-12 py-7">
      <div className="flex min-h-36 min-w-0 grow items-center gap-5 rounded-8 bg-[#f4f5f6] pr-5 pl-12">
        {hasMedia ? (
          <>
            <button
              className="h-full min-w-0 grow truncate text-left text-14 text-[#bbc3cb]"
              onClick={() => {
                input.actions.scrollToEnd();
                setReturns(true);
                setMedia(false);
              }}
            >
              {input.text || '说点什么~'}
            </button>
            <span className="flex shrink-0 gap-10">
              {media.map(({ action, ...looks }) => (
                <IconButton key={action} {...looks} size="size-28" onClick={() => input.actions[action]()} />
              ))}
            </span>
          </>
        ) : (
          <MessageField input={input} autoFocus={returns} />
        )}
      </div>
      <IconButton
        icon={hasMedia ? 'video_message/icon_delete2' : 'video_message/icon_add'}
        label={hasMedia ? '收起' : '图片和视频'}
        size="size-30"
        onClick={toggle}
      />
      <IconButton
        icon="video_message/buttom_send"
        label="发送"
        size="h-32 w-60"
        onClick={() => {
          if (input.send()) setMedia(false);
        }}
      />
    </div>
  );
});
