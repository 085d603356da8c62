/*
 * Drives a running backend as phones do, over its message socket and its HTTP routes, to check
 * what is delivered, kept, refused and announced. Two accounts sign in before each test, and open
 * gives either of them a phone that records each frame it hears. Tests send with say, then wait
 * with hears, which searches the whole record, so messages need a body or time that tells them
 * apart. Some tests reach into the services to post directly or to flip switches. Those changes
 * live in the one shared backend and have to be undone before the next test.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import type { JsonObject } from '../app/model/codec';
import { FileInfo } from '../app/model/private_message';
import { startTestBackend } from './client_for_test';
import { md5 } from './world/members';

const backend = startTestBackend();
const { ask, signIn } = backend;
type Account = Awaited<ReturnType<typeof signIn>>;
const opened: WebSocket[] = [];
/**
 * Empty until the first sign-in, though the type says otherwise, so these may be used inside tests
 * but not while the file loads.
 */
let [one, two]: Account[] = [];

beforeEach(async () => {
  [one, two] = [await signIn(0), await signIn(1)];
});
// Emptying the list while closing keeps sockets of one test from being closed again after the
// next.
afterEach(() => opened.splice(0).forEach((socket) => socket.terminate()));

/** A phone that has the app open, and keeps what it hears. */
async function open({ token }: Account) {
  // The token travels as the subprotocol of the socket. Replacing http by ws would also turn https
  // into wss.
  const socket = new WebSocket(`${backend.origin.replace('http', 'ws')}/im`, [token]);
  opened.push(socket);
  const heard: JsonObject[] = [];
  // Listening starts before anything is awaited, so that no early frame is lost.
  socket.on('message', (data) => heard.push(JSON.parse(data.toString())));
  const say = (id: string, fields = {}) => socket.send(JSON.stringify({ id, ...fields }));
  // Waits until a fitting frame is in the record and returns the first one. A frame that came
  // before the call counts too.
  const hears = async (id: string, fields = {}) => {
    const find = () => heard.find((frame) => frame.id === id && matches(frame, fields));
    await expect.poll(find, { message: `${id} ${JSON.stringify(fields)}` }).toBeDefined();
    return find()!;
  };
  // A phone is handed to the test only after the server has greeted it.
  await hears('im.connect');
  return {
    heard,
    say,
    hears,
    // One round trip to the server. Just the frames after the call are searched, or an earlier
    // answer would end the wait at once.
    signOfLife: async () => {
      const before = heard.length;
      say('im.health');
      await expect.poll(() => heard.slice(before).some(({ id }) => id === 'im.health')).toBe(true);
    },
    /** What the phone missed from one partner. */
    missed: async (userId: string) => {
      // The answer is told by its id and not by partner, so two of these must not run at once on
      // one phone.
      const before = heard.length;
      say('im.history.single', { userId });
      const answer = () => heard.slice(before).find(({ id }) => id === 'im.history.single');
      await expect.poll(answer).toBeDefined();
      return (answer()!.list as JsonObject[]).map(({ body }) => body);
    },
    // Breaks the connection off without a closing handshake, as a phone that loses its network
    // would.
    leave: async () => {
      socket.terminate();
      await expect.poll(() => socket.readyState).toBe(WebSocket.CLOSED);
    },
  };
}

/**
 * Values are compared with ===, so fields may hold text, numbers and booleans but not lists or
 * objects. No fields at all fit any frame.
 */
const matches = (frame: JsonObject, fields: object) =>
  Object.entries(fields).every(([key, value]) => frame[key] === value);

it('delivers, confirms and takes back', async () => {
  const [writer, reader] = [await open(one), await open(two)];
  // The time chosen by the writer comes back in the confirmation, which ties it to this message
  // and reveals the msgId.
  writer.say('im.send.single', { userId: two.user.id, body: '在吗', time: 77 });
  const { msgId } = await writer.hears('im.confirm', { time: 77 });
  await reader.hears('im.receive', { msgId, userId: one.user.id, body: '在吗', type: 1 });
  // The reader tries to take back a message that is not theirs. The last line shows that the
  // writer hears nothing of it, nor of their own recall.
  reader.say('im.recall.single', { userId: one.user.id, body: msgId });
  writer.say('im.recall.single', { userId: two.user.id, body: msgId });
  await reader.hears('im.recall.single', { msgId, userId: one.user.id });
  expect(writer.heard.filter(({ id }) => id === 'im.recall.single')).toEqual([]);
});

