import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { OnOperateMessageEvent, OnPrivateMessageEvent } from '../../../eventbus/events';
import { backendAnswers } from '../../../http/backend_for_test';
import { signedIn } from '../../../http/signed_in';
import { Group } from '../../../model/group';
import { PrivateMessage } from '../../../model/private_message';
import { UserInfo } from '../../../model/user_info';
import { openMemoryDatabase } from '../../../platform/memory_database_for_test';
import { network } from '../../../platform/network';
import { SpUtil } from '../../../platform/sp_util';
import { type ChatSession, type ChatWith, chatSession } from './chat_session';
import { MessageStore } from '../engine/message_store';
import { schema } from '../engine/message_tables';
import { Messenger, messaging } from '../messenger';
import { openChats } from '../engine/open_chats';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const partner = (userId: string) => PrivateMessage.create({ userId, nickname: `用户${userId}` });
let messenger: Messenger;
let written: { id: string; userId?: string; body?: string; time?: number }[];
let isWritable: boolean;
let open: ChatSession[];

async function signIn(id: string) {
  signedIn.save(UserInfo.create({ id, username: id, token: id }));
  messenger = new Messenger(new MessageStore(await openMemoryDatabase(schema), id));
  vi.spyOn(messenger.channel, 'write').mockImplementation(async (text) => {
    if (isWritable) written.push(JSON.parse(text));
    return isWritable;
  });
  vi.spyOn(messenger.channel, 'deliver').mockImplementation((text) => messenger.channel.write(text));
  runInAction(() => (messaging.messenger = messenger));
}

beforeEach(async () => {
  [written, open, isWritable] = [[], [], true];
  vi.spyOn(network, 'isOffline').mockReturnValue(false);
  await SpUtil.getInstance();
  backendAnswers({ 'GET friends': [{ userId: '8', nickname: '改了名' }] }, []);
  await signIn('me');
});
afterEach(() => {
  for (const chat of open) chat.dispose();
  messenger.outbox.end();
});

const settle = () => new Promise((resolve) => setTimeout(resolve, 10));

async function enter(chat: ChatWith) {
  const session = chatSession(chat);
  open.push(session);
  session.initState();
  await vi.waitFor(() => expect(session.isLoaded).toBe(true));
  return session;
}

/** As the channel does it: stored, then told. */
async function arrive(userId: string, msgId: string, more: object = {}) {
  const said = { id: msgId, userId, nickname: '阿星', body: msgId, type: 1, time: 100, ...more };
  const message = PrivateMessage.create(said);
  messenger.outbox.hear(message);
  await messenger.store.addReceived([message]);
  HotEventBusUtils.fire(new OnPrivateMessageEvent('im.receive', [message]));
  await settle();
}

function confirm(message: PrivateMessage, msgId: string): void {
  messenger.outbox.confirm(msgId, messenger.outbox.secondOf(message) ?? 0);
}
const bodies = (chat: ChatSession) => chat.messages.map(({ body }) => body);

it('keeps what is said in one chat out of every other, also when they lie on top of each other', async () => {
  const below = await enter({ partner: partner('7') });
  const above = await enter({ partner: partner('8') });
  // A friend's name is the present one.
  await vi.waitFor(() => expect(above.partner?.nickname).toBe('改了名'));
  await arrive('7', '给下面');
  await arrive('8', '给上面');
  await arrive('7', '在群里', { roomId: '9' });
  await arrive('7', '关注了你', { type: 100 });
  isWritable = false;
  await above.sendText('发不出');
  isWritable = true;
  expect(above.messages.at(-1)?.isChat).toBe(4);
  above.resend(above.messages.at(-1)!);
  above.resend(above.messages.at(-1)!);
  await settle();
  expect(written).toMatchObject([{ id: 'im.send.single', userId: '8', body: '发不出' }]);
  expect([bodies(below), bodies(above)]).toEqual([['给下面'], ['给上面', '发不出', '发不出']]);

  open.pop()?.dispose();
  expect(openChats.current?.id).toBe('7');
  await arrive('7', '还在');
  expect(bodies(below)).toEqual(['给下面', '还在']);
});

