/*
 * Runs one backend for the whole file and questions it as clients do, by HTTP and by WebSocket.
 * Answers are read with the app's own model classes, so a record that the app could not parse
 * fails here. Where a test needs a certain balance, follow or prediction, it sets that directly in
 * backend.services and then checks what requests make of it. Since this state is shared, tests put
 * it in place themselves instead of relying on what earlier ones left, and the switches are reset
 * before each.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { afterAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { WebSocket } from 'ws';
import { AnchorEntity } from '../app/model/anchor_entity';
import { Programme } from '../app/model/broadcast';
import { readDict, type Json, type JsonObject } from '../app/model/codec';
import { ConfigUrl, RoomType, ServiceInfo, UserGrade, VerisonInfo, VideoConfig } from '../app/model/config';
import { GameModel } from '../app/model/game_model';
import { Gift } from '../app/model/gift';
import { News } from '../app/model/news';
import { Prophesy } from '../app/model/prophesy';
import { Recharge } from '../app/model/recharge';
import { Recommend } from '../app/model/recommend';
import { RewardRank } from '../app/model/reward';
import { RoomUserInfo, UserInfo } from '../app/model/user_info';
import { Video } from '../app/model/video';
import { signVideoPath } from '../host/video_address';
import { startTestBackend } from './client_for_test';
import { settings } from './settings';
import { md5, userGrade } from './world/members';
import { testPassword } from './world/world';

const backend = startTestBackend();
const { ask, signIn } = backend;
/**
 * Sockets from enter() gather here, so that they are closed even when a test fails halfway.
 */
const opened: WebSocket[] = [];

// Spoiled or reordered answers set up by one test would otherwise reach the next one.
beforeEach(() => backend.services.switches.reset());
afterAll(() => opened.forEach((socket) => socket.terminate()));