it('keeps what was missed until a phone has proved that it is there', async () => {
  // Posts through the service, so the writer needs no phone.
  const send = (body: string) => backend.services.messages.post(one.user, { member: two.user }, 1, body, 5);
  const first = await open(two);
  // Fetches whatever still waits from this writer, so that the counts below start from nothing.
  await first.missed(one.user.id);
  await first.signOfLife();
  await first.signOfLife();
  send('一');
  await first.hears('im.receive', { body: '一' });
  // After these two rounds the first message counts as received. The second gets none before the
  // phone leaves, so it is kept although the phone has heard it.
  await first.signOfLife();
  await first.signOfLife();
  send('二');
  await first.hears('im.receive', { body: '二' });
  await first.leave();
  send('三');

  const second = await open(two);
  second.say('im.unread.single');
  const { list } = await second.hears('im.unread.single');
  // The two are the message heard without proof and the one sent while nobody was there.
  expect(list).toContainEqual({ userId: one.user.id, count: 2 });
  expect(await second.missed(one.user.id)).toEqual(['二', '三']);
  // Having been handed out once, the messages no longer wait.
  expect(await second.missed(one.user.id)).toEqual([]);
});

it('takes the liberty to count as delivered what it has written', async () => {
  const { liberties } = backend.services.switches;
  // With this switch on, writing a message to the socket is enough and no sign of life is needed.
  // It is reset in the finally block, or a failure here would change the tests that follow.
  liberties.take('delivery');
  try {
    const first = await open(two);
    backend.services.messages.post(one.user, { member: two.user }, 1, '只说一次', 5);
    await first.hears('im.receive', { body: '只说一次' });
    await first.leave();
    backend.services.messages.post(one.user, { member: two.user }, 1, '错过了', 5);
    const missed = await (await open(two)).missed(one.user.id);
    // Looks for the two texts instead of comparing the whole list, so other messages that still
    // wait do no harm.
    expect(['只说一次', '错过了'].map((body) => missed.includes(body))).toEqual([false, true]);
    expect(await (await open(two)).missed(one.user.id)).toEqual([]);
  } finally {
    liberties.take('');
  }
});

it('refuses for those who blocked the writer or take no messages', async () => {
  const writer = await open(one);
  const reader = await open(two);
  const write = () => writer.say('im.send.single', { userId: two.user.id, body: '拒收', time: 1 });
  // Set directly on the reader's account. It is cleared before the second attempt, so that each
  // refusal has a single cause.
  two.user.blacklist.set(one.user.id, 1);
  write();
  await writer.hears('im.black');
  two.user.blacklist.clear();
  two.user.takesMessages = false;
  write();
  await writer.hears('im.chat');
  // Restored for the tests that use this account again.
  two.user.takesMessages = true;
  expect(reader.heard.filter(({ body }) => body === '拒收')).toEqual([]);
});

