// The sheet in which an anchor on the air reads who has given what, and gives something too.
import { useState } from 'react';
import { VList } from 'virtua';
import { Constant } from '../../../constant/constant';
import { signedIn } from '../../../http/signed_in';
import { type Gift, giftPicture } from '../../../model/gift';
import type { RoomMessage } from '../../../model/room_message';
import { usePage } from '../../../routers/page_context';
import { showLightSheet } from '../../../routers/page_stack';
import { GiftWidget } from '../pages';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { FaceImage } from '../../../widget/pictures/face_image';
import { NetImage } from '../../../widget/pictures/net_image';
import { SheetFrame, SheetHeader, SheetTitle } from '../../../widget/dialogs/sheet_frame';
import { openPersonCard } from '../../people/open_person_card';
import { ChatLine } from '../chat/chat_line';

interface Props {
  mListGifts: readonly Gift[];
  /** Gift lines of the room's chat. */
  mListMessageGifts: readonly RoomMessage[];
}

export function RewardRecordWidget({ mListGifts, mListMessageGifts }: Props) {
  const page = usePage();
  const [lines] = useState(() =>
    mListMessageGifts.map((message) => new ChatLine(message)).filter(({ gift }) => gift),
  );
  const sendGift = () => {
    page.close();
    showLightSheet(GiftWidget, { mListGifts, roomId: signedIn.id, canChangeMode: false });
  };
  const openPerson = ({ userid }: RoomMessage) => {
    page.close();
    openPersonCard(userid);
  };
  return (
    <SheetFrame label="打赏记录" isBlack={false} className="h-400">
      <SheetHeader>
        <SheetTitle icon="mobile_Live/icon_present2">打赏记录</SheetTitle>
        {!Constant.check && (
          <button
            className="pressable h-28 rounded-full bg-gold px-14 text-12 font-semibold text-white"
            onClick={sendGift}
          >
            送礼物
          </button>
        )}
      </SheetHeader>
      {lines.length > 0 ? (
        <VList data={lines} className="min-h-0 grow overscroll-contain">
          {(line) => <GiftRow key={line.id} line={line} onTap={() => openPerson(line.message)} />}
        </VList>
      ) : (
        <EmptyWidget image="home/img_blank" text="暂无打赏记录~" />
      )}
    </SheetFrame>
  );
}

function GiftRow({ line: { message, gift }, onTap }: { line: ChatLine; onTap: () => void }) {
  return (
    <button
      className="pressable flex h-50 w-full items-center gap-6 border-b-[0.5px] border-line px-12 text-left text-slate"
      onClick={onTap}
    >
      <FaceImage src={message.face} className="size-28 shrink-0 rounded-full" />
      <b className="min-w-0 truncate font-semibold text-ink">{message.username}</b>
      <span className="shrink-0">送出{gift?.giftName}</span>
      <NetImage src={giftPicture(gift?.giftId)} className="size-28 shrink-0 bg-transparent!" />
      <span className="shrink-0 tabular-nums">*{gift?.giftCount}</span>
    </button>
  );
}
