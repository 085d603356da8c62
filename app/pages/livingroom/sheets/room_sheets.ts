// What people open from a room, each with the light barrier that leaves the stream in sight.
import type { AnchorEntity } from '../../../model/anchor_entity';
import { RoomUserInfo } from '../../../model/user_info';
import { Constant } from '../../../constant/constant';
import { type PageEntry, showSheet } from '../../../routers/page_stack';
import {
  AnchorPageWidget,
  ChooseMoreWidget,
  GiftWidget,
  PersonPageWidget,
  RewardRankWidget,
  ShareWidget,
} from '../../../routers/pages';
import { UserInfoUtil } from '../../../utils/user_info_util';
import type { RoomSession } from '../room_session';
import type { ComponentType } from 'react';

export function showRoomSheet<P extends object>(sheet: ComponentType<P>, props: P): PageEntry {
  return showSheet(sheet, props, 'rgb(0 0 0 / 19%)');
}

/** What others get to see of a room that is shared. */
const sharedOf = ({ id, intro, name, cover }: AnchorEntity) => ({
  text: intro ?? '',
  title: name ?? '',
  url: `${Constant.webUrl}live/${id}`,
  cover: cover ?? '',
});

export const RoomSheets = {
  anchor: ({ anchorEntity }: RoomSession) => showRoomSheet(AnchorPageWidget, { anchorEntity }),

  person({ userid, username, face, userGrade }: Partial<RoomUserInfo>): void {
    if (!userid) return;
    RoomSheets.member(RoomUserInfo.create({ userid, username, face, userGrade }));
  },

  member: (roomUserInfo: RoomUserInfo) => showRoomSheet(PersonPageWidget, { roomUserInfo, ban: false }),

  gifts({ mListGifts, id, loadMissingGifts }: RoomSession, canChangeMode: boolean): void {
    if (!UserInfoUtil.isLoginOrGotoLogin()) return;
    loadMissingGifts();
    showRoomSheet(GiftWidget, { mListGifts, roomId: id, canChangeMode });
  },

  ranking: ({ chat, id }: RoomSession) =>
    showRoomSheet(RewardRankWidget, { userOnline: chat.mListDistinctUsers, roomId: id }),

  more: ({ anchorEntity, definition }: RoomSession, video: boolean) =>
    showRoomSheet(ChooseMoreWidget, {
      ...sharedOf(anchorEntity),
      anchorEntity,
      isBlack: true,
      video,
      definition,
    }),

  share: ({ anchorEntity, id }: RoomSession, isBlack: boolean) =>
    showRoomSheet(ShareWidget, { ...sharedOf(anchorEntity), isBlack, targetId: id, type: 'live' }),
};
