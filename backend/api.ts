// The frame in which every endpoint stands.
//
// To add a family of endpoints: make backend/api/<family>.ts with
//
//   export function shopRoutes(api: Api) {
//     api.get('shop', () => [...]);                       // anyone may ask
//     api.post('shop/exchange', ({ fields, member }) => { // `member()` refuses the signed-out
//       const buyer = member();
//       const id = fields.int('id');
//       if (buyer.silver < 10) throw new Refusal('积分不足');
//     });
//   }
//
// and name it in the list of backend/server.ts. What a handler returns is sent as JSON with status 200;
// nothing returned is sent as "ok". A text is sent as a JSON text, so `jsonText(value)` gives the answers
// that clients decode twice.
import type { FastifyInstance, FastifyRequest, HTTPMethods } from 'fastify';
import { Answers } from './answers';
import { insistOnHeaders } from './liberties';
import { Refusal } from './refusal';
import type { Switches } from './switches';
import type { RoomChat } from './sockets/room';
import type { MessageService } from './sockets/message';
import type { Member } from './world/members';
import type { Streams } from './streams';
import type { Studio } from './studio';
import type { PushService } from './vendor/push';
import type { Tv } from './vendor/tv';
import type { Wechat } from './vendor/wechat';
import type { World } from './world/world';

export { unixNow } from './clock';
export { Refusal } from './refusal';

/** The named values of a request, from its address and its body, checked as they are read. */
export class Fields {
  readonly #values: Record<string, unknown>;
  repeatsLastPage = false;

  constructor(...sources: unknown[]) {
    this.#values = Object.assign({}, ...sources.filter((source) => typeof source === 'object'));
  }

  has(name: string) {
    return this.text(name, '') !== '';
  }

  text(name: string, fallback?: string): string {
    const value = this.#values[name] ?? fallback;
    if (typeof value === 'string') return value;
    if (typeof value === 'number' || typeof value === 'boolean') return String(value);
    throw new Refusal('参数错误！');
  }

  int(name: string, fallback?: number): number {
    const text = this.text(name, fallback?.toString());
    const value = text === '' && fallback !== undefined ? fallback : Number(text);
    if (text.trim() === '' && fallback === undefined) throw new Refusal('参数错误！');
    if (!Number.isSafeInteger(value)) throw new Refusal('参数错误！');
    return value;
  }

  truth(name: string, fallback?: boolean): boolean {
    const text = this.text(name, fallback?.toString());
    if (text === 'true' || text === '1') return true;
    if (text === 'false' || text === '0') return false;
    throw new Refusal('参数错误！');
  }

  /** The page of a list that the request asks for, by "page" (from 1) and "num", of which it gets `most`. */
  page<T>(list: readonly T[], size = 10, most = 100): T[] {
    const num = Math.min(Math.max(this.int('num', size), 1), most);
    const last = Math.max(Math.ceil(list.length / num), 1);
    const page = Math.max(this.int('page', 1), 1);
    const start = ((this.repeatsLastPage ? Math.min(page, last) : page) - 1) * num;
    return list.slice(start, start + num);
  }
}

export interface Call {
  fields: Fields;
  request: FastifyRequest;
  /** Who the token belongs to; null when signed out. */
  viewer: Member | null;
  /** Records as the viewer sees them. */
  answers: Answers;
  /** The signed-in member; refuses the request (401) when there is none. */
  member: () => Member;
}

type Handler = (call: Call) => unknown;

export interface Services {
  world: World;
  switches: Switches;
  rooms: RoomChat;
  messages: MessageService;
  studio: Studio;
  push: PushService;
  wechat: Wechat;
  tv: Tv;
  /** Absent where no pictures need to move, as in most tests. */
  streams?: Streams;
}

export class Api {
  readonly world: World;
  readonly rooms: RoomChat;
  readonly messages: MessageService;
  readonly studio: Studio;
  readonly wechat: Wechat;
  readonly streams?: Streams;
  readonly switches: Switches;

  constructor(
    readonly server: FastifyInstance,
    services: Services,
  ) {
    this.world = services.world;
    this.switches = services.switches;
    this.rooms = services.rooms;
    this.messages = services.messages;
    this.studio = services.studio;
    this.wechat = services.wechat;
    this.streams = services.streams;
  }

  get(path: string, handler: Handler) {
    this.#route('GET', path, handler);
  }
  post(path: string, handler: Handler) {
    this.#route('POST', path, handler);
  }
  put(path: string, handler: Handler) {
    this.#route('PUT', path, handler);
  }
  delete(path: string, handler: Handler) {
    this.#route('DELETE', path, handler);
  }

  #route(method: HTTPMethods, path: string, handler: Handler) {
    this.server.route({
      method,
      url: `/${path}`,
      preHandler: (request) => this.switches.interfere(request),
      handler: async (request, reply) => {
        const viewer = this.#viewer(request);
        const member = () => {
          if (!viewer) throw new Refusal('请先登录', 401);
          return viewer;
        };
        const { liberties } = this.switches;
        const fields = new Fields(request.query, request.body);
        fields.repeatsLastPage = liberties.has('lists');
        const answers = new Answers(this.world, viewer, (roomId) => this.rooms.present(roomId));
        const answer = await handler({ fields, request, viewer, member, answers });
        const { type, body } = liberties.answer(method, answer);
        return reply.type(type).send(body);
      },
    });
  }

  #viewer(request: FastifyRequest): Member | null {
    const member = this.world.members.byToken(request.headers.authorization ?? '');
    if (this.switches.liberties.has('strict')) insistOnHeaders(request, member);
    // Public lists answer the holder of a dead token too, as somebody signed out.
    if (member?.frozen) throw new Refusal('账号已被冻结', 423);
    return member;
  }
}

/** An answer that clients decode twice: JSON text inside a JSON text. */
export const jsonText = (value: unknown) => JSON.stringify(value);