it('takes a message back once the service knows it, and not without a network', async () => {
  const chat = await enter({ partner: partner('7') });
  await chat.sendText('说错了');
  const [message] = chat.messages;
  HotEventBusUtils.fire(new OnOperateMessageEvent(message!, 0));
  await settle();
  // A service may take an upload and not tell its id.
  messenger.outbox.markTaken(message!);
  expect([written.length, chat.canRecall(message!)]).toEqual([1, false]);
  confirm(message!, 's1');
  expect(chat.canRecall(message!)).toBe(true);
  await settle();
  expect(written.at(-1)).toEqual({ id: 'im.recall.single', userId: '7', body: 's1' });
  expect(message!.type).toBe(666);

  await chat.sendText('又错了');
  confirm(chat.messages[1]!, 's2');
  vi.mocked(network.isOffline).mockReturnValue(true);
  await chat.recall(chat.messages[1]!);
  expect([written.length, chat.messages[1]!.type]).toEqual([3, 1]);
});

it('shows after reopening what it showed before, whatever was confirmed, deleted or told twice', async () => {
  const chat = await enter({ partner: partner('7') });
  const now = Math.floor(Date.now() / 1000);
  for (const body of ['一', '二', '三']) {
    await chat.sendText(body);
    const message = chat.messages.at(-1)!;
    confirm(message, `${message.id}9`);
  }
  await arrive('7', '四', { time: now + 1 });
  await arrive('7', '四', { time: now + 1 });
  await arrive('7', '删了', { time: now + 2 });
  const deleted = chat.messages.at(-1)!;
  for (const message of [chat.messages[1]!, deleted]) await chat.delete(message);
  const missed = { id: 'missed', userId: '7', nickname: '阿星', body: '早先', type: 1, time: now - 1000 };
  const list = [missed, { ...missed, id: 'withdrawn', body: '说错了', time: now - 999 }].map((each) =>
    PrivateMessage.create(each),
  );
  await messenger.store.addReceived(list);
  // Its sender was quicker than the phone.
  await messenger.store.recall(list[1]!);
  HotEventBusUtils.fire(new OnPrivateMessageEvent('im.history.single', list));
  await settle();
  // The partner's clock is ahead.
  await arrive('7', `${Date.now()}`, { body: '五', time: now + 60 });
  await chat.sendText('六');
  expect(bodies(chat)).toEqual(['早先', null, '一', '三', '四', '五', '六']);
  open.pop()?.dispose();
  const again = await enter({ partner: partner('7') });
  expect(again).not.toBe(chat);
  HotEventBusUtils.fire(new OnPrivateMessageEvent('im.history.single', [...list, deleted]));
  await settle();
  expect(bodies(again)).toEqual(['早先', null, '一', '三', '四', '五', '六']);
});

it('sends what was written while the app still opened, but not for somebody else', async () => {
  const chat = await enter({ partner: partner('7') });
  const opened = messenger;
  runInAction(() => (messaging.messenger = null));
  void chat.sendText('太早');
  runInAction(() => (messaging.messenger = opened));
  await settle();
  expect(written).toMatchObject([{ body: '太早' }]);
  runInAction(() => (messaging.messenger = null));
  void chat.sendText('不是我');
  await signIn('other');
  await settle();
  expect(written).toHaveLength(1);
  opened.outbox.end();
});

it('sends what was written while the app still opened, also when the chat was left before', async () => {
  const opened = messenger;
  runInAction(() => (messaging.messenger = null));
  const chat = chatSession({ partner: partner('7') });
  chat.initState();
  void chat.sendText('先走了');
  chat.dispose();
  runInAction(() => (messaging.messenger = opened));
  await settle();
  expect(written).toMatchObject([{ body: '先走了' }]);
  expect(bodies(await enter({ partner: partner('7') }))).toEqual(['先走了']);
});

it('shows the time before the first message after a pause only, whatever overtakes it', async () => {
  const chat = await enter({ partner: partner('7') });
  const now = Math.floor(Date.now() / 1000);
  await arrive('7', '刚才', { time: now - 1000 });
  await chat.sendText('慢');
  const own = chat.messages.at(-1)!;
  const times = () => chat.messages.map(({ body, showTime }) => [body, showTime]);
  expect(times()).toEqual([
    ['刚才', true],
    ['慢', true],
  ]);
  await arrive('7', '快', { time: now });
  const overtaken = [
    ['刚才', true],
    ['快', true],
    ['慢', false],
  ];
  expect(times()).toEqual(overtaken);
  confirm(own, `${Date.now()}`);
  expect(times()).toEqual(overtaken);
});

it('shows the next user nothing of the one before', async () => {
  const chat = await enter({ partner: partner('7') });
  await chat.sendText('秘密');
  const first = messenger;
  await signIn('other');
  await settle();
  expect([bodies(chat), chat.isLoaded]).toEqual([[], true]);
  first.outbox.end();
});

