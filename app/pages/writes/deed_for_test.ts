// What the rows of the table of writes are made of: one thing that a user does, and how to see that it is done.
import { runInAction } from 'mobx';
import { vi } from 'vitest';
import type { Member } from '../../../backend/world/members';
import { Comment } from '../../model/comment';
import { Group } from '../../model/group';
import { PrivateMessage } from '../../model/private_message';
import { Video } from '../../model/video';
import { openMemoryDatabase } from '../../platform/memory_database_for_test';
import { SpUtil } from '../../platform/sp_util';
import { wechat } from '../../platform/wechat';
import { pageStack, type PageEntry } from '../../routers/page_stack';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import { OwnRoom } from '../broadcast/own_room';
import { talks } from '../comments/talk';
import { setMembers } from '../message/engine/group_cache';
import { MessageStore } from '../message/engine/message_store';
import { schema } from '../message/engine/message_tables';
import { AddFriendState } from '../message/group/add_friend_state';
import { GroupDetailState } from '../message/group/group_detail_state';
import { Messenger } from '../message/messenger';
import { Elsewhere, open, topPage } from '../phone_for_test';
import { videos } from '../video/videos';
import { backend, fetched, firstOf, pass } from './connected_phone_for_test';

export interface Deed {
  /** What the user does, and does again when told that it has failed. */
  tap: () => unknown;
  /** How often the backend has it, or has it that way. */
  count: () => number;
  /** The app shows it. */
  isSeen?: () => boolean;
}
interface Ways {
  /** What is said in place of the backend's reason. */
  refusal?: string;
  /** Nobody waits for it, or hears of it but for a `refusal`. */
  isQuiet?: boolean;
  /** Two taps are two of them. */
  isEachMeant?: boolean;
  /** One more does no harm. */
  mayRepeat?: boolean;
  /** It concerns nobody but who waits for it. */
  endsWithBack?: boolean;
}
export type Row = [
  name: string,
  request: string,
  prepare: (self: Member) => Deed | Promise<Deed>,
  ways?: Ways,
];

/** One of the backend's agents, whose link has opened the app. */
export const AGENT = '120007';

const started: { dispose?: () => void }[] = [];
/** As its page does when it closes. */
export function endAll(): void {
  for (const state of started.splice(0)) state.dispose?.();
}

/** Opens a page; it ends as drawn ones do. */
export function show<S extends object>(make: (page: PageEntry) => S): S {
  const page = open(Elsewhere, {});
  const state: S & { initState?: () => void; dispose?: () => void } = make(page);
  state.initState?.();
  started.push(state);
  return state;
}
export const confirm = () => {
  if (pageStack.top?.route.element.type === ShowConfirmDialog) topPage(ShowConfirmDialog).props.onTap(1);
};
/** 1 or 0. */
export const truth = (...are: boolean[]) => Number(are.every(Boolean));
let serial = 0;
/** Another number each time. */
export const next = () => ++serial;
/** One of the backend's own three hundred people. */
export const somebody = () => backend.world.members.get(String(110001 + (serial++ % 300)));
export const someText = () => `第${++serial}条`;

/** An anchor has a room of the same id. */
export function makeAnchor(self: Member) {
  const form = { roomTypeId: 1, realname: '', idcard: '', cardFront: '', cardBack: '', cardHand: '' };
  backend.world.applications.send(self.id, form, 0);
  backend.world.decideApplication(self, true, '', 0);
  SpUtil.putObjectList('roomType', [{ id: 1 }, { id: 2 }]);
  const room = backend.world.room(self.id)!;
  return { room, own: new OwnRoom() };
}

export const video = async () =>
  videos.take(await fetched('story/list?userId=' + backend.world.stories[0].userId, firstOf(Video)));

export async function commented() {
  const topic = await video();
  const row = backend.world.conversations.story.say(topic.id, somebody().id, someText(), 1);
  const comment = talks.story.comments.take(
    await fetched(`comment/list?type=story&topicId=${topic.id}`, firstOf(Comment)),
  );
  return { topic, row, comment };
}

export async function wechatToken(openId: string) {
  const { access_token: accessToken = '' } = backend.wechat.exchange(backend.wechat.allow(openId));
  vi.spyOn(wechat, 'authorize').mockResolvedValue({ ok: true, value: { accessToken, openId } });
  return { accessToken, openId };
}

export function grouped(self: Member, ...others: Member[]) {
  const row = backend.world.groups.create(self, someText());
  for (const other of others) backend.world.groups.join(row, other);
  const group = Group.create({ id: row.id, name: row.name, invite: true, ban: false });
  runInAction(() =>
    setMembers(
      group,
      [self, ...others].map(({ id, username }) => PrivateMessage.create({ userId: id, nickname: username })),
    ),
  );
  return { row, group };
}
export const groupPage = (group: Group) => show((page) => new GroupDetailState(page, group));

export async function picking(self: Member, purpose: 'found' | 'add' | 'remove', group?: Group) {
  const friend = purpose === 'remove' ? null : somebody();
  if (friend) {
    friend.follows.set(self.id, 1);
    self.follows.set(friend.id, 1);
  }
  const messenger = new Messenger(new MessageStore(await openMemoryDatabase(schema), self.id));
  started.push({ dispose: () => messenger.close() });
  const state = show((page) => new AddFriendState(page, messenger, purpose, group));
  await pass(500);
  for (const person of state.candidates) state.toggle(person);
  return state;
}