// Follows one group from its founding to its end. Each change by the owner is awaited as a frame
// whose type tells what happened: 208 for joining, 209 for a new name, 203 for the ban, 207 for
// removal and 202 for the end of the group.
it('tells members what happens in their group, and lets only its owner rule it', async () => {
  const [owner, member] = [await open(one), await open(two)];
  const { json: group } = await ask('POST', 'group', { name: '新群' }, one.token);
  const { id } = group;
  await ask('POST', 'group/member', { groupId: id, userId: two.user.id }, one.token);
  await owner.hears('im.receive', { type: 200, roomId: id });
  await member.hears('im.receive', { type: 208, roomId: id });
  const { json: members } = await ask('GET', `member/list?groupId=${id}`, undefined, two.token);
  expect(members.map(({ userId }: JsonObject) => userId)).toEqual([one.user.id, two.user.id]);

  // A member who is not the owner is refused, and the name 大群 awaited next shows that the owner's
  // change went through.
  expect((await ask('PUT', 'group/name', { id, name: '我的' }, two.token)).status).toBe(400);
  await ask('PUT', 'group/name', { id, name: '大群' }, one.token);
  await member.hears('im.receive', { type: 209, body: '大群' });
  await ask('PUT', 'group/ban', { id, ban: true }, one.token);
  await member.hears('im.receive', { type: 203 });
  // The silenced member writes before the owner does, so that the owner's line arriving gives the
  // wait an end before the check that the other was not heard.
  member.say('im.send.many', { roomId: id, body: '被禁言', time: 1 });
  owner.say('im.send.many', { roomId: id, body: '群主说', time: 2 });
  await member.hears('im.receive', { body: '群主说', roomId: id });
  expect(owner.heard.filter(({ body }) => body === '被禁言')).toEqual([]);

  await ask('DELETE', 'group/remove', { groupId: id, userId: two.user.id }, one.token);
  await member.hears('im.receive', { type: 207 });
  expect((await ask('GET', `group?id=${id}`, undefined, two.token)).status).toBe(400);
  // The owner can get a text that invites to the group. It tells an outsider the name of the
  // group, and posting it as a member brings the removed reader back in.
  const { json: command } = await ask('GET', `group/command?id=${id}`, undefined, one.token);
  expect((await ask('POST', 'group/commandInfo', { command }, two.token)).json).toMatchObject({
    state: true,
    data: { name: '大群' },
  });
  await ask('POST', 'member', { command }, two.token);
  expect((await ask('GET', `group?id=${id}`, undefined, two.token)).json.name).toBe('大群');
  await ask('DELETE', 'group', { id }, one.token);
  await member.hears('im.receive', { type: 202 });
});

it('carries files to their reader, and shows them to nobody without a digest', async () => {
  const [writer, reader] = [await open(one), await open(two)];
  // A real picture from the backend itself, since the server has to find its width.
  const picture = await (await fetch(`${backend.origin}/images/face/01.jpg`)).blob();
  const auth = md5(`${one.user.id}${one.token}`);
  // The defaults make a valid upload by the first account. Each refusal below changes one thing,
  // so the status has one cause.
  const upload = (fields: Record<string, string>, name = 'a.jpg', authorization = one.token) => {
    const form = new FormData();
    form.append('uFile', picture, name);
    const all = { auth, userId: one.user.id, toUserId: two.user.id, type: '1', time: '9', ...fields };
    for (const [key, value] of Object.entries(all)) form.append(key, value);
    // No content type is set, because fetch has to add it with the boundary of the form.
    return fetch(`${backend.origin}/chat/upload`, { method: 'POST', body: form, headers: { authorization } });
  };
  // The JSON answer is itself a text, which FileInfo then takes apart.
  const info = FileInfo.fromText(await (await upload({})).json());
  expect(info.width).toBeGreaterThan(0);
  await writer.hears('im.confirm', { time: 9 });
  const { body } = await reader.hears('im.receive', { type: 2 });
  expect(FileInfo.fromText(String(body)).url).toBe(info.url);
  expect((await fetch(`${backend.origin}/${info.url}`)).status).toBe(200);

  expect((await upload({}, 'a.jpg', '')).status).toBe(401);
  expect((await upload({ auth: 'guess' })).status).toBe(401);
  // The digest is made from id and token together, so it does not hold for another user's id.
  expect((await upload({ userId: two.user.id })).status).toBe(401);
  // The same picture is refused under this name, so the ending of the name matters and not just
  // the content.
  expect((await upload({}, 'a.html')).status).toBe(400);
  const download = (digest: string) =>
    fetch(`${backend.origin}/chat/download?auth=${digest}&userId=${one.user.id}&path=${info.url}`);
  expect([(await download(auth)).status, (await download('')).status]).toEqual([200, 401]);
});