describe('the records that clients read', () => {
  const { rooms, stories, articles } = { rooms: '100001', stories: '300001', articles: '400001' };
  // The third value is the least number of records expected. It is 1 unless given, and 0 where an
  // empty list is acceptable.
  it.each([
    ['live/list?page=1&num=20', AnchorEntity],
    ['live/anchor?page=1', AnchorEntity],
    ['anchor/hot', AnchorEntity],
    [`recommend/unlive?roomId=${rooms}`, AnchorEntity],
    ['search/room?key=足球', AnchorEntity],
    ['search/anchor?key=球', RoomUserInfo],
    ['search/video?key=三分', Video],
    ['story/list?userId=&num=20', Video, 0],
    ['video/recommend?classifyId=null&&page=1&type=1', Video],
    ['news/list?page=1&num=10&typeId=1', News],
    ['recommend/news/default?num=9', News],
    ['recommend/list?type=cover', Recommend],
    ['match/runing?bcids=&fcids=', GameModel],
    ['gift/list', Gift],
    ['recharge/list', Recharge],
    [`room/rank/reward?roomId=${rooms}`, RewardRank, 0],
    [`programme?roomId=${rooms}`, Programme, 0],
  ] as const)('%s', async (path, record, atLeast: number = 1) => {
    // encodeURI() escapes the Chinese search words but leaves ?, & and = as they are.
    const { status, text } = await ask('GET', encodeURI(path));
    expect(status).toBe(200);
    expect(record.listFromText(text).length).toBeGreaterThanOrEqual(atLeast);
  });

  it('single ones and the configuration', async () => {
    // These four have no expectation of their own: they fail only if the request or the parsing
    // throws.
    AnchorEntity.fromText((await ask('GET', `live?roomId=${rooms}`)).text);
    Video.fromText((await ask('GET', `story?id=${stories}`)).text);
    News.fromText((await ask('GET', `news?id=${articles}`)).text);
    Prophesy.fromText((await ask('GET', `prophesy?roomId=${rooms}`)).text);

    const config = (await ask('GET', 'config')).json;
    for (const list of ['roomType', 'newsType', 'shortVideoType']) {
      expect(RoomType.listFromJson(config[list]).length).toBeGreaterThan(2);
    }
    expect(UserGrade.listFromJson(config.userGrade)[0].exp).toBe(0);
    expect(ConfigUrl.fromJson(config.url).imUrl).toBe(settings.authority);
    VerisonInfo.fromJson(config.version);
    for (const [key, record] of [
      ['videoConfig', VideoConfig],
      ['kfxx', ServiceInfo],
    ] as const) {
      // The answer is a JSON string that itself holds the dictionary, so it is decoded in two
      // stages; readDict() starts from the raw text.
      const { text, json } = await ask('GET', `config/dict?key=${key}`);
      expect(json).toBeTypeOf('string');
      record.fromJson(readDict(text));
    }
  });

  it('matches: a goal is in the list, the record, the incidents and the statistics', async () => {
    // The match would go on between the questions.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now());
    // Restores the clock after a failure too; otherwise it would stand still for the tests that
    // follow.
    onTestFinished(() => clock.mockRestore());
    // The goal has to come first, since the score it returns is what the other answers are
    // compared with.
    const goal = (await ask('GET', 'switch/match?kind=goal&side=away')).json.football;
    const lists = ['match/runing', 'match/matching', 'match/schedule'];
    const answers = await Promise.all(lists.map((path) => ask('GET', `${path}?ballType=2`)));
    // A match missing from one list gives undefined here, and reading its football below then
    // fails the test.
    const listed = answers.map(({ json }) =>
      json.find((match: JsonObject) => (match.football as JsonObject).id === goal.id),
    );
    const single = (await ask('GET', `football?id=${goal.id}`)).json;
    const { detail, incidents, stats } = (await ask('GET', `football/detail?id=${goal.id}`)).json;
    for (const record of [...listed.map((match) => match.football), single, detail]) {
      expect(record.away_score).toBe(goal.away_score);
    }
    expect(goal.away_score).toBeGreaterThan(0);
    expect(incidents.at(-1)).toMatchObject({ position: 2, away_score: goal.away_score });
    // At least, not exactly: a goal counts as a shot on target, but other such shots may have been
    // saved.
    expect(stats.shots_on_target.away).toBeGreaterThanOrEqual(goal.away_score);
  });

  it('matches: what is in play at midnight belongs to the new day too', async () => {
    const [{ football }] = (await ask('GET', 'match/matching?ballType=2')).json;
    // Asks for the day that starts at `time` and tells whether the match is in it.
    const from = async (time: number) =>
      (await ask('GET', `match/runing?ballType=2&startTime=${time}&endTime=${time + 86_400}`)).json.some(
        (match: JsonObject) => (match.football as JsonObject).id === football.id,
      );
    const hours = 3600;
    // This day begins a minute after kick-off, so the match started before it but is still being
    // played. Five hours after kick-off it no longer counts. The last range starts 25 hours before
    // kick-off and ends 24 hours later, an hour too early.
    expect(await from(football.match_time + 60)).toBe(true);
    expect(await from(football.match_time + 5 * hours)).toBe(false);
    expect(await from(football.match_time - 25 * hours)).toBe(false);
  });

  it('matches: adds and takes away a crowd of them', async () => {
    const count = async () => (await ask('GET', 'match/matching?ballType=2')).json.length;
    const before = await count();
    await ask('GET', 'switch/matches?count=300');
    expect(await count()).toBe(before + 300);
    await ask('GET', 'switch/matches?count=0');
    expect(await count()).toBe(before);
  });

  it('follows a match and leaves it, for who is signed in', async () => {
    const [{ basketball }] = (await ask('GET', 'match/matching?ballType=1')).json;
    // The type has to fit the sport, as ballType does: 1 goes with this basketball match, and 2 is
    // refused below.
    const follow = { type: 1, matchId: basketball.id };
    expect((await ask('PUT', 'ball/collect', follow)).status).toBe(401);
    expect((await ask('GET', 'ball/collect')).status).toBe(401);
    const { token } = await signIn();
    const followed = async () =>
      (await ask('GET', 'ball/collect?bcids=&fcids=&ballType=1', undefined, token)).json;
    // The same request follows and unfollows by turns, answering 1 and then -1. The refused one in
    // between must change nothing, or the last would not answer -1.
    expect((await ask('PUT', 'ball/collect', follow, token)).text).toBe('"1"');
    expect(await followed()).toMatchObject([{ basketball: { id: basketball.id, collect: true } }]);
    expect((await ask('PUT', 'ball/collect', { ...follow, type: 2 }, token)).status).toBe(400);
    expect((await ask('PUT', 'ball/collect', follow, token)).text).toBe('"-1"');
    expect(await followed()).toEqual([]);
  });

  it('pages a list without gaps or repeats, to its end', async () => {
    const ids: string[] = [];
    let last: JsonObject[];
    let page = 1;
    // A page with fewer than 20 rooms is the last. The counter ends one past the pages read: 45
    // rooms come as 20, 20 and 5 and leave it at 4, so the check below asks for at least three
    // pages.
    do {
      last = (await ask('GET', `live/list?page=${page++}&num=20&roomTypeId=1`)).json;
      ids.push(...last.map((room) => String(room.id)));
    } while (last.length === 20);
    expect(page).toBeGreaterThan(3);
    expect(new Set(ids).size).toBe(ids.length);
  });
});

