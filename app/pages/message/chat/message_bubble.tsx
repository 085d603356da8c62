// The bubble of a message: text, picture, video or voice.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, useState } from 'react';
import type { PrivateMessage } from '../../../model/private_message';
import { CustomRoute, CustomScaleRoute, FunctionUtil, pageStack } from '../../../routers/page_stack';
import { PreviewImagesWidget } from '../../../routers/pages';
import { VideoPlayPage } from '../pages';
import { ownPicture, picture } from '../../../utils/pictures';
import { AsperctRaioImage } from '../../../widget/pictures/asperct_raio_image';
import { BubbleDialog } from '../../../widget/dialogs/bubble_dialog';
import { EmojiText } from '../../../widget/texts/emoji_text';
import { FileImageEx } from '../../../widget/pictures/file_image';
import { NetImage } from '../../../widget/pictures/net_image';
import { chatFileAddress } from '../engine/chat_files';
import type { ChatSession } from './chat_session';
import { readFileInfo } from '../engine/message_frames';
import { MessageType } from '../engine/message_types';
import { messaging } from '../messenger';
import { mediaSize } from './media_size';
import { usePresses } from './use_presses';

export interface BubbleProps {
  session: ChatSession;
  message: PrivateMessage;
}

export function MessageBubble(props: BubbleProps) {
  switch (props.message.type) {
    case MessageType.TEXT:
      return <TextBubble {...props} />;
    case MessageType.PICTURE:
      return <PictureBubble {...props} />;
    case MessageType.VIDEO:
      return <VideoBubble {...props} />;
    case MessageType.VOICE:
      return <VoiceBubble {...props} />;
    default:
      return null;
  }
}

const TextBubble = observer(function TextBubble(props: BubbleProps) {
  return (
    <Pressed {...props} className={clsx(looksOf(props), 'max-w-[calc(var(--app-width)*.7-10px)] min-w-10')}>
      <EmojiText content={String(props.message.body ?? '')} imageSize={24} />
    </Pressed>
  );
});

const PictureBubble = observer(function PictureBubble(props: BubbleProps) {
  const { localFile, localUrl, url } = readFileInfo(props.message);
  const shown = localFile && localUrl ? localUrl : picture(url);
  return (
    <Pressed
      {...props}
      label="图片"
      onTap={() => pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images: [shown] }))}
    >
      <MediaBox message={props.message} file={localUrl} address={url} />
    </Pressed>
  );
});

const VideoBubble = observer(function VideoBubble(props: BubbleProps) {
  const { session, message } = props;
  const { localFile, localUrl, url, cover, rate } = readFileInfo(message);
  const isMoving = localFile === true && rate !== null && rate !== 1;
  // What came from the backend has its cover there, also if another phone of the user's sent it.
  const isSentFromHere = localFile === true && url === localUrl;
  const play = () => {
    if (isMoving) return;
    pageStack.push(CustomRoute(VideoPlayPage, { address: chatFileAddress(message, session.key) }));
  };
  return (
    <Pressed {...props} label="视频" onTap={play}>
      <MediaBox message={message} file={isSentFromHere ? cover : null} address={cover}>
        <span
          className={clsx('absolute inset-0 flex items-center justify-center', isMoving && 'bg-black/50')}
        >
          {isMoving ? (
            <Progress rate={rate} />
          ) : (
            <img src={ownPicture('video_message/icon_play2')} alt="" className="size-32" />
          )}
        </span>
      </MediaBox>
    </Pressed>
  );
});

function Progress({ rate }: { rate: number }) {
  return (
    <span
      role="progressbar"
      aria-valuenow={Math.round(rate * 100)}
      className="h-3 w-1/2 overflow-hidden rounded-4 bg-slate"
    >
      <i
        className="block h-full rounded-4 bg-white transition-[width] duration-200"
        style={{ width: `${rate * 100}%` }}
      />
    </span>
  );
}

