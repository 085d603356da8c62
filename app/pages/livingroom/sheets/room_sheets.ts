// What people open from a room, all of it over a bright stream.
import { when } from 'mobx';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { Constant } from '../../../constant/constant';
import { showLightSheet } from '../../../routers/page_stack';
import { AnchorPageWidget, ShareWidget } from '../../../routers/pages';
import { ChooseMoreWidget, GiftWidget, RewardRankWidget } from '../pages';
import { UserInfoUtil } from '../../../utils/user_info_util';
import type { TalkingRoom } from '../chat/talking_room';
import type { RoomSession } from '../room_session';

/** What others get to see of a room that is shared. */
const sharedOf = ({ id, intro, name, cover }: AnchorEntity) => ({
  text: intro,
  title: name,
  url: `${Constant.webUrl}live/${id}`,
  cover,
});

export const RoomSheets = {
  anchor: ({ anchorEntity }: RoomSession) => showLightSheet(AnchorPageWidget, { anchorEntity }),

  gifts({ gifts, id, kind, live }: RoomSession, canChangeMode: boolean): void {
    if (!UserInfoUtil.isLoginOrGotoLogin()) return;
    void gifts.load();
    const panel = showLightSheet(GiftWidget, { mListGifts: gifts.list, roomId: id, canChangeMode });
    // Off the air, only the tabbed room offers gifts.
    if (kind === 'portrait') void panel.closed.then(when(() => live.isOff, panel.close));
  },

  ranking: ({ chat, id }: TalkingRoom) => showLightSheet(RewardRankWidget, { chat, roomId: id }),

  more: ({ anchorEntity, definition }: RoomSession, video: boolean) =>
    showLightSheet(ChooseMoreWidget, {
      ...sharedOf(anchorEntity),
      anchorEntity,
      isBlack: true,
      video,
      definition,
    }),

  share: ({ anchorEntity, id }: TalkingRoom, isBlack: boolean) =>
    showLightSheet(ShareWidget, { ...sharedOf(anchorEntity), isBlack, targetId: id, type: 'live' }),
};
