// Two people write to each other as fast as the phones can, while one of them reloads the app, loses the network
// and closes the app in the middle of sending. Runs from the sources, whose parts a benchmark can use by themselves.
import type { BrowserContext, Page } from 'playwright-core';
import type { PrivateMessage } from '../../app/model/private_message';
import type { ChatSession } from '../../app/pages/message/chat/chat_session';
import { signIn } from '../people';
import { openBrowser, phone } from '../phone';
import { startServers } from '../servers';

type App = typeof globalThis & { chat: ChatSession; written: number };

export const name = '10,000 private messages around reloads, cuts and a closed app';

const MESSAGES_EACH = 5000;
const INCIDENTS = 9;
/** Milliseconds by which a chat of 10,000 messages may open later than an empty one. */
const SLOWER_AT_MOST = 200;

interface Person {
  id: string;
  context: BrowserContext;
}

export async function run(): Promise<{ isGood: boolean; text: string }> {
  const { port, backend, host } = await startServers({ fromSources: true });
  const address = `http://localhost:${port}`;
  const browser = await openBrowser();
  const person = async (number: string): Promise<Person> => {
    const context = await browser.newContext({ ...phone, baseURL: address });
    await context.addInitScript('globalThis.__name = (named) => named');
    const page = await context.newPage();
    await page.goto('/');
    const id = await signIn(page, address, number);
    await page.close();
    return { id, context };
  };
  try {
    const [steady, unlucky] = [await person('13711110001'), await person('13711110002')];
    const start = Date.now();
    const chats = [await openChat(steady, unlucky), await openChat(unlucky, steady)] as const;
    const [one, two] = await Promise.all([
      write(chats[0], async (page) => page),
      write(chats[1], (page, incident) => suffer(page, incident, unlucky, steady)),
    ]);
    const seconds = Math.round((Date.now() - start) / 1000);
    const faults = [
      ...check(await read(steady, unlucky, one.page), two.sentAgain),
      ...check(await read(unlucky, steady, two.page), one.sentAgain),
    ];
    const slower = (await openingTime(two.page, steady.id)) - (await openingTime(two.page, 'nobody'));
    if (slower > SLOWER_AT_MOST) faults.push(`the long chat opens ${slower} ms later than an empty one`);
    const again = one.sentAgain.length + two.sentAgain.length;
    return {
      isGood: faults.length === 0,
      text: `${faults.join('; ') || 'none lost, doubled, out of order or under a wrong name'}; ${seconds} s, ${again} sent again by hand, opened ${slower} ms later than an empty chat`,
    };
  } finally {
    await browser.close();
    await Promise.all([backend.stop(), host.stop()]);
  }
}

async function openChat({ context }: Person, partner: Person, openPage?: Page): Promise<Page> {
  const page = openPage ?? (await context.newPage());
  await page.goto('/');
  await page.evaluate(async (userId) => {
    // By a name that the compiler doesn't look up, since only the page can load them.
    const load = (path: string) => import(path);
    const { messaging } = (await load(
      '/pages/message/messenger.ts',
    )) as typeof import('../../app/pages/message/messenger');
    const { chatSession } = (await load(
      '/pages/message/chat/chat_session.ts',
    )) as typeof import('../../app/pages/message/chat/chat_session');
    const { PrivateMessage } = (await load(
      '/model/private_message.ts',
    )) as typeof import('../../app/model/private_message');
    const until = async (isSo: () => boolean) => {
      while (!isSo()) await new Promise((resolve) => setTimeout(resolve, 50));
    };
    await until(() => messaging.messenger !== null);
    const chat = chatSession({ partner: PrivateMessage.create({ userId, nickname: '对方' }) });
    chat.initState();
    await until(() => chat.isLoaded);
    Object.assign(globalThis, { chat, written: 0 });
  }, partner.id);
  return page;
}

/** Writes all numbers, from the one after the last that the phone remembers, with an incident now and then. */
async function write(page: Page, happen: (page: Page, incident: number) => Promise<Page>) {
  for (let incident = 1; incident <= INCIDENTS + 1; incident++) {
    const goal = Math.round((MESSAGES_EACH * incident) / (INCIDENTS + 1));
    await page.evaluate(startWriting, MESSAGES_EACH);
    await page.waitForFunction((number) => (globalThis as App).written >= number, goal, { timeout: 0 });
    if (incident <= INCIDENTS) page = await happen(page, incident);
  }
  return { page, sentAgain: await page.evaluate(sendFailedAgain) };
}

