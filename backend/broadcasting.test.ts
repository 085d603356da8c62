/*
 * Plays broadcasts through HTTP requests and calls into the backend's own services, then checks
 * the room's state, its record and what viewers hear on their sockets. A room goes on air when its
 * anchor has asked for it and studio.hear has told of a stream, so the tests steer the two apart
 * and let them end in either order. One backend serves all the tests and the same anchor signs in
 * before each, so a test has to leave the room ended and unbanned.
 */
import { once } from 'node:events';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { LiveRecord } from '../app/model/broadcast';
import { startTestBackend } from './client_for_test';

/**
 * Has to run at the top level, as it registers the hooks that start and stop the backend. ask and
 * signIn can be taken out of it here, but services and origin are getters with a useful value only
 * after beforeAll, so the tests read them from backend.
 */
const backend = startTestBackend();
const { ask, signIn } = backend;
const ANCHOR = 3;
let anchor: Awaited<ReturnType<typeof signIn>>;

beforeEach(async () => void (anchor = await signIn(ANCHOR)));

const told = (path: string, body = {}) => ask('PUT', path, body, anchor.token);
const isOnAir = async () => (await ask('GET', `live?roomId=${anchor.user.id}`)).json.playState;

test('a broadcast lives as long as its stream, unless the anchor pauses; its record has what happened', async () => {
  const { studio, world } = backend.services;
  const roomId = anchor.user.id;
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
  // Date.now is already the mock here, so the steps add up: 60, 60 and 30 give the liveTime of 150
  // expected below, pause included.
  const pass = (seconds: number) => clock.mockReturnValue(Date.now() + seconds * 1000);
  await told('room/playstate', { layout: 2, playState: true });
  expect(await isOnAir()).toBe(false);
  studio.hear(roomId, true);
  expect(await isOnAir()).toBe(true);

  const viewer = await signIn(0);
  // Makes the request below a new follow, whatever the account followed before, so that the record
  // counts 1.
  viewer.user.follows.delete(roomId);
  await ask('POST', 'follow', { selectId: roomId }, viewer.token);
  await ask('POST', 'user/reward', { giftId: 4, roomId, count: 3 }, viewer.token);
  pass(60);
  await told('room/pause');
  pass(60);
  await told('room/playstate', { layout: 2, playState: true });
  // The stream from before the pause, and the one after it.
  studio.hear(roomId, false);
  studio.hear(roomId, true);
  expect(await isOnAir()).toBe(true);
  pass(30);
  studio.hear(roomId, false);
  expect(await isOnAir()).toBe(false);

  const [record, ...others] = LiveRecord.listFromText(
    (await ask('GET', `liveRecord/list?roomId=${roomId}`)).text,
  );
  const gold = world.orders.gifts.find((gift) => gift.roomId === roomId)?.gold;
  // Both streams belong to one record: the late end of the old stream must not close the broadcast
  // that was resumed.
  expect(others).toEqual([]);
  expect(record).toMatchObject({ liveTime: 150, follow: 1, giftCount: 3, giftGold: gold, payTotal: 1 });
  const { startTime, endTime } = record;
  const ranking = await ask(
    'GET',
    `room/rank/reward?roomId=${roomId}&startTime=${startTime}&endTime=${endTime}`,
  );
  expect(ranking.json).toMatchObject([{ userId: viewer.user.id, gold }]);
  clock.mockRestore();
});

/** What a viewer hears of the broadcast from now on. */
async function watch(roomId: string) {
  const viewer = new WebSocket(`${backend.origin.replace('http', 'ws')}/ws`, [roomId]);
  onTestFinished(() => viewer.close());
  const heard: number[] = [];
  // Listens before the socket opens, so that no early message is missed. The array is handed out
  // while it still grows, which is why the tests poll it.
  viewer.on('message', (text) => {
    const { id, type } = JSON.parse(String(text));
    if (id === 'im.receive') heard.push(type);
  });
  await once(viewer, 'open');
  return heard;
}

test.each([
  ['before its stream has', ['finish', 'stream']],
  ['after its stream has', ['stream', 'finish']],
])('viewers hear twice of the end of a paused broadcast that ends %s', async (_, ends) => {
  const { studio } = backend.services;
  const roomId = anchor.user.id;
  await told('room/playstate', { layout: 2, playState: true });
  studio.hear(roomId, true);
  const heard = await watch(roomId);
  await told('room/pause');
  for (const end of ends) {
    if (end === 'finish') await told('room/finish');
    else studio.hear(roomId, false);
  }
  // A pause, its stream's end, and the broadcast's.
  await expect.poll(() => heard).toEqual([12, 9, 9]);
});

test('viewers of an anchor who is banned hear of the end, also in a pause', async () => {
  const { rooms, studio, world } = backend.services;
  const roomId = anchor.user.id;
  // Watches from before the first round. That round gives 8, 10, 9, 11, and the pause in the
  // second adds 12 after the 8. Each has a single 9, though both a ban and a stream's end occur in
  // it.
  const heard = await watch(roomId);
  for (const pauses of [false, true]) {
    await told('room/playstate', { layout: 2, playState: true });
    studio.hear(roomId, true);
    if (pauses) await told('room/pause');
    rooms.happen(world.room(roomId)!, 'ban');
    expect(await isOnAir()).toBe(false);
    // The phone may go on for a while.
    studio.hear(roomId, false);
    rooms.happen(world.room(roomId)!, 'unban');
  }
  await expect.poll(() => heard).toEqual([8, 10, 9, 11, 8, 12, 10, 9, 11]);
});

test("nobody changes another's room, and only anchors have one", async () => {
  const viewer = await signIn(0);
  const change = { id: anchor.user.id, name: '我的了' };
  expect((await ask('PUT', 'room/name', change, viewer.token)).status).toBe(400);
  expect((await ask('PUT', 'room/name', { ...change, id: '100001' }, anchor.token)).status).toBe(400);
  expect((await ask('PUT', 'room/playstate', { playState: true }, viewer.token)).status).toBe(400);
});

test('who applies is under review, and an anchor once approved', async () => {
  const { token, user } = await signIn(1);
  const photos = { cardFront: 'upload/1.jpg', cardBack: 'upload/2.jpg', cardHand: 'upload/3.jpg' };
  const form = { roomTypeId: 2, realname: '张三', idcard: '11010519491231002X', code: '1234', ...photos };
  expect((await ask('GET', 'anchor', undefined, token)).text).toBe('{}');
  // The same form is refused until sms/user has been asked for a code, and accepted after that.
  expect((await ask('PUT', 'anchor', form, token)).json.message).toBe('验证码失效！');
  await ask('POST', 'sms/user', { phone: user.phone, area: '86' }, token);
  await ask('PUT', 'anchor', form, token);
  expect((await ask('GET', 'anchor', undefined, token)).json).toMatchObject({ ...photos, state: 2 });
  // A refusal isn't final: the application goes from state 2 to 3 and then to 1 without being sent
  // again.
  await ask('GET', `switch/application?userId=${user.id}&approved=false&reason=模糊`);
  expect((await ask('GET', 'anchor', undefined, token)).json).toMatchObject({ state: 3, reason: '模糊' });
  await ask('GET', `switch/application?userId=${user.id}&approved=true`);
  expect((await ask('GET', 'anchor', undefined, token)).json.state).toBe(1);
  expect((await ask('GET', `room?roomId=${user.id}`, undefined, token)).json.pushUrl).toMatch(/^rtmp:/);
});
