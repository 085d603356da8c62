// The request manager against a real server: what each kind of answer means to the caller and to the session.
import { once } from 'node:events';
import { type IncomingMessage, type ServerResponse, createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { OnRefreshLoginStatusEvent } from '../eventbus/events';
import { UserInfo } from '../model/user_info';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { network } from '../platform/network';
import { serviceTime } from '../platform/service_time';
import { SpUtil } from '../platform/sp_util';
import { NETWORK_ERROR, SERVER_ERROR, UNREADABLE } from '../platform/transport';
import { DioManager } from './dio_manager';
import { signedIn } from './signed_in';

vi.mock('../platform/debug_log');
vi.mock('../platform/network');

const JSON_TYPE = 'application/json; charset=utf-8';
const FROZEN = '您的账号已被冻结，请联系工作人员进行解封';

interface Received {
  line: string;
  headers: IncomingMessage['headers'];
  body: string;
}

let received: Received[];
let respond: (response: ServerResponse, line: string) => void;
const server = createServer(async (request, response) => {
  let body = '';
  for await (const part of request) body += String(part);
  const line = `${request.method} ${request.url}`;
  received.push({ line, headers: request.headers, body });
  respond(response, line);
});
let address: string;
const fetchOf = globalThis.fetch;

beforeAll(async () => {
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // The app's own addresses are relative, which only a page can resolve.
  vi.stubGlobal('fetch', (url: string, init: RequestInit) => fetchOf(new URL(url, address), init));
  await SpUtil.getInstance();
});
afterAll(() => void server.close());

const loginEvents: OnRefreshLoginStatusEvent[] = [];
HotEventBusUtils.on(OnRefreshLoginStatusEvent, (event) => loginEvents.push(event));

beforeEach(() => {
  received = [];
  loginEvents.length = 0;
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann' }));
});

const answer = (status: number, body: string, type = JSON_TYPE) => {
  respond = (response) => response.writeHead(status, { 'content-type': type }).end(body);
};

/** What a request is told, and what else it led to. */
async function outcomeOf(method: 'get' | 'postMap') {
  const answer = await DioManager.getInstance()[method]('/api/x');
  const told = answer.ok ? answer : { ok: false, message: answer.message, isLost: answer.isLost === true };
  return { ...told, events: loginEvents.length, user: signedIn.id };
}

const succeeds = (value: unknown) => ({ ok: true, value, events: 0, user: 'ann' });
const refuses = (message: string) => ({ ok: false, message, isLost: false, events: 0, user: 'ann' });
/** Nobody knows whether it was done. */
const leavesOpen = (message: string) => ({ ...refuses(message), isLost: true });

test.each([
  ['an object', 200, '{ "a": [1, "二"] }', succeeds({ a: [1, '二'] })],
  ['a text', 200, '"{\\"a\\":1}"', succeeds('{"a":1}')],
  ['a record with a code of its own', 200, '{"code":"503"}', succeeds({ code: '503' })],
  ['null', 200, 'null', succeeds(null)],
  ['nothing', 200, '', succeeds('')],
  ['cut-off JSON', 200, '{"a":', leavesOpen(UNREADABLE)],
  ['a gateway’s fault', 200, '{"code":503,"msg":"服务繁忙"}', leavesOpen(UNREADABLE)],
  ['400', 400, '{"message":"余额不足"}', refuses('余额不足')],
  ['400 without a reason', 400, '<html>', refuses('')],
  ['400 with a reason for developers', 400, '{"message":"SocketException: reset"}', refuses('')],
  ['401', 401, '', { ...refuses('请先登录'), events: 1 }],
  ['420', 420, '', refuses('')],
  ['423', 423, '', { ...refuses(FROZEN), events: 1, user: '' }],
  ['404', 404, '{"message":"no"}', refuses('Http status error [404]')],
  ['500', 500, '', leavesOpen('Http status error [500]')],
  ['502', 502, '', leavesOpen(SERVER_ERROR)],
  ['503', 503, '', leavesOpen(SERVER_ERROR)],
  ['504', 504, '<html>', leavesOpen('Http status error [504]')],
])('%s', async (_, status, body, expected) => {
  answer(status, body);
  expect(await outcomeOf('get')).toEqual(expected);
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann' }));
  loginEvents.length = 0;
  expect(await outcomeOf('postMap')).toEqual(expected);
});

test.each([
  [201, '{"code":"01009"}', '手机号不存在！', false],
  [201, '{"code":"99999"}', '', true],
  [201, 'created', '', true],
  [204, '', '', true],
  [304, '', '', true],
])(
  '%i with "%s" is no success: GET names the reason by its code, others have one text',
  async (status, body, message, isLost) => {
    answer(status, body);
    expect(await outcomeOf('get')).toEqual({ ...refuses(message), isLost });
    expect(await outcomeOf('postMap')).toEqual({ ...refuses('请求失败，请重试！'), isLost });
  },
);

test('only what the host couldn’t hand on is surely not done', async () => {
  respond = (response) => response.writeHead(503, { 'x-not-reached': 'true' }).end();
  expect(await outcomeOf('postMap')).toEqual(refuses(SERVER_ERROR));
});

test('a text may come as it is, but no web page: that is of what stands before the backend', async () => {
  answer(200, '<p>第一行</p>\n"二"', 'text/plain');
  expect(await outcomeOf('get')).toEqual(succeeds('<p>第一行</p>\n"二"'));
  answer(200, '\n<!DOCTYPE html><title>维护中</title>', 'text/html');
  vi.mocked(network.awaitReturn).mockClear();
  expect(await outcomeOf('get')).toEqual(leavesOpen(UNREADABLE));
  expect(network.awaitReturn).toHaveBeenCalled();
});

test('without a server, or when the connection breaks, the network is to blame', async () => {
  respond = (response) => response.destroy();
  expect(await outcomeOf('get')).toEqual(leavesOpen(NETWORK_ERROR));
  const nowhere = await DioManager.getInstance().get('http://127.0.0.1:1/');
  expect(nowhere).toMatchObject({ ok: false, message: NETWORK_ERROR });
});

test('what a cache has kept says nothing of the time', async () => {
  respond = (response) =>
    response
      .writeHead(200, { date: new Date(0).toUTCString(), age: '600', 'content-type': JSON_TYPE })
      .end('1');
  expect(await outcomeOf('get')).toEqual(succeeds(1));
  expect(Math.abs(serviceTime.present() - Date.now())).toBeLessThan(5000);
});

test('what is sent', async () => {
  answer(200, 'null');
  const manager = DioManager.getInstance();
  await manager.get('/api/dict?key=ios', { name: '足球 &', off: false, absent: null, missing: undefined });
  await manager.postMap('/api/a', {});
  await manager.put('/api/a', {});
  await manager.delete('/api/a', { ids: [1] });

  expect(received.map(({ line, body }) => [line, body])).toEqual([
    ['GET /api/dict?key=ios&name=%E8%B6%B3%E7%90%83+%26&off=false', ''],
    ['POST /api/a', '{}'],
    ['PUT /api/a', ''],
    ['DELETE /api/a', '{"ids":[1]}'],
  ]);
  for (const { headers } of received) {
    expect(headers).toMatchObject({ authorization: 'token-ann', 'x-client-platform': 'Android' });
  }
  // Each change has an id of its own, by which its repetition is known.
  const tries = received.map(({ headers }) => headers['x-client-try']);
  expect([tries[0], new Set(tries).size]).toEqual([undefined, 4]);
});

test.each([401, 423])('a late %i for who has signed out leaves the next user in', async (status) => {
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  const arrived = new Promise<void>((resolve) => {
    respond = async (response) => {
      resolve();
      await held;
      response.writeHead(status).end();
    };
  });
  const outcome = outcomeOf('get');
  await arrived;
  signedIn.save(UserInfo.create({ id: 'bob', token: 'token-bob' }));
  release();
  expect(await outcome).toMatchObject({ ok: false, events: 0, user: 'bob' });
  expect(signedIn.token).toBe('token-bob');
});

test('signing out tells the backend with the old token, once it can be reached; its refusal means nothing', async () => {
  const manager = DioManager.getInstance();
  vi.mocked(network.awaitReturn).mockClear();
  respond = (response) => response.destroy();
  manager.signOut();
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann-2' }));
  await vi.waitFor(() => expect(network.awaitReturn).toHaveBeenCalledTimes(1));
  answer(503, '');
  manager.tellEndedSessions();
  await vi.waitFor(() => expect(network.awaitReturn).toHaveBeenCalledTimes(2));
  answer(423, '');
  manager.tellEndedSessions();
  await vi.waitFor(() => expect(SpUtil.getStringList('endedSessions')).toEqual([]));
  manager.tellEndedSessions();
  const sent = ['GET /api/user/logout', 'token-ann'];
  expect(received.map(({ line, headers }) => [line, headers.authorization])).toEqual([sent, sent, sent]);
  expect([loginEvents, signedIn.id]).toEqual([[], 'ann']);
});

test('what anybody may read comes also to who holds a token that has expired', async () => {
  respond = (response) => {
    const isGuest = received.at(-1)?.headers.authorization === '';
    response.writeHead(isGuest ? 200 : 401, { 'content-type': JSON_TYPE }).end('[1]');
  };
  expect(await outcomeOf('get')).toEqual({ ...succeeds([1]), events: 1 });
  expect(await outcomeOf('postMap')).toMatchObject({ ok: false, events: 2 });
});

test('a session that is refused by mistake goes on, and what was asked is asked again', async () => {
  let refusals = 0;
  respond = (response) =>
    response.writeHead(refusals++ < 3 ? 401 : 200, { 'content-type': JSON_TYPE }).end('[1]');
  expect(await outcomeOf('postMap')).toEqual(succeeds([1]));
});

test('who has signed in anew meanwhile isn’t taken for the session that is over, and asks nothing again for it', async () => {
  respond = (response) => {
    const isNew = received.at(-1)?.headers.authorization === 'token-ann-2';
    response.writeHead(isNew ? 200 : 401, { 'content-type': JSON_TYPE }).end('[1]');
  };
  const before = outcomeOf('postMap');
  await vi.waitFor(() => expect(received).toHaveLength(1));
  signedIn.save(UserInfo.create({ id: 'ann', token: 'token-ann-2' }));
  expect(await outcomeOf('postMap')).toEqual(succeeds([1]));
  expect(await before).toMatchObject({ ok: false, events: 0 });
  expect(received).toHaveLength(2);
});

test('a session that has expired isn’t ended by reading the configuration: its user may be on the air', async () => {
  answer(401, '');
  await DioManager.getInstance().get('/api/config');
  expect([loginEvents, signedIn.id]).toEqual([[], 'ann']);
});

test('what a guest only reads opens no sign-in page: it was asked for by who has just signed out', async () => {
  answer(401, '');
  signedIn.forget();
  expect(await outcomeOf('get')).toMatchObject({ ok: false, events: 0 });
  expect(await outcomeOf('postMap')).toMatchObject({ ok: false, events: 1 });
});