it('takes liberties: random ids, lines that come back, and a history with what was read, recalled and changed', async () => {
  const { liberties } = backend.services.switches;
  // Several liberties are named in one text with commas. The empty text in the finally block turns
  // them off.
  liberties.take('ids,echo,history');
  try {
    const [writer, reader] = [await open(one), await open(two)];
    const { id: roomId } = (await ask('POST', 'group', { name: '自由' }, one.token)).json;
    await ask('POST', 'group/member', { groupId: roomId, userId: two.user.id }, one.token);
    // Waits for the confirmation and also for the writer's own line to come back, which happens
    // because of echo.
    const write = async (body: string, time: number) => {
      writer.say('im.send.many', { roomId, body, time });
      const { msgId } = await writer.hears('im.confirm', { time });
      await writer.hears('im.receive', { msgId, body });
      return msgId;
    };
    await write('读过', 101);
    // Proves that the reader has had the first line, so that it no longer counts as unread.
    await reader.signOfLife();
    await reader.signOfLife();
    await reader.leave();
    const id = await write('撤回', 102);
    writer.say('im.recall.many', { roomId, body: id });
    // The round trip lets the recall be dealt with before the renaming, which goes by another
    // route. The history below depends on that order.
    await writer.signOfLife();
    await ask('PUT', 'group/name', { id: roomId, name: '改名' }, one.token);

    const again = await open(two);
    again.say('im.unread.many');
    const { list: unread } = await again.hears('im.unread.many');
    // The recalled line and the new name are unread. What came before the reader left is not
    // counted.
    expect(unread).toContainEqual({ roomId, count: 2 });
    again.say('im.history.many', { roomId });
    const { list } = await again.hears('im.history.many');
    // The list must have this length and order. It includes what was read already, and in place of
    // the recalled line an entry of type 777 with its id.
    expect(list).toMatchObject([
      { type: 208 },
      { type: 1, body: '读过' },
      { type: 777, id },
      { type: 209, body: '改名' },
    ]);
  } finally {
    liberties.take('');
  }
});

it('takes the liberty to tell the time of the sender’s phone, whose clock may be wrong', async () => {
  const { liberties } = backend.services.switches;
  liberties.take('times');
  try {
    const [writer, reader] = [await open(one), await open(two)];
    // Gives the difference between the time the reader is told and the time the writer sent.
    const hearsAfter = async (body: string, time: number) => {
      writer.say('im.send.single', { userId: two.user.id, body, time });
      await writer.hears('im.confirm', { time });
      return Number((await reader.hears('im.receive', { body })).time) - time;
    };
    const error = await hearsAfter('几点了', 1000);
    // The clock is off by the same amount for both messages: 1000 is told as 850 and 2000 as 1850.
    expect([error, await hearsAfter('现在呢', 2000)]).toEqual([-150, error]);
  } finally {
    liberties.take('');
  }
});

it('makes a friend of whoever is followed and written to', async () => {
  const { messages, world } = backend.services;
  const stranger = world.members.get('110001');
  // Removed first, so that the friendship at the end can come only from what happens in this test.
  stranger.follows.delete(one.user.id);
  one.user.follows.set(stranger.id, 1);
  // Lets members of the world react to what is written to them. It is switched off again, so that
  // they stay quiet in other tests.
  messages.membersAnswer = true;
  try {
    const phone = await open(one);
    phone.say('im.send.single', { userId: stranger.id, body: '在吗', time: 78 });
    const notice = () => phone.heard.some(({ type, userId }) => type === 100 && userId === stranger.id);
    // The reaction takes a while, so the wait is longer than the usual one of a poll.
    await expect.poll(notice, { timeout: 4500 }).toBe(true);
  } finally {
    messages.membersAnswer = false;
  }
  const friends = (await ask('GET', 'friends', undefined, one.token)).json;
  expect(friends).toContainEqual(expect.objectContaining({ userId: stranger.id }));
});

it('tells of a broadcast once, and only to whoever asked for it', async () => {
  const { rooms, world } = backend.services;
  const [asker, other] = [await open(one), await open(two)];
  // The room must be off the air, so that the first live event is the start of a broadcast.
  const room = world.rooms.find(({ live }) => !live)!;
  await ask('POST', 'remind', { selectId: room.id }, one.token);
  // Coming back from a pause belongs to the same broadcast and must not remind anybody a second
  // time.
  for (const event of ['live', 'pause', 'live']) rooms.happen(room, event);
  await asker.hears('im.receive', { type: 104 });
  // A round trip on both phones gives a surplus reminder time to arrive before they are counted.
  await Promise.all([asker.signOfLife(), other.signOfLife()]);
  const reminders = [asker, other].map(({ heard }) => heard.filter(({ type }) => type === 104));
  expect(reminders.map(({ length }) => length)).toEqual([1, 0]);
  // The body is JSON in a text of its own, and para names the room.
  expect(JSON.parse(String(reminders[0][0].body))).toMatchObject({ type: 104, para: room.id });
});
