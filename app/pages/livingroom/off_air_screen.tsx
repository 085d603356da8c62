// What the portrait room shows while there is no broadcast: before it, or after it has just ended.
import { observer } from 'mobx-react-lite';
import { AnchorInfoPage } from '../../routers/pages';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { BigButton } from '../../widget/buttons/big_button';
import { FollowText } from '../../widget/buttons/follow_text';
import { IconButton } from '../../widget/buttons/icon_button';
import { FaceImage } from '../../widget/pictures/face_image';
import { RecommendedRooms } from './recommended_rooms';
import type { RoomSession } from './room_session';

export const OffAirScreen = observer(function OffAirScreen({ session }: { session: RoomSession }) {
  const { anchorEntity, live, recommendRooms } = session;
  const openAnchor = () => {
    session.leave();
    pageStack.push(CustomRoute(AnchorInfoPage, { anchor: anchorEntity }));
  };
  return (
    <div className="absolute inset-0 flex flex-col bg-midnight">
      <div className="bg-night pt-safe" />
      <div className="flex justify-end p-12">
        <IconButton icon="live/icon_close" label="关闭" size="size-32" onClick={() => session.leave()} />
      </div>
      <div className="flex min-h-0 grow flex-col items-center overflow-y-auto pt-50">
        <button className="pressable shrink-0" aria-label="主播主页" onClick={openAnchor}>
          <FaceImage src={anchorEntity.face} className="size-70 rounded-full" />
        </button>
        <p className="mt-8 max-w-[80%] truncate text-14 text-white">{anchorEntity.username}</p>
        <button
          className="pressable mt-12"
          aria-pressed={anchorEntity.isFollow}
          onClick={session.doFollowOrDelete}
        >
          <FollowText isFollow={anchorEntity.isFollow} width={74} height={28} />
        </button>
        <p className="mt-40 text-16 font-semibold text-gold">
          {live.isLiveEnd ? '— 直播已结束 —' : 'Oh，主播不在，先看看其他的吧…'}
        </p>
        <div className="h-70 shrink" />
        {live.isLiveEnd && (
          <div className="flex flex-col items-center gap-16 pb-[calc(24px+var(--safe-bottom))]">
            <BigButton size="h-40 w-210 text-18" onTap={() => session.lookAround()}>
              随便看看({live.countDownSeconds}s)
            </BigButton>
            <BigButton picture="mobile_Live/button3" size="h-40 w-210 text-18" onTap={() => session.leave()}>
              退出直播
            </BigButton>
          </div>
        )}
        {!live.isLiveEnd && recommendRooms.length > 0 && (
          <div className="mt-auto w-full shrink-0 rounded-4 bg-night pt-16 pb-[calc(20px+var(--safe-bottom))]">
            <p className="mb-12 px-12 text-14 text-white">为您推荐</p>
            <RecommendedRooms session={session} coverClass="w-148 h-88" />
          </div>
        )}
      </div>
    </div>
  );
});