describe('accounts', () => {
  it('signs in by code: not without asking for one, nor by a wrong or an old one', async () => {
    const login = (code: string) =>
      ask('POST', 'user/login', { area: '86', phone: '13712345678', code, jpushId: '' });
    // Even the right code is refused as long as none was requested.
    expect((await login('1234')).json.message).toBe('验证码失效！');
    await ask('POST', 'sms', { area: '86', phone: '13712345678' });
    // Neither of these refusals uses up the requested code, for 1234 still works after them.
    expect((await login('9999')).json.message).toBe('验证码有误！');
    expect((await login('0000')).json.message).toBe('验证码失效！');

    const { token, data } = (await login('1234')).json;
    expect(UserInfo.fromJson(data).phone).toBe('13712345678');
    await ask('PUT', 'user/nickname', { username: '新来的' }, token);
    expect((await ask('GET', 'user', undefined, token)).json.username).toBe('新来的');
  });

  it('ends only the token that signs out', async () => {
    // Two sign-ins to the same account, each with its own token.
    const [first, second] = [await signIn(), await signIn()];
    await ask('GET', 'user/logout', undefined, first.token);
    expect((await ask('GET', 'user', undefined, first.token)).status).toBe(401);
    expect((await ask('GET', 'user', undefined, second.token)).status).toBe(200);
  });

  it('keeps out frozen accounts, wrong passwords and made-up tokens', async () => {
    const frozen = { area: '86', phone: '13800000009', password: md5(testPassword) };
    // Only the right password reveals that the account is frozen; with a wrong one the answer is
    // an ordinary 400.
    expect((await ask('POST', 'user/pwLogin', frozen)).status).toBe(423);
    expect((await ask('POST', 'user/pwLogin', { ...frozen, password: md5('x') })).status).toBe(400);
    const { token, user } = await signIn();
    // The token contains the account's id. Swapping in another id while keeping the rest must not
    // open that account.
    const forged = token.replace(user.id, '120002');
    expect((await ask('GET', 'user', undefined, forged)).status).toBe(401);
  });

  it('takes a WeChat sign-in only with a token that WeChat gave', async () => {
    const code = (await ask('POST', 'vendor/wechat/allow', { openId: 'wx-test' })).json.code;
    const granted = (await ask('GET', `vendor/wechat/access_token?code=${code}`)).json;
    // The code was spent by the request above, so the second try gets an error in place of a
    // token.
    expect((await ask('GET', `vendor/wechat/access_token?code=${code}`)).json.errcode).toBe(40029);
    const login = (accessToken: string) =>
      ask('POST', 'user/wxLogin', { accessToken, openId: granted.openid });
    expect((await login('guess')).status).toBe(400);
    // A genuine token that belongs to no account yet is accepted, but yields an empty session
    // token.
    expect((await login(granted.access_token)).json.token).toBe('');

    const { token } = await signIn(2);
    // Sent with the token of a signed-in member, the same request ties the WeChat identity to that
    // account. The next login without one then arrives there.
    await ask('POST', 'user/wxLogin', { accessToken: granted.access_token, openId: granted.openid }, token);
    expect((await login(granted.access_token)).json.data.phone).toBe('13800000003');
  });

  it('changes follows for their owner only', async () => {
    const [one, other] = [await signIn(0), await signIn(1)];
    // Removed directly, so that the count of fans starts from a known state whatever the accounts
    // followed before.
    one.user.follows.delete('100001');
    other.user.follows.delete('100001');
    const seen = async (token: string) => (await ask('GET', 'live?roomId=100001', undefined, token)).json;
    const before = (await seen(one.token)).fans;
    await ask('POST', 'follow', { selectId: '100001' }, one.token);
    // Following again must not count twice: fans rises by 1 in total, and the other member sees
    // the same number without isFollow.
    await ask('POST', 'follow', { selectId: '100001' }, one.token);
    expect(await seen(one.token)).toMatchObject({ isFollow: true, fans: before + 1 });
    expect(await seen(other.token)).toMatchObject({ isFollow: false, fans: before + 1 });
    await ask('DELETE', 'follow', { selectId: '100001' }, one.token);
    expect(await seen(one.token)).toMatchObject({ isFollow: false, fans: before });
  });
});

