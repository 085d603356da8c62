// Two phones talk by the real service while one is restarted, cut off and ended in the middle of sending.
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startTestBackend } from '../../../backend/client_for_test';
import type { PrivateMessage } from '../../model/private_message';
import type { Database } from '../../platform/database';
import { openMemoryDatabase } from '../../platform/memory_database_for_test';
import { schema } from './engine/message_tables';

const ROUNDS = 6;
const IN_A_ROUND = 40;
/** On a busy machine, in ms of its own. */
const AT_MOST = 60_000;

const backend = startTestBackend();
const phones: Phone[] = [];
afterAll(() => phones.forEach((phone) => phone.end()));

// A millisecond passes whenever all that has arrived was read: so no answer is late because the machine is busy.
let turn: NodeJS.Immediate;
const pass = () => {
  vi.advanceTimersByTime(1);
  turn = setImmediate(pass);
};
beforeAll(() => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'],
  });
  pass();
});
afterAll(() => clearImmediate(turn));

type Account = Awaited<ReturnType<typeof backend.signIn>>;

/** The app on a phone, with modules of its own. What it stored outlives it. */
class Phone {
  private readonly sockets = new Set<WebSocket>();
  private app: Awaited<ReturnType<Phone['load']>> | undefined;

  constructor(
    private readonly account: Account,
    private readonly partner: Account,
    private readonly database: Database,
  ) {
    phones.push(this);
  }

  async start() {
    this.app = await this.load();
    await vi.waitFor(() => expect(this.chat.isLoaded).toBe(true), AT_MOST);
  }

  get chat() {
    if (!this.app) throw new Error('the app is closed');
    return this.app.chat;
  }

  /** At once, whatever it was doing: nothing more is stored or sent. */
  end() {
    for (const socket of this.sockets) socket.terminate();
    this.app?.end();
    this.app = undefined;
  }

  cutOff(isOffline: boolean) {
    this.app?.isOffline.mockReturnValue(isOffline);
    if (isOffline) for (const socket of this.sockets) socket.terminate();
  }

  /** What a patient user does until nothing is marked as failed any more. */
  async sendUntilAllArrived() {
    const open = () => this.chat.messages.filter(({ isChat }) => isChat !== null);
    const tried = new Set<PrivateMessage>();
    await vi.waitFor(
      () => {
        for (const message of open()) {
          if (message.isChat !== 4 || tried.has(message)) continue;
          tried.add(message);
          this.chat.resend(message);
        }
        expect(open().filter((message) => !tried.has(message))).toEqual([]);
      },
      { timeout: AT_MOST, interval: 100 },
    );
    for (const message of tried) if (message.isChat === 5) await this.chat.delete(message);
  }

  private async load() {
    const { sockets, account, partner } = this;
    let isOver = false;
    const database: Database = {
      query: (statement) => this.database.query(statement),
      transaction: (statements) => (isOver ? new Promise(() => {}) : this.database.transaction(statements)),
      close: () => {},
    };
    vi.stubGlobal(
      'WebSocket',
      class extends WebSocket {
        constructor(address: string, protocol: string) {
          super(address, protocol);
          sockets.add(this);
          this.on('error', () => {});
          this.on('close', () => sockets.delete(this));
        }
      },
    );
    const origin = backend.origin.replace('http', 'ws');
    vi.stubGlobal('location', { origin });
    vi.stubGlobal('window', new EventTarget());
    vi.resetModules();
    const [
      { Constant },
      { signedIn },
      { network },
      { SpUtil },
      { Messenger, messaging },
      { MessageStore },
      { chatSession },
    ] = await Promise.all([
      import('../../constant/constant'),
      import('../../http/signed_in'),
      import('../../platform/network'),
      import('../../platform/sp_util'),
      import('./messenger'),
      import('./engine/message_store'),
      import('./chat/chat_session'),
    ]);
    const { UserInfo } = await import('../../model/user_info');
    const { PrivateMessage } = await import('../../model/private_message');
    const { runInAction } = await import('mobx');
    const isOffline = vi.spyOn(network, 'isOffline').mockReturnValue(false);
    runInAction(() => (Constant.chatUrl = `${origin}/im`));
    await SpUtil.getInstance();
    signedIn.save(
      UserInfo.create({ id: account.user.id, username: account.user.username, token: account.token }),
    );
    const messenger = new Messenger(new MessageStore(database, account.user.id));
    await messenger.open(account.token);
    runInAction(() => (messaging.messenger = messenger));
    const { id: userId, username: nickname } = partner.user;
    const chat = chatSession({ partner: PrivateMessage.create({ userId, nickname }) });
    chat.initState();
    const end = () => {
      isOver = true;
      chat.dispose();
      messenger.close();
    };
    return { chat, isOffline, end };
  }
}

it('loses, doubles and mixes up nothing', { timeout: 90_000 }, async () => {
  const [one, two] = [await backend.signIn(0), await backend.signIn(1)];
  const unlucky = new Phone(one, two, await openMemoryDatabase(schema));
  const steady = new Phone(two, one, await openMemoryDatabase(schema));
  await unlucky.start();
  await steady.start();

  const said = { one: [] as string[], two: [] as string[] };
  for (let round = 0; round < ROUNDS; round++) {
    for (let i = 0; i < IN_A_ROUND; i++) {
      said.one.push(`一${round}.${i}`);
      said.two.push(`二${round}.${i}`);
      // The last ones of a round are on their way while it ends.
      const [mine, theirs] = [
        unlucky.chat.sendText(said.one.at(-1)!),
        steady.chat.sendText(said.two.at(-1)!),
      ];
      if (i < IN_A_ROUND - 3) await Promise.all([mine, theirs]);
    }
    if (round % 3 === 0) {
      unlucky.cutOff(true);
      said.one.push(`离线${round}`);
      await unlucky.chat.sendText(`离线${round}`);
      unlucky.cutOff(false);
    } else {
      if (round % 3 === 1) await unlucky.sendUntilAllArrived();
      unlucky.end();
      await unlucky.start();
    }
  }
  await unlucky.sendUntilAllArrived();
  await steady.sendUntilAllArrived();

  const heard = (phone: Phone, prefix: RegExp) =>
    phone.chat.messages.map(({ body }) => String(body)).filter((body) => prefix.test(body));
  for (const phone of [unlucky, steady]) while (phone.chat.hasOlder) await phone.chat.loadOlder();
  await vi.waitFor(() => expect(heard(steady, /^[一离]/).toSorted()).toEqual(said.one.toSorted()), AT_MOST);
  await vi.waitFor(() => expect(heard(unlucky, /^二/)).toEqual(said.two), AT_MOST);
  expect(heard(unlucky, /^[一离]/).toSorted()).toEqual(said.one.toSorted());

  // The same after both have started again, under the right names.
  for (const phone of [unlucky, steady]) {
    phone.end();
    await phone.start();
    while (phone.chat.hasOlder) await phone.chat.loadOlder();
    expect(heard(phone, /^[一离]/).toSorted()).toEqual(said.one.toSorted());
    expect(heard(phone, /^二/)).toEqual(said.two);
  }
  const [here, there] = [unlucky, steady].map(({ chat }) => chat.messages.map(({ body }) => body));
  expect(here).toEqual(there);
  const names = new Set(
    steady.chat.messages.map(
      (message) => `${steady.chat.isOwn(message)} ${String(message.body).startsWith('二')}`,
    ),
  );
  expect([...names].toSorted()).toEqual(['false false', 'true true']);
});
