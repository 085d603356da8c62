// The input of a chat on a page of its own: text, emoji, pictures, videos, and voice while a button is held.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type PointerEvent, useRef } from 'react';
import { ownPicture } from '../../../utils/pictures';
import { IconButton } from '../../../widget/buttons/icon_button';
import type { ChatInput } from './chat_input';
import { MessageField } from './message_field';
import { liftUnnoticed } from './use_presses';
import type { VoiceRecording } from './voice_recording';

interface Props {
  input: ChatInput;
  voice: VoiceRecording;
}

export const PrivateMessageNewWidget = observer(function PrivateMessageNewWidget({ input, voice }: Props) {
  const { isSpoken, panel } = input;
  return (
    <div className="flex min-h-50 items-center gap-12 px-12 py-7">
      <IconButton
        icon={isSpoken ? 'video_message/icon_keyboard' : 'video_message/icon_voice'}
        label={isSpoken ? '键盘' : '语音'}
        size="size-30"
        onClick={input.toggleVoice}
      />
      {isSpoken ? (
        <HoldToTalk voice={voice} />
      ) : (
        <div className="flex min-h-36 min-w-0 grow items-center gap-5 rounded-8 bg-[#f4f5f6] pr-5 pl-12">
          <MessageField input={input} />
        </div>
      )}
      {input.isEmpty ? (
        <IconButton
          icon={panel === 'media' ? 'video_message/icon_delete2' : 'video_message/icon_add'}
          label={panel === 'media' ? '收起' : '图片和视频'}
          size="size-30"
          onClick={() => input.togglePanel('media')}
        />
      ) : (
        <IconButton icon="video_message/buttom_send" label="发送" size="h-32 w-60" onClick={input.send} />
      )}
    </div>
  );
});

/** So far the finger may stray. */
const REACH = 100;

const HoldToTalk = observer(function HoldToTalk({ voice }: { voice: VoiceRecording }) {
  const from = useRef(0);
  return (
    <button
      className={clsx(
        'h-36 min-w-0 grow touch-none rounded-8 border-[0.5px] text-14 font-semibold [-webkit-touch-callout:none]',
        voice.isHeld ? 'border-[#e4e6e9] bg-[#e4e6e9]' : 'border-mist bg-white',
      )}
      onPointerDown={(event: PointerEvent) => {
        event.currentTarget.setPointerCapture(event.pointerId);
        liftUnnoticed(event.currentTarget);
        from.current = event.clientY;
        void voice.start();
      }}
      onPointerMove={({ clientY }) => {
        if (Math.abs(clientY - from.current) > REACH) void voice.finish(false);
      }}
      onPointerUp={() => void voice.finish(true)}
      onPointerCancel={() => void voice.finish(false)}
      onContextMenu={(event) => event.preventDefault()}
    >
      {voice.isHeld ? '松开发送' : '按住说话'}
    </button>
  );
});

const media = [
  { icon: 'video_message/icon2_camera', label: '拍摄', action: 'shoot' },
  { icon: 'video_message/icon2_photo', label: '照片', action: 'pickPicture' },
  { icon: 'video_message/icon2_video', label: '视频', action: 'pickVideo' },
] as const;

export function MediaPanel({ input }: { input: ChatInput }) {
  return (
    <div className="flex h-100 gap-20 px-20 pt-15">
      {media.map(({ icon, label, action }) => (
        <button
          key={label}
          className="pressable flex h-fit flex-col items-center gap-6 text-14 text-slate"
          onClick={() => {
            input.actions[action]();
            input.closePanel();
          }}
        >
          <img src={ownPicture(icon)} alt="" className="size-45" />
          {label}
        </button>
      ))}
    </div>
  );
}