it('writes to a group under the user’s own name, unless the user is muted there', async () => {
  const group = Group.create({ id: '9', name: '群', ban: 'false' });
  const chat = await enter({ group });
  await messenger.groups.save(group);
  await chat.sendText('大家好');
  expect(written[0]).toMatchObject({ id: 'im.send.many', roomId: '9' });
  expect(chat.messages[0]).toMatchObject({ userId: 'me', nickname: 'me', roomId: '9' });
  messenger.groups.take(PrivateMessage.create({ roomId: '9', type: 203 }));
  expect(chat.muteReason).toBe('管理员已设置全场禁言');
  await arrive('7', 'x', { roomId: '9', type: 207 });
  expect([chat.isRemoved, chat.messages.length]).toEqual([true, 1]);
});

it('pages back to the beginning, and stays there when another window had the messages', async () => {
  const all = Array.from({ length: 230 }, (_, n) =>
    PrivateMessage.create({
      id: `${1000 + n}`,
      userId: '7',
      nickname: '阿星',
      body: `${n}`,
      type: 1,
      time: n >> 3,
    }),
  );
  await messenger.store.addReceived(all);
  const chat = await enter({ partner: partner('7') });
  while (chat.hasOlder) await chat.loadOlder();
  expect(bodies(chat)).toEqual(all.map(({ body }) => body));
  for (const next of [null, new Messenger(messenger.store)]) runInAction(() => (messaging.messenger = next));
  await vi.waitFor(() => expect(chat.isLoaded).toBe(true));
  expect(bodies(chat)).toEqual(all.map(({ body }) => body));
});

it.each([
  ['confirms', (message: PrivateMessage, id: string) => confirm(message, id)],
  ['fails', (message: PrivateMessage) => messenger.outbox.fail(message, true)],
])('pages back through hundreds of own messages while the service %s them', async (_, decide) => {
  const before = await enter({ partner: partner('7') });
  const all = Array.from({ length: 350 }, (_each, n) => `${n}`);
  await Promise.all(all.map((body) => before.sendText(body)));
  const sent = before.messages.slice();
  open.pop()?.dispose();
  // What has failed stands after it.
  await arrive('7', '1', { time: sent.at(-1)!.time! + 5 });

  const chat = await enter({ partner: partner('7') });
  let serial = Date.now() * 1000;
  const decideSome = () => {
    for (const message of sent.splice(0, 80)) decide(message, `${serial++}`);
  };
  while (chat.hasOlder) {
    decideSome();
    const older = chat.loadOlder();
    decideSome();
    await older;
  }
  while (sent.length > 0) decideSome();
  const own = chat.messages.filter((message) => chat.isOwn(message)).map(({ body }) => String(body));
  expect(own.toSorted()).toEqual(all.toSorted());
});

it('counts a recall once the service has it, and sends it again after a dead connection', async () => {
  const chat = await enter({ partner: partner('7') });
  await chat.sendText('说错了');
  const [message] = chat.messages;
  confirm(message!, 's1');
  const deliver = vi.spyOn(messenger.channel, 'deliver').mockResolvedValue(false);
  const failed = chat.recall(message!);
  void chat.recall(message!);
  expect([chat.isRecalling(message!), message!.type]).toEqual([true, 1]);
  await failed;
  expect([chat.isRecalling(message!), message!.type, deliver.mock.calls.length]).toEqual([false, 1, 2]);
  deliver.mockResolvedValueOnce(false).mockResolvedValue(true);
  await chat.recall(message!);
  expect(message!.type).toBe(666);

  // The service would ignore it.
  await chat.sendText('早就错了');
  const old = chat.messages[1]!;
  confirm(old, 's2');
  old.time = (old.time ?? 0) - 121;
  await chat.recall(old);
  expect(old.type).toBe(1);
});

it('never brings back a message that was deleted while it was on its way', async () => {
  let chat = await enter({ partner: partner('7') });
  for (const text of ['一', '二', '三']) await chat.sendText(text);
  const [one, two, three] = chat.messages;
  await chat.delete(one!);
  chat.dispose();
  open = [];
  await messenger.conversations.delete(chat.key);
  chat = await enter({ partner: partner('7') });
  confirm(one!, 's1');
  confirm(two!, 's2');
  messenger.outbox.fail(three!, true);
  await settle();
  expect(bodies(chat)).toEqual([]);
});