describe('money', () => {
  it('lets a gift cost exactly what the giver owns, and no more', async () => {
    const { token, user } = await signIn();
    const give = (count: string) =>
      ask('POST', 'user/reward', { giftId: '4', count, roomId: '100001' }, token);
    // Gift 4 costs 5, so 10 pays for two and not for three. A negative count has to be refused, as
    // its price would be negative too. Neither refusal may touch the balance, or the last gift
    // could not be paid.
    user.purse.correct('gold', 10, 0);
    expect((await give('3')).json.message).toBe('钻石余额不足');
    expect((await give('-2')).status).toBe(400);
    expect((await give('2')).status).toBe(200);
    expect(user.purse.gold).toBe(0);
  });

  it('gives diamonds once an order is paid, and once only', async () => {
    const { token, user } = await signIn();
    const before = user.purse.gold;
    const order = async () =>
      (await ask('POST', 'wechat/pay', { tradeType: 'WECHAT_APP', rechargeId: 1 }, token)).json;
    const check = async (tradeNo: string) =>
      (await ask('GET', `wechat/pay/check?tradeNo=${tradeNo}`, undefined, token)).json.code;
    const [paid, cancelled] = [await order(), await order()];
    expect(await check(paid.tradeNo)).toBe('NOTPAY');
    await ask('POST', 'vendor/wechat/settle', { prepayId: cancelled.prepayId, paid: false });
    // The payment is reported twice, but the 60 diamonds may arrive only once.
    for (let i = 0; i < 2; i++)
      await ask('POST', 'vendor/wechat/settle', { prepayId: paid.prepayId, paid: true });
    expect([await check(paid.tradeNo), await check(cancelled.tradeNo)]).toEqual(['SUCCESS', 'CLOSED']);
    expect(user.purse.gold).toBe(before + 60);
    // Another member's order is refused, not described.
    const stranger = await signIn(1);
    expect(
      (await ask('GET', `wechat/pay/check?tradeNo=${paid.tradeNo}`, undefined, stranger.token)).status,
    ).toBe(400);
  });

  it('takes one fitting stake on a prediction and pays what it wins', async () => {
    const { token, user } = await signIn();
    const room = backend.services.world.rooms.find((each) => each.layout === 1 && each.live)!;
    backend.services.rooms.predictions.happen(room, 'open', 1, 60);
    const [prediction] = room.prophesies;
    // Fixes the numbers that limit a stake. At odds 15 a win brings half the stake, so the 400
    // staked earlier and 1600 more would win (400 + 1600) * 5 / 10 = 1000, just what the fund
    // holds. With 1610 it would be 1005.
    Object.assign(prediction, { odds: [15, 20], earlier: [400, 0], fund: 1000 });
    user.purse.correct('gold', 5000, 0);
    const stake = (gold: number) =>
      ask('POST', 'prophesy/wager', { prophesyId: prediction.id, answer: 1, gold }, token);
    expect((await stake(5)).json.message).toBe('输入钻石数量低于10');
    expect((await stake(1610)).json.message).toBe('输入钻石数量超出范围');
    expect((await stake(1600)).json.gold).toBe(1600);
    // 10 is large enough in itself, but this member has already taken part. The two refused stakes
    // before did not count as that.
    expect((await stake(10)).json.message).toBe('该预言已不能参与~');
    backend.services.rooms.predictions.happen(room, 'finish', 1, 0);
    // 5000 - 1600 leaves 3400, and the win pays back 1600 * 15 / 10 = 2400, which makes 5800.
    expect(user.purse.gold).toBe(5000 + 800);
  });
});

