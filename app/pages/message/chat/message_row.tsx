// A message in its place: whose it is, when it came, and why it did not arrive.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { signedIn } from '../../../http/signed_in';
import type { PrivateMessage } from '../../../model/private_message';
import { ownPicture } from '../../../utils/pictures';
import { AboutTime } from '../../../widget/texts/about_time';
import { FaceImage } from '../../../widget/pictures/face_image';
import { Delivery, MessageType, isChatType } from '../engine/message_types';
import { type BubbleProps, MessageBubble } from './message_bubble';

export interface ItemProps extends BubbleProps {
  previous: PrivateMessage | undefined;
}

interface Props extends ItemProps {
  /** Of whoever sent it, unless the user did. */
  face: string | null;
  /** Gets whose face was tapped. */
  onFace: (userId: string) => void;
}

/** Within these seconds, what one person says stands together. */
const ONE_BREATH = 60;
/** Seconds after which a message no longer comes in, but is there. */
const JUST_NOW = 3;

export const MessageRow = observer(function MessageRow(props: Props) {
  const { session, message, face, onFace } = props;
  const { type, nickname, userId, showTime, time } = message;
  const [isFresh] = useState(() => Date.now() / 1000 - (time ?? 0) < JUST_NOW);
  if (type === MessageType.RECALLED_BY_ME) return <Line>你撤回了一条消息</Line>;
  if (type === MessageType.RECALLED) {
    return (
      <Line>
        <span className="text-gold">{nickname}</span>撤回了一条消息
      </Line>
    );
  }
  const isOwn = session.isOwn(message);
  const isFollowUp = isSaidInOneBreath(props);
  return (
    <div className={clsx('px-12', isFresh && 'animate-[rise-in_.2s_ease-out]')}>
      {showTime && time !== null && (
        <p className="pt-12 text-center">
          <span className="rounded-[3px] bg-black/25 px-6 py-2 text-10 font-semibold text-white">
            <AboutTime time={time} />
          </span>
        </p>
      )}
      <div
        className={clsx('flex items-start gap-8', isOwn && 'flex-row-reverse', isFollowUp ? 'pt-6' : 'pt-15')}
      >
        {isFollowUp ? (
          <span className="w-32 shrink-0" />
        ) : (
          <button
            className="pressable shrink-0"
            aria-label={isOwn ? '我的名片' : `${nickname}的名片`}
            onClick={() => onFace((isOwn ? signedIn.id : userId) ?? '')}
          >
            <FaceImage src={isOwn ? (signedIn.user?.face ?? null) : face} className="size-32 rounded-full" />
          </button>
        )}
        <div
          className={clsx(
            'relative flex min-w-0 items-center gap-5',
            isOwn && 'flex-row-reverse',
            !isFollowUp && 'pt-15',
          )}
        >
          {session.key.isGroup && !isOwn && !isFollowUp && (
            <span className="absolute -top-2 left-0 w-max max-w-200 truncate text-11 leading-15 text-slate">
              {nickname}
            </span>
          )}
          <MessageBubble session={session} message={message} />
          {isOwn && <DeliveryMark session={session} message={message} />}
        </div>
      </div>
      {isOwn && <DeliveryLine message={message} isGroup={session.key.isGroup} />}
    </div>
  );
});

function isSaidInOneBreath({ session, message, previous }: ItemProps): boolean {
  if (!previous || message.showTime || !isChatType(previous.type)) return false;
  const isOwn = session.isOwn(message);
  const isSameSpeaker = session.isOwn(previous) === isOwn && (isOwn || previous.userId === message.userId);
  return isSameSpeaker && (message.time ?? 0) - (previous.time ?? 0) < ONE_BREATH;
}

export function Line({ children }: { children: ReactNode }) {
  return <p className="m-12 text-center text-12 wrap-anywhere text-slate">{children}</p>;
}

const DeliveryMark = observer(function DeliveryMark({ session, message }: BubbleProps) {
  switch (message.isChat) {
    case Delivery.SENDING:
      // Only what takes its time says so.
      return (
        <i
          role="status"
          aria-label="发送中"
          className="size-14 shrink-0 animate-[fade-in_.2s_.8s_both,spin_1s_linear_infinite] rounded-full border-2 border-mist border-t-transparent"
        />
      );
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
