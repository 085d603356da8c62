// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { Group } from '../../model/group';
import type { PrivateMessage } from '../../model/private_message';
import type { PickPurpose } from './group/add_friend_state';
import { type Page, lazyPage } from '../../routers/lazy_page';

/** `isNew`: the user has just created the group. */
export const ChatRoomGroupPage: Page<{ group: Group; isNew: boolean }> = lazyPage(
  async () => (await import('./chat/chat_pages')).ChatRoomGroupPage,
);

export const PrivatemessageChatroomWidget: Page<{ privateMessage: PrivateMessage }> = lazyPage(
  async () => (await import('./chat/chat_pages')).PrivatemessageChatroomWidget,
);

export const PrivatemessageGroupChatroomWidget: Page<{ group: Group; isNew: boolean }> = lazyPage(
  async () => (await import('./chat/chat_pages')).PrivatemessageGroupChatroomWidget,
);

export const SystemPage: Page = lazyPage(async () => (await import('./lists/system_page')).SystemPage);

export const AddFriendPage: Page<{ purpose: PickPurpose; group?: Group }> = lazyPage(
  async () => (await import('./group/add_friend_page')).AddFriendPage,
);

export const GroupDetailPage: Page<{ group: Group }> = lazyPage(
  async () => (await import('./group/group_detail_page')).GroupDetailPage,
);

export const GroupNoticePage: Page<{ group: Group }> = lazyPage(
  async () => (await import('./group/group_notice_page')).GroupNoticePage,
);

/** `address`: on the network, or the path of a file on this phone. */
export const VideoPlayPage: Page<{ address: string }> = lazyPage(
  async () => (await import('./chat/video_play')).VideoPlayPage,
);