describe('files', () => {
  it('plays videos by signed addresses only, and keeps uploads', async () => {
    const path = 'story/2400/12/no_such.mp4';
    expect((await fetch(`${backend.origin}/${path}`)).status).toBe(403);
    // 404: the signature is right, though there is no such file.
    expect((await fetch(`${backend.origin}/${signVideoPath(path, settings.videoSignKey)}`)).status).toBe(404);
    // Signed in the right form but with another key, so this must look no better than an unsigned
    // address.
    expect((await fetch(`${backend.origin}/${signVideoPath(path, 'other')}`)).status).toBe(403);

    const { token } = await signIn();
    const upload = (name: string, authorization: string) => {
      const body = new FormData();
      body.append('type', '1');
      body.append('uFile', new Blob(['picture']), name);
      return fetch(`${backend.origin}/common/upload`, { method: 'POST', body, headers: { authorization } });
    };
    expect((await upload('me.png', '')).status).toBe(401);
    // The ending of the name decides here: the content is the same as in the upload that succeeds.
    expect((await upload('me.html', token)).status).toBe(400);
    const { path: kept } = await (await upload('me.png', token)).json();
    // The uploaded bytes are no real image, so the address with _500 has to return them unchanged.
    expect(await (await fetch(`${backend.origin}/${kept.replace('.png', '_500.png')}`)).text()).toBe(
      'picture',
    );
  });
});

/** A chat connection that keeps what it hears. */
async function enter(roomId: string, token = '') {
  const socket = new WebSocket(`${backend.origin.replace('http', 'ws')}/ws`, [roomId]);
  opened.push(socket);
  const heard: Record<string, Json>[] = [];
  socket.on('message', (data) => heard.push(JSON.parse(data.toString())));
  const say = (frame: object) => socket.send(JSON.stringify(frame));
  // Searches everything heard so far and retries until a frame fits. A frame that came earlier
  // therefore satisfies it too, so it cannot show that something was sent a second time.
  const hears = (id: string, fields: object = {}) =>
    expect
      .poll(() => heard.filter((frame) => frame.id === id))
      .toContainEqual(expect.objectContaining(fields));
  await hears('im.connect');
  if (token) {
    say({ id: 'im.check', token });
    await hears('im.check', { 'content ': 1 });
  }
  // Gifts arrive as im.receive as well, so this shows chat lines alone only until the first gift.
  const lines = () => heard.filter((frame) => frame.id === 'im.receive').map((frame) => frame.content);
  return { socket, heard, say, hears, lines };
}

