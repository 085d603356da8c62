// The private-message service: one socket a signed-in user, whose token travels as the subprotocol.
import type { FastifyInstance } from 'fastify';
import type { WebSocket } from 'ws';
import { unixNow } from '../refusal';
import type { Member } from '../world/members';
import type { World } from '../world/world';

const MEGABYTE = 1024 * 1024;
const limits = { image: { size: 10 * MEGABYTE }, video: { size: 100 * MEGABYTE } };

/** A message as it travels; `type` names its kind. */
export interface Notice {
  type: number;
  userId: string;
  nickname: string;
  face: string;
  body: string;
}

export class MessageService {
  readonly #sockets = new Map<string, Set<WebSocket>>();
  #lastTime = 0;
  #lastMessage = 0;

  constructor(private readonly world: World) {}

  routes(server: FastifyInstance) {
    server.get('/im', { websocket: true }, (socket, request) => {
      const member = this.world.members.byToken(request.headers['sec-websocket-protocol'] ?? '');
      if (member && !member.frozen) this.#connect(member, socket);
      else socket.close(4001, 'not signed in');
    });
  }

  /** To every phone on which the member has the app open. */
  notify(member: Member, notice: Notice) {
    const msgId = `${Date.now()}${this.#lastMessage++}`;
    this.#send(member, {
      id: 'im.receive',
      msgId,
      roomId: '',
      sex: 0,
      userLevel: 1,
      time: unixNow(),
      ...notice,
    });
  }

  close() {
    for (const sockets of this.#sockets.values()) for (const socket of sockets) socket.terminate();
  }

  #connect(member: Member, socket: WebSocket) {
    const own = this.#sockets.get(member.id) ?? new Set();
    this.#sockets.set(member.id, own.add(socket));
    socket.on('close', () => own.delete(socket));
    socket.on('error', () => socket.terminate());
    socket.on('message', (data) => {
      const answer = this.#answer(nameOf(data.toString()));
      if (answer) socket.send(JSON.stringify(answer));
    });
    socket.send(JSON.stringify({ id: 'im.connect', body: JSON.stringify(limits) }));
  }

  #answer(id: string) {
    switch (id) {
      case 'im.health':
        this.#lastTime = Math.max(Date.now(), this.#lastTime + 1);
        return { id, time: this.#lastTime };
      case 'im.unread.single':
      case 'im.unread.many':
      case 'im.history.single':
      case 'im.history.many':
        return { id, list: [] };
      default:
        return undefined;
    }
  }

  #send(member: Member, frame: object) {
    for (const socket of this.#sockets.get(member.id) ?? []) socket.send(JSON.stringify(frame));
  }
}

function nameOf(text: string): string {
  try {
    return String(JSON.parse(text)?.id);
  } catch {
    return '';
  }
}