async function suffer(page: Page, incident: number, self: Person, partner: Person): Promise<Page> {
  if (incident % 3 === 0) {
    await self.context.setOffline(true);
    await page.waitForTimeout(2000);
    await self.context.setOffline(false);
    return page;
  }
  if (incident % 3 === 1) return openChat(self, partner, page);
  await page.close();
  return openChat(self, partner);
}

async function startWriting(all: number): Promise<void> {
  const app = globalThis as App;
  const { chat } = app;
  if (app.written > 0) return;
  const lastWritten = () =>
    Math.max(0, ...chat.messages.filter((message) => chat.isOwn(message)).map(({ body }) => Number(body)));
  while (lastWritten() === 0 && chat.hasOlder) await chat.loadOlder();
  app.written = lastWritten();
  const go = async () => {
    while (app.written < all) {
      const sent = chat.sendText(String(app.written + 1));
      app.written += 1;
      if (app.written % 20 === 0) await sent;
      // Whoever sees that nothing goes out doesn't write on for long.
      if (chat.messages.at(-1)?.isChat === 4) await new Promise((resolve) => setTimeout(resolve, 100));
    }
  };
  void go();
}

/** As a patient user does, until nothing is marked as failed any more. Gives the numbers. */
async function sendFailedAgain(): Promise<number[]> {
  const { chat } = globalThis as App;
  while (chat.hasOlder) await chat.loadOlder();
  const failed = new Set<PrivateMessage>();
  for (;;) {
    const open = chat.messages.filter((message) => message.isChat !== null && !failed.has(message));
    if (open.length === 0) break;
    for (const message of open) {
      if (message.isChat !== 4) continue;
      failed.add(message);
      chat.resend(message);
    }
    await new Promise((resolve) => setTimeout(resolve, 500));
  }
  for (const message of failed) if (message.isChat === 5) await chat.delete(message);
  return [...failed].map(({ body }) => Number(body));
}

/** After a new start, what the partner wrote and what the user did. */
async function read(self: Person, partner: Person, page: Page) {
  await page.waitForTimeout(3000);
  await openChat(self, partner, page);
  return page.evaluate(async () => {
    const { chat } = globalThis as App;
    while (chat.hasOlder) await chat.loadOlder();
    return chat.messages.map((message) => ({
      number: Number(message.body),
      isOwn: chat.isOwn(message),
      time: message.time,
    }));
  });
}

function openingTime(page: Page, userId: string): Promise<number> {
  return page.evaluate(async (partner) => {
    const load = (path: string) => import(path);
    const { ChatSession } = (await load(
      '/pages/message/chat/chat_session.ts',
    )) as typeof import('../../app/pages/message/chat/chat_session');
    const { PrivateMessage } = (await load(
      '/model/private_message.ts',
    )) as typeof import('../../app/model/private_message');
    const start = performance.now();
    const chat = new ChatSession({ partner: PrivateMessage.create({ userId: partner }) });
    chat.initState();
    while (!chat.isLoaded) await new Promise((resolve) => setTimeout(resolve));
    const time = Math.round(performance.now() - start);
    chat.dispose();
    return time;
  }, userId);
}

function check(messages: Awaited<ReturnType<typeof read>>, sentAgain: number[]): string[] {
  const heard = messages.filter(({ isOwn }) => !isOwn).map(({ number }) => number);
  const own = messages.filter(({ isOwn }) => isOwn).map(({ number }) => number);
  const inTime = heard.filter((number) => !sentAgain.includes(number));
  const faults: [boolean, string][] = [
    [new Set(heard).size < MESSAGES_EACH, `${MESSAGES_EACH - new Set(heard).size} lost`],
    [heard.length > new Set(heard).size, `${heard.length - new Set(heard).size} doubled`],
    [inTime.some((number, index) => number < inTime[index - 1]!), 'out of order'],
    [new Set(own).size !== MESSAGES_EACH || own.length !== MESSAGES_EACH, `${own.length} own ones`],
  ];
  return faults.filter(([isFault]) => isFault).map(([, text]) => text);
}
