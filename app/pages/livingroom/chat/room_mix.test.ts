// People sign in and out in a lively room of the real service, on connections that are quick or slow.
import { runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestBackend } from '../../../../backend/client_for_test';
import { Constant } from '../../../constant/constant';
import { signedIn } from '../../../http/signed_in';
import { AnchorEntity } from '../../../model/anchor_entity';
import { UserInfo } from '../../../model/user_info';
import { SpUtil } from '../../../platform/sp_util';
import { RoomChat } from './room_chat';

/**
 * At 500 a second for 3 seconds, about 1500 lines come, far below the 11,000 at which a chat drops
 * its oldest. The full comparison at the end needs that room.
 */
const PER_SECOND = 500;
const SECONDS = 3;
/** They take as long. */
const CHANGES = 28;

/** Each hears later than others, or earlier. */
class LaggingSocket extends WebSocket {
  static count = 0;
  /**
   * Three sockets in a row lag 0, 12 and 24 ms. The lag is fixed for a socket, so its own events
   * keep their order.
   */
  private readonly lag = 12 * (LaggingSocket.count++ % 3);

  constructor(address: string, protocol: string) {
    super(address, protocol);
    // Without a listener, an 'error' event would be thrown and end the run.
    this.on('error', () => {});
  }

  override emit(...event: Parameters<WebSocket['emit']>) {
    setTimeout(() => super.emit(...event), this.lag);
    return true;
  }
}

const backend = startTestBackend();
const chats: RoomChat[] = [];
afterEach(() => {
  for (const chat of chats) chat.close();
  vi.unstubAllGlobals();
});

test('whoever signs in or out inside a room misses no line and reads none twice', async () => {
  vi.stubGlobal('WebSocket', LaggingSocket);
  vi.stubGlobal('location', { origin: backend.origin.replace('http', 'ws') });
  await SpUtil.getInstance();
  // Has to stand before a chat opens, as `open` keeps it to tell later whether the address has
  // changed.
  runInAction(() => (Constant.imUrl = new URL(backend.origin).host));
  const accounts = [await backend.signIn(0), await backend.signIn(1)];
  const room = backend.services.world.rooms[0]!;
  const enter = async () => {
    const chat = new RoomChat(AnchorEntity.create({ id: room.id, chatState: true }), { tell: () => {} });
    chats.push(chat);
    chat.open();
    // The member list proves that the connection stands, so the flood can't start before the chat
    // hears it.
    await vi.waitFor(() => expect(chat.mListUsers.length).toBeGreaterThan(0));
    return chat;
  };
  const chat = await enter();
  const { lines } = backend.services.rooms.flood(room, PER_SECOND, SECONDS);
  const texts = () => chat.mListMessages.map(({ message }) => message.content ?? '');
  // Lines without a number, such as the welcome, give an empty list and drop out.
  const heard = () => texts().flatMap((text) => /^第(\d+)条/.exec(text)?.[1] ?? []);
  for (let change = 0; change < CHANGES; change++) {
    // Two accounts for three turns: every third change finds none and signs out.
    const account = accounts[change % 3];
    if (account) {
      signedIn.save(UserInfo.create({ id: account.user.id, username: '我', token: account.token }));
    } else signedIn.forget();
    chat.changeUser();
    // Waits run from 20 to 173 ms and add up to 2566 ms over 28 changes, so they fall within the
    // flood's 3 seconds.
    await new Promise((resolve) => setTimeout(resolve, 20 + 17 * (change % 10)));
  }
  const all = Array.from({ length: lines }, (_, index) => `${index + 1}`);
  // Waits for the last line only; the strict comparison below then finds gaps, repeats and wrong
  // order.
  await vi.waitFor(() => expect(heard().at(-1)).toBe(all.at(-1)), { timeout: 10_000 });
  expect(heard()).toEqual(all);
  expect(texts().filter((text) => text === '欢迎来到直播间')).toHaveLength(1);
  // A newcomer gets a fresh list from the service, against which the first chat's list, kept up
  // through all the changes, is measured.
  const other = await enter();
  const members = (of: RoomChat) => of.mListUsers.map(({ uid, userid }) => `${uid} ${userid}`).toSorted();
  await vi.waitFor(() => expect(members(chat)).toEqual(members(other)));
});
