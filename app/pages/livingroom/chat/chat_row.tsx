// How a line of a room's chat looks.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { memo } from 'react';
import { giftPicture } from '../../../model/gift';
import { type RoomMessage, isAnchorLine } from '../../../model/room_message';
import { isolated } from '../../../utils/isolated';
import { ownPicture, picture } from '../../../utils/pictures';
import { AnchorLevel } from '../../../widget/texts/anchor_level';
import { EmojiText } from '../../../widget/texts/emoji_text';
import { UserLevel } from '../../../widget/texts/user_level';
import { type ChatLine, LineKind } from './chat_line';
import { RoomNotice } from '../room_notice';
import type { TalkingRoom } from './talking_room';

interface Props {
  line: ChatLine;
  session: TalkingRoom;
  isOverVideo: boolean;
  /** Keeps off the edge, under which the others scroll away. */
  isFirst: boolean;
}

const NAME = 'font-semibold text-[#60a9ff] night:text-[#8fe1f5]';

export const ChatRow = memo(function ChatRow(props: Props) {
  const { isOverVideo, isFirst } = props;
  return (
    <div
      className={clsx(
        'overflow-clip text-13 leading-[1.45]',
        isOverVideo ? 'px-12 pb-6' : ['pr-(--chat-side) pb-4 pl-12', isFirst ? 'pt-13' : 'pt-4'],
      )}
    >
      <div
        className={clsx(
          'long-text max-w-full break-words',
          isOverVideo &&
            'inline-block rounded-[14px] bg-black/35 px-10 py-4 text-shadow-[0_1px_2px_rgb(0_0_0/40%)]',
        )}
      >
        <Content {...props} />
      </div>
    </div>
  );
});

function Content(props: Props) {
  const { session } = props;
  const { message } = props.line;
  switch (message.type) {
    case LineKind.CHAT:
      return <Spoken {...props} />;
    case LineKind.GIFT:
      return <Given {...props} />;
    case LineKind.NOTICE:
      return <Notice {...props} />;
    case LineKind.FOLLOW:
      return (
        <button
          tabIndex={-1}
          className={clsx('pressable text-left', NAME)}
          onClick={() => session.openPerson(message.userid)}
        >
          {message.content}
        </button>
      );
    case LineKind.OWN_MUTE:
      return <span className={NAME}>{message.content}</span>;
    default:
      return (
        <p
          className={clsx(
            'font-semibold text-gold night:text-white',
            message.type === LineKind.ANCHOR_BAN && 'text-center',
          )}
        >
          {message.content}
        </p>
      );
  }
}

function Spoken({ line, session }: Props) {
  const isAnchor = isAnchorLine(line.message);
  return (
    <>
      {isAnchor ? (
        <AnchorLevel grade={line.message.anchorGrade} />
      ) : (
        <UserLevel grade={line.message.userGrade} />
      )}
      <Name
        message={line.message}
        className={NAME}
        onTap={() => (isAnchor ? session.openAnchor() : session.openPerson(line.message.userid))}
      />
      <span className="text-ink night:font-semibold night:text-white">
        <EmojiText content={withoutGaps(line.message.content ?? '')} imageSize={15} />
      </span>
    </>
  );
}

/** Empty lines would only push away what others say. */
const withoutGaps = (text: string) => text.trim().replace(/\n\s*\n/g, '\n');

/** Flows with its line, which browsers deny to real buttons. */
function Name(props: { message: RoomMessage; className?: string; onTap: () => void }) {
  const { message, className, onTap } = props;
  return (
    <span
      role="button"
      tabIndex={-1}
      className={clsx('pressable mx-5 cursor-pointer font-semibold', className)}
      onClick={onTap}
      onKeyDown={({ key }) => key === 'Enter' && onTap()}
    >
      {message.username && `${isolated(message.username)}:`}
    </span>
  );
}

function Given({ line: { message, gift }, session, isOverVideo }: Props) {
  return (
    <span className={clsx('font-semibold', isOverVideo ? 'text-[#ffe081]' : 'text-gold')}>
      <UserLevel grade={message.userGrade} />
      <Name message={message} onTap={() => session.openPerson(message.userid)} />
      为主播送出 {gift?.giftName}
      <span className="whitespace-nowrap">
        <img
          src={picture(giftPicture(gift?.giftId))}
          alt=""
          className="mx-2 inline-block size-19 align-middle"
        />
        *{gift?.giftCount}
      </span>
    </span>
  );
}

/** Changes with the room's record, which is why it watches. */
const Notice = observer(function Notice({ session, isOverVideo }: Props) {
  const notice = session.anchorEntity.notice;
  if (!isOverVideo)
    return <RoomNotice notice={notice} className="font-semibold text-gold night:text-white" />;
  return (
    <div className="flex gap-6 text-12 font-semibold text-white">
      <img src={ownPicture('live/icon_inform')} alt="公告" className="mt-3 h-12 w-16" />
      <RoomNotice notice={notice} className="min-w-0" isNamed={false} />
    </div>
  );
});
