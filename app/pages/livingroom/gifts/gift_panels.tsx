// The gifts of the last seconds, the newest on top: it slides in, and the others make way.
import { observer } from 'mobx-react-lite';
import { ownPicture } from '../../../utils/pictures';
import { FaceImage } from '../../../widget/pictures/face_image';
import type { ChatLine } from '../chat/chat_line';
import type { TalkingRoom } from '../chat/talking_room';

const SHOWN = 3;

interface Props {
  session: TalkingRoom;
  isOverVideo: boolean;
}

export const GiftPanels = observer(function GiftPanels({ session, isOverVideo }: Props) {
  const gifts = session.chat.mListGiftMessages.slice(-SHOWN).toReversed();
  return (
    <div className="pointer-events-none absolute top-15 left-15">
      {gifts.map((line, place) => (
        <div
          key={line.id}
          className="absolute transition-transform duration-300 ease-page"
          style={{ transform: `translateY(${place * 70}px)` }}
        >
          <GiftPanel
            isOverVideo={isOverVideo}
            line={line}
            cover={session.gifts.coverOf(line.gift?.giftId ?? null)}
          />
        </div>
      ))}
    </div>
  );
});

function GiftPanel(props: { line: ChatLine; cover: string; isOverVideo: boolean }) {
  const { line, cover, isOverVideo } = props;
  const { message, gift } = line;
  return (
    <div className="relative isolate flex h-76 w-263 animate-[slide-in-right_.5s_var(--ease-page)] items-center pr-30 pl-13">
      {isOverVideo ? (
        <img
          src={ownPicture('live/present_background')}
          alt=""
          className="absolute inset-0 -z-10 size-full"
        />
      ) : (
        // The picture fades out, and the lines of a plain list would show through.
        <div className="absolute top-12 right-4 left-7 -z-10 h-52 rounded-full border border-[#ffe2ae] bg-linear-to-r from-[#e8833a] to-[#a8432f]" />
      )}
      <FaceImage src={message.face} className="size-38 shrink-0 rounded-full" />
      <div className="-mr-8 ml-10 min-w-0 grow">
        <p className="truncate text-12 text-white">{message.username}</p>
        {gift && (
          <p className="flex text-16 text-[#ffe081]">
            {/* What it is, the picture tells as well. */}
            <span className="truncate">送出 {gift.giftName}</span>
            <span className="shrink-0">*{gift.giftCount ?? 0}</span>
          </p>
        )}
      </div>
      {cover && <img src={cover} alt="" className="size-60 shrink-0" />}
    </div>
  );
}