describe('room chat', () => {
  it('carries lines of who may write to everyone but the writer', async () => {
    const [one, two] = [await signIn(0), await signIn(1)];
    const writer = await enter('100002', one.token);
    const reader = await enter('100002', two.token);
    const guest = await enter('100002');
    expect(writer.socket.protocol).toBe('100002');
    writer.say({ id: 'im.user.list' });
    // The guest is listed by a uid and nothing else, the signed-in member by userid.
    await writer.hears('im.user.list', {
      data: expect.arrayContaining([
        expect.objectContaining({ userid: one.user.id }),
        { uid: expect.any(String) },
      ]),
    });

    const room = backend.services.world.room('100002')!;
    // Goes out before the first line that counts; that it reached nobody shows in the reader's
    // full list below.
    guest.say({ id: 'im.send', content: '没登录' });
    writer.say({ id: 'im.send', content: '第一句' });
    await reader.hears('im.receive', { type: 1, content: '第一句', anchor: 0 });
    backend.services.rooms.mute(room, one.user);
    await writer.hears('im.ban', { userid: one.user.id });
    writer.say({ id: 'im.send', content: '被禁言' });
    // Frames of one connection arrive in order, so the answer to this one shows that the muted
    // line before it has been received. Unmuting sooner could let that line through.
    writer.say({ id: 'im.health' });
    await writer.hears('im.health');
    backend.services.rooms.unmute(room, one.user);
    writer.say({ id: 'im.send', content: '第二句' });
    await reader.hears('im.receive', { content: '第二句' });
    expect(reader.lines()).toEqual(['第一句', '第二句']);
    expect(writer.lines()).toEqual([]);

    // Exactly the price of one gift 4.
    one.user.purse.correct('gold', 5, 0);
    const before = userGrade(one.user);
    // The grade rises unannounced here; the gift that follows makes the room hear of it, as an
    // im.join with the new grade.
    one.user.userExp += 1_000_000;
    await ask('POST', 'user/reward', { giftId: '4', count: '1', roomId: '100002' }, one.token);
    expect(userGrade(one.user)).toBeGreaterThan(before);
    await reader.hears('im.join', { userid: one.user.id, userGrade: userGrade(one.user) });
    // Unlike a chat line, a gift is shown to its giver as well, and to guests.
    for (const each of [writer, reader, guest]) await each.hears('im.receive', { type: 2 });
    writer.say({ id: 'im.disconnect' });
    await reader.hears('im.leave');
  });

  it('answers each sign of life with another time', async () => {
    const viewer = await enter('100003');
    // Sent in one go, these could well be answered within the same millisecond; the times must
    // differ all the same.
    for (let i = 0; i < 5; i++) viewer.say({ id: 'im.health' });
    const times = () => viewer.heard.filter((frame) => frame.id === 'im.health').map((frame) => frame.time);
    await expect.poll(() => new Set(times()).size).toBe(5);
  });
});

describe('switches', () => {
  it('fail, delay and reorder the next answers of a path', async () => {
    // With next=1 a single answer is spoiled, and the request after it succeeds again.
    await ask('GET', 'switch/spoil?path=live/list&next=1&status=500&message=x');
    expect((await ask('GET', 'live/list')).status).toBe(500);
    expect((await ask('GET', 'live/list')).status).toBe(200);

    await ask('GET', 'switch/reverse?path=search/total&next=2');
    const order: string[] = [];
    const search = (key: string) => ask('GET', `search/total?key=${key}`).then(() => order.push(key));
    const first = search('a');
    // Gives 'a' time to reach the server first. Both requests sent at once could arrive in either
    // order, and the reversal would prove nothing.
    await new Promise((resolve) => setTimeout(resolve, 50));
    await Promise.all([first, search('b')]);
    expect(order).toEqual(['b', 'a']);
  });

  it('are out of reach through a proxy', async () => {
    // The request does come from this machine; the header alone is enough for refusal.
    const response = await fetch(`${backend.origin}/switch/reset`, {
      headers: { 'x-forwarded-for': '10.0.0.8' },
    });
    expect(response.status).toBe(403);
  });
});

it('hangs up on a handshake whose address it cannot read', async () => {
  const { port } = new URL(backend.origin);
  // A bare socket, since the path has to go out exactly as written: the % is followed by no digits
  // and cannot be decoded.
  const socket = connect(Number(port), '127.0.0.1');
  socket.write('GET /% HTTP/1.1\r\nHost: a\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n');
  const answer = vi.fn();
  socket.on('data', answer);
  // Waiting for the close checks that the server ends the connection, and by then its answer has
  // been collected.
  await once(socket, 'close');
  expect(String(answer.mock.calls[0])).toMatch('HTTP/1.1 400 ');
});
