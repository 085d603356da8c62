// A message in its place: whose it is, when it came, and why it did not arrive.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { signedIn } from '../../../http/signed_in';
import type { PrivateMessage } from '../../../model/private_message';
import { isolated } from '../../../utils/isolated';
import { ownPicture } from '../../../utils/pictures';
import { AboutTime } from '../../../widget/texts/about_time';
import { FaceImage } from '../../../widget/pictures/face_image';
import { Delivery, MessageType } from '../engine/message_types';
import { serviceClock } from '../engine/service_clock';
import { type BubbleProps, MessageBubble } from './message_bubble';

interface Props extends BubbleProps {
  /** Of whoever sent it, unless the user did. */
  face: string | null;
  /** Gets whose face was tapped. */
  onFace: (userId: string) => void;
}

/** Seconds after which a message no longer comes in, but is there. */
const JUST_NOW = 3;

export const MessageRow = observer(function MessageRow(props: Props) {
  const { session, message, face, onFace } = props;
  const { type, nickname, userId, showTime, time } = message;
  const [isFresh] = useState(() => serviceClock.now - (time ?? 0) < JUST_NOW);
  if (type === MessageType.RECALLED_BY_ME) return <Line>你撤回了一条消息</Line>;
  if (type === MessageType.RECALLED) {
    return (
      <Line>
        <span className="text-gold">{isolated(nickname)}</span>撤回了一条消息
      </Line>
    );
  }
  const isOwn = session.isOwn(message);
  // The list hides a row until it has measured it. In WebKit, what begins to rise while hidden stays transparent.
  return (
    <div className={clsx('px-12', isFresh && 'visible animate-[rise-in_.2s_ease-out]')}>
      {showTime && time !== null && (
        <p className="pt-12 text-center">
          <span className="rounded-[3px] bg-black/25 px-6 py-2 text-10 font-semibold text-white">
            <AboutTime time={time} />
          </span>
        </p>
      )}
      <div className={clsx('flex items-start gap-8 pt-15', isOwn && 'flex-row-reverse')}>
        <button
          className="pressable shrink-0"
          aria-label={isOwn ? '我的名片' : `${nickname}的名片`}
          onClick={() => onFace((isOwn ? signedIn.id : userId) ?? '')}
        >
          <FaceImage src={isOwn ? (signedIn.user?.face ?? null) : face} className="size-32 rounded-full" />
        </button>
        <div className={clsx('flex min-w-0 items-center gap-5', isOwn && 'flex-row-reverse')}>
          <MessageBubble session={session} message={message} />
          {isOwn && <DeliveryMark session={session} message={message} />}
        </div>
      </div>
      {isOwn && <DeliveryLine message={message} isGroup={session.key.isGroup} />}
    </div>
  );
});

export function Line({ children }: { children: ReactNode }) {
  return <p className="m-12 overflow-clip text-center text-12 wrap-anywhere text-slate">{children}</p>;
}

/** Only what takes its time says so. */
function Waiting({ label }: { label: string }) {
  return (
    <i
      role="status"
      aria-label={label}
      className="size-14 shrink-0 animate-[fade-in_.2s_.8s_both,spin_1s_linear_infinite] rounded-full border-2 border-mist border-t-transparent"
    />
  );
}

const DeliveryMark = observer(function DeliveryMark({ session, message }: BubbleProps) {
  if (session.isRecalling(message)) return <Waiting label="撤回中" />;
  switch (message.isChat) {
    case Delivery.SENDING:
      return <Waiting label="发送中" />;
    case Delivery.REFUSED:
      return <img src={ownPicture('video_message/icon_blacklist')} alt="" className="size-20 shrink-0" />;
    case Delivery.FAILED:
      return (
        <button
          className="pressable -m-10 shrink-0 p-10"
          aria-label="重新发送"
          onClick={() => session.resend(message)}
        >
          <img src={ownPicture('video_message/icon_refresh')} alt="" className="size-20" />
        </button>
      );
    case Delivery.SENT_AGAIN:
      return (
        <img src={ownPicture('video_message/icon_refresh')} alt="" className="size-20 shrink-0 opacity-30" />
      );
    default:
      return null;
  }
});

const REASONS: Readonly<Record<number, string>> = {
  [Delivery.REFUSED]: '消息已发出，但被对方拒收了',
  [Delivery.CLOSED]: '对方已关闭私信功能',
  [Delivery.SENT_AGAIN]: '由于网络原因，消息发送失败',
  [Delivery.FAILED]: '由于网络原因，消息发送失败',
};

const DeliveryLine = observer(function DeliveryLine(props: { message: PrivateMessage; isGroup: boolean }) {
  const isChat = Number(props.message.isChat);
  const reason = !props.isGroup || isChat >= Delivery.FAILED ? REASONS[isChat] : undefined;
  return reason ? <p className="pt-8 text-center text-12 text-slate">{reason}</p> : null;
});