const VoiceBubble = observer(function VoiceBubble(props: BubbleProps) {
  const { session, message } = props;
  const info = readFileInfo(message);
  const isOwn = session.isOwn(message);
  const isPlaying = session.voice.playing === message;
  const length = info.length ?? 0;
  const seconds = isOwn && !session.key.isGroup ? Math.max(0, length - 1) : length;
  const speaker = isOwn ? 'icon_saying2' : 'icon_saying';
  const play = () => {
    session.voice.playOrStop(message, session.key);
    // What could not be fetched before may come now.
    messaging.messenger?.files.fetch(message, session.key);
  };
  return (
    <Pressed
      {...props}
      label={`语音 ${seconds}秒`}
      className={clsx(looksOf(props), 'flex items-center justify-between', isOwn && 'flex-row-reverse')}
      style={{ width: Math.min(120, Math.max(60, length * 4)) }}
      onTap={play}
    >
      <img
        src={ownPicture(`video_message/${speaker}${isPlaying ? '.gif' : ''}`)}
        alt=""
        className="size-14"
      />
      <span className="text-slate">{seconds}"</span>
    </Pressed>
  );
});

function looksOf({ session, message }: BubbleProps): string {
  const shape = 'overflow-clip rounded-[18px] px-11 py-8 text-14';
  return session.isOwn(message)
    ? clsx(shape, 'rounded-tr-none bg-[#ffdf9b]')
    : clsx(shape, 'rounded-tl-none bg-white');
}

interface PressedProps extends BubbleProps {
  /** Of what has no text of its own. */
  label?: string;
  className?: string;
  style?: CSSProperties;
  onTap?: () => void;
  children: ReactNode;
}

function Pressed({ session, message, label, className, style, onTap, children }: PressedProps) {
  const presses = usePresses({ onTap, onMenu: (bubble) => openMenu(bubble, session, message) });
  return (
    <div
      role={onTap && 'button'}
      aria-label={label}
      className={clsx('[-webkit-touch-callout:none]', onTap && 'pressable', className)}
      style={style}
      {...presses}
    >
      {children}
    </div>
  );
}

const MENU_ITEM = 40;
/** From the menu's top to the bubble. */
const MENU_ABOVE = 47;

function openMenu(bubble: Element, session: ChatSession, message: PrivateMessage): void {
  const items = message.type === MessageType.TEXT ? ['复制', '删除'] : ['删除'];
  if (session.canRecall(message)) items.push('撤回');
  const { left, top, width } = bubble.getBoundingClientRect();
  // The beginning of a long one may have been scrolled away.
  const inSight = bubble.closest('[role=log]')?.getBoundingClientRect().top ?? 0;
  FunctionUtil.popDialog2(BubbleDialog, {
    items,
    message,
    width: items.length * MENU_ITEM,
    x: left + width / 2,
    y: Math.max(top - MENU_ABOVE, inSight),
  });
}

interface MediaBoxProps {
  message: PrivateMessage;
  /** On this phone, if it is. */
  file: string | null;
  /** At the backend. */
  address: string | null;
  children?: ReactNode;
}

function MediaBox({ message, file, address, children }: MediaBoxProps) {
  const { width, height } = readFileInfo(message);
  // A picture that came from the network stays under its file until that is read.
  const [wasRemote] = useState(!file);
  if (file && !width && !height) {
    return (
      <AsperctRaioImage file={file}>
        {(decoded) => (
          <Box width={decoded.naturalWidth} height={decoded.naturalHeight}>
            <img src={decoded.src} alt="" className="absolute size-full object-cover" />
            {children}
          </Box>
        )}
      </AsperctRaioImage>
    );
  }
  return (
    <Box width={width} height={height}>
      {wasRemote && <NetImage src={address} className="absolute size-full" />}
      {file && <FileImageEx file={file} className="absolute size-full object-cover" />}
      {children}
    </Box>
  );
}

function Box({ children, ...size }: { width: number | null; height: number | null; children: ReactNode }) {
  return (
    <div
      className="relative overflow-hidden rounded-4 bg-[#e4e6e9]"
      style={mediaSize(size.width, size.height)}
    >
      {children}
    </div>
  );
}
