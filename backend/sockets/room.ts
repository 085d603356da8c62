// The chat service of the live rooms: one socket an open room, JSON frames named by `id`.
//
// It never sends a line back to who wrote it (clients draw their own at once), but gift lines go to everyone.
// Lines of who isn't signed in, or is muted, are dropped.
import type { FastifyInstance } from 'fastify';
import type { WebSocket } from 'ws';
import type { Fields } from '../api';
import { unixNow } from '../clock';
import type { Liberties } from '../liberties';
import { Refusal } from '../refusal';
import type { Member } from '../world/members';
import type { GivenGift } from '../world/orders';
import { isOpen } from '../world/predictions';
import type { Room } from '../world/rooms';
import type { World } from '../world/world';
import { Crowd, drawGift, type Extra } from './crowd';
import { onFrames } from './frames';
import { type Frame, card, followerNews, giftNews, happenings, line } from './room_frames';
import { RoomPredictions } from './room_predictions';

/**
 * In milliseconds. A prediction whose staking ends at second 100 is due after second 120, so its
 * result comes at the first beat after that, up to five seconds late.
 */
const PREDICTION_BEAT = 5000;
/** Bytes: what a room in an uproar says in ten seconds. */
const MOST_UNREAD = 1_000_000;

/**
 * One socket in one room. The `uid` belongs to the connection and not to the member, so somebody
 * who opens a room twice has two of them.
 */
interface Connection {
  uid: string;
  socket: WebSocket;
  /**
   * Null until an "im.check" brings a token that finds a member, and null again after a later
   * check that fails.
   */
  member: Member | null;
  /** Takes part no more, as if the service had died. */
  silent: boolean;
}

/**
 * Exists from the first connection that enters until the last one leaves. Its crowd and its timer
 * must start and stop with it.
 */
interface OpenRoom {
  room: Room;
  connections: Connection[];
  crowd: Crowd;
  beat: NodeJS.Timeout;
}

export class RoomChat {
  readonly predictions: RoomPredictions;
  readonly #open = new Map<string, OpenRoom>();
  #nextUid = 1;
  /**
   * The last time given to any connection, shared by all rooms, so that no "im.health" answer
   * repeats one.
   */
  #lastTime = 0;
  /**
   * Read anew at each use, so a change takes effect in rooms that are already open. It also holds
   * back the beat of the predictions.
   */
  crowdTalks = true;
  /** Hears of each broadcast that begins. */
  tellBegun: (room: Room) => void = () => {};

  constructor(
    private readonly world: World,
    private readonly liberties: Liberties,
  ) {
    this.predictions = new RoomPredictions(world, (room, news) => this.#tellRoom(room.id, news));
  }

  /**
   * The room's id comes as the WebSocket subprotocol, as browsers can set no other header of their
   * own on a socket. An unknown id gets close code 4004, from the range left to applications.
   */
  routes(server: FastifyInstance) {
    server.get('/ws', { websocket: true }, (socket, request) => {
      const room = this.world.room(request.headers['sec-websocket-protocol'] ?? '');
      if (room) this.#enter(room, socket);
      else socket.close(4004, 'no such room');
    });
  }

  present(roomId: string) {
    return this.#open.get(roomId)?.connections.length ?? 0;
  }

  connections() {
    return Object.fromEntries([...this.#open].map(([id, { connections }]) => [id, connections.length]));
  }

  close() {
    // `#shut` deletes the entry being visited, which a Map allows while it is walked through.
    for (const open of this.#open.values()) {
      for (const { socket } of open.connections) socket.terminate();
      this.#shut(open);
    }
  }

  // Coming and going

  #enter(room: Room, socket: WebSocket) {
    const open = this.#open.get(room.id) ?? this.#openUp(room);
    const connection: Connection = { uid: `c${this.#nextUid++}`, socket, member: null, silent: false };
    open.connections.push(connection);
    // A silent connection is cut in both directions: its frames end here, and `#tellRoom` passes
    // it over. The socket itself stays open, and still counts in `present`.
    onFrames(socket, (frame) => {
      if (!connection.silent) this.#receive(open, connection, frame);
    });
    socket.on('close', () => this.#leave(open, connection));
    this.#tell(connection, { id: 'im.connect', uid: connection.uid });
    // The newcomer has its own uid from "im.connect" by now, so only the others hear of it here.
    this.#tellRoom(room.id, { id: 'im.new', uid: connection.uid }, connection);
  }

  #openUp(room: Room): OpenRoom {
    const crowd = new Crowd(this.world, room, this.#voiceOf(room), () => this.crowdTalks);
    const beat = setInterval(() => this.crowdTalks && this.predictions.goOn(room), PREDICTION_BEAT);
    const open = { room, connections: [], crowd, beat };
    // The room must be in the map before the crowd starts, as all that the crowd says goes through
    // `#tellRoom`, which drops frames for rooms it doesn't find there.
    this.#open.set(room.id, open);
    crowd.start();
    return open;
  }

  #leave(open: OpenRoom, connection: Connection) {
    const place = open.connections.indexOf(connection);
    // Somebody who has already left must not be taken out again: `splice` with -1 would remove the
    // last connection, which is another's.
    if (place < 0) return;
    open.connections.splice(place, 1);
    if (open.connections.length === 0) this.#shut(open);
    else this.#tellRoom(open.room.id, { id: 'im.leave', uid: connection.uid });
  }

  #shut(open: OpenRoom) {
    open.crowd.stop();
    // Without this the timer would hold on to the room and go on opening predictions with nobody
    // there.
    clearInterval(open.beat);
    this.#open.delete(open.room.id);
  }

  // What clients say

  #receive(open: OpenRoom, from: Connection, frame: Fields) {
    switch (frame.text('id')) {
      case 'im.check': {
        const member = this.world.members.byToken(frame.text('token', ''));
        // A frozen account counts as not signed in and gets the answer 0, just as an unknown token
        // does.
        from.member = member?.frozen ? null : member;
        // The blank behind the key is part of the protocol.
        this.#tell(from, { id: 'im.check', 'content ': from.member ? 1 : 0 });
        if (!from.member) break;
        from.member.watchedRooms.set(open.room.id, unixNow());
        // Goes to the whole room, the sender included, and after the answer to its check.
        this.#tellRoom(open.room.id, { id: 'im.join', ...card(from.uid, from.member) });
        break;
      }
      case 'im.user.list': {
        const extras = open.crowd.extras.map(({ uid, member }) => card(uid, member));
        // Who isn't signed in is listed with a bare uid. The one who asks is in the list too.
        const others = open.connections.map(({ uid, member }) => (member ? card(uid, member) : { uid }));
        this.#tell(from, { id: 'im.user.list', data: [...extras, ...others] });
        // By now it is known who came.
        this.#countViewer(open.room, from);
        break;
      }
      case 'im.health':
        // Strictly rising even if the clock stands still or goes back: two requests in millisecond
        // 1000 get 1000 and 1001.
        this.#lastTime = Math.max(Date.now(), this.#lastTime + 1);
        this.#tell(from, { id: 'im.health', time: this.#lastTime });
        break;
      case 'im.send':
        this.#say(open.room, from, frame.text('content'));
        break;
      case 'im.disconnect':
        from.socket.close();
        break;
    }
  }

  #say(room: Room, from: Connection, content: string) {
    const { member } = from;
    // `frozen` is looked at for each line and not just at sign-in, so freezing an account silences
    // connections that are already open.
    if (!member || member.frozen || room.muted.has(member.id) || content.trim() === '') return;
    // A room has the id of its anchor, who may write even while the chat is closed to the others.
    // A mute of that id, checked above, still holds.
    const isAnchor = member.id === room.id;
    if (!room.chatOpen && !isAnchor) return;
    // Longer lines are cut to 200 UTF-16 units without a word to the sender.
    this.#tellLine(room, line(from.uid, content.slice(0, 200), isAnchor), from);
  }

  /**
   * The way of lines that count as comments of the broadcast, from members and simulated viewers
   * alike. Outside a broadcast the line goes out uncounted.
   */
  #tellLine(room: Room, frame: Frame, except?: Connection) {
    const broadcast = this.world.broadcasts.current(room.id);
    if (broadcast) broadcast.comments += 1;
    this.#tellRoom(room.id, frame, except);
  }

  // What happens in a room

  announceFollower(roomId: string, follower: Member) {
    this.world.broadcasts.current(roomId)?.followers.add(follower.id);
    this.#tellRoom(roomId, followerNews(follower));
  }

  announceGift(room: Room, giver: Member, gift: GivenGift) {
    // Compares the member objects themselves. If the giver has the room open twice, the gift
    // carries the uid of the older connection.
    const own = this.#open.get(room.id)?.connections.find((connection) => connection.member === giver);
    this.#tellGift(room, own?.uid ?? '', gift);
  }

  #tellGift(room: Room, uid: string, gift: GivenGift) {
    const { members } = this.world;
    // A gift raises its giver's level.
    if (uid) this.#tellRoom(room.id, { id: 'im.join', ...card(uid, members.get(gift.memberId)) });
    this.#tellRoom(room.id, giftNews(gift, members.get(room.id).username, uid));
  }

  mute(room: Room, user: Member) {
    // Only the key decides whether somebody may write; the time is just kept with it. This
    // concerns one member, while `chatOpen` concerns the whole room.
    room.muted.set(user.id, unixNow());
    this.#tellRoom(room.id, { id: 'im.ban', userid: user.id });
  }

  unmute(room: Room, user: Member) {
    room.muted.delete(user.id);
    this.#tellRoom(room.id, { id: 'im.unban', userid: user.id });
  }

  /** Live, end, ban, unban, pause, mute or unmute. */
  happen(room: Room, event: string) {
    const type = happenings[event];
    // Refused before anything changes, so the room stays as it was.
    if (!type) throw new Refusal('no such event');
    // After a pause it is the same broadcast.
    if (event === 'live' && !room.live) this.#begin(room);
    // Must follow the line above, which asks whether the room was live. A pause leaves `live`
    // true, so coming back only clears `paused` and announces type 8.
    if (event === 'live') room.paused = false;
    if (event === 'end') {
      Object.assign(room, { live: false, paused: false, endTime: unixNow() });
      this.world.broadcasts.end(room.id, unixNow());
    }
    if (event === 'pause') room.paused = true;
    if (event === 'ban' || event === 'unban') room.banned = event === 'ban';
    if (event === 'mute' || event === 'unmute') room.chatOpen = event === 'unmute';
    this.#tellRoom(room.id, { id: 'im.receive', type });
    // Clients take the ban itself for a line in the chat.
    if (event === 'ban' && room.live) this.happen(room, 'end');
  }

  /**
   * Only tells the clients and leaves the room's state alone, for a stream that ends while the
   * room is paused or not live.
   */
  announceEnd(room: Room) {
    this.#tellRoom(room.id, { id: 'im.receive', type: happenings.end });
  }

  #begin(room: Room) {
    Object.assign(room, { live: true, startTime: unixNow(), endTime: 0 });
    this.world.broadcasts.begin(room.id, unixNow());
    this.tellBegun(room);
    const open = this.#open.get(room.id);
    // Those already here came before there was a broadcast to count them in, so this has to follow
    // `begin`.
    for (const present of [...(open?.connections ?? []), ...(open?.crowd.extras ?? [])]) {
      this.#countViewer(room, present);
    }
  }

  #countViewer(room: Room, { uid, member }: Pick<Connection, 'uid' | 'member'>) {
    // The anchor is no viewer of their own room. Two connections of one member add the same id,
    // while two strangers add a uid each.
    if (member?.id !== room.id) this.world.broadcasts.current(room.id)?.viewers.add(member?.id ?? uid);
  }

  // The simulated viewers, and trouble for tests

  #voiceOf(room: Room) {
    // What the crowd may do to the room. It takes the same paths as real members, so its lines,
    // visits and gifts count in the broadcast too.
    return {
      talk: ({ uid }: Extra, content: string) => {
        if (room.chatOpen) this.#tellLine(room, line(uid, content, false));
      },
      come: ({ uid, member }: Extra) => {
        this.#countViewer(room, { uid, member });
        this.#tellRoom(room.id, { id: 'im.new', uid });
        this.#tellRoom(room.id, { id: 'im.join', ...card(uid, member) });
      },
      leave: ({ uid }: Extra) => this.#tellRoom(room.id, { id: 'im.leave', uid }),
      give: ({ uid, member }: Extra) => {
        const { kind, count } = drawGift(this.world);
        this.#tellGift(room, uid, this.world.give(member, room, kind, count, unixNow()));
      },
      stakesGrew: ({ member }: Extra) => {
        // New predictions are put at the front, so this finds the newest one that still takes
        // stakes.
        const open = room.prophesies.find((prediction) => isOpen(prediction, unixNow()));
        if (open) this.predictions.announceStakes(room, open, member.id);
      },
    };
  }

  /** Numbered lines at a steady rate, from one of the simulated viewers. */
  flood(room: Room, perSecond: number, seconds: number) {
    const open = this.#open.get(room.id);
    const uid = open?.crowd.extras[0]?.uid;
    if (!open || !uid) throw new Refusal('nobody is in the room');
    const startedAt = performance.now();
    const total = perSecond * seconds;
    let sent = 0;
    const timer = setInterval(() => {
      // Reckoned from the time elapsed and not from the number of ticks, so a late tick catches
      // up: at 1000 a second, one that comes after 50 ms sends 50 lines.
      const due = Math.min(total, Math.floor(((performance.now() - startedAt) / 1000) * perSecond));
      for (; sent < due; sent++) this.#tellRoom(room.id, line(uid, `第${sent + 1}条 冲啊[足球]`, false));
      // Also ends when the last connection has left, though lines are still owed.
      if (sent >= total || !this.#open.has(room.id)) clearInterval(timer);
    }, 10);
    // Answers at once, while the lines are still going out.
    return { lines: total };
  }

  drop(room: Room, silent: boolean, userId: string) {
    const connections = this.#open.get(room.id)?.connections ?? [];
    // The cut ones are taken off the list by their own "close" event, as if they had left by
    // themselves.
    for (const connection of connections.filter(({ member }) => !userId || member?.id === userId)) {
      if (silent) connection.silent = true;
      else connection.socket.terminate();
    }
  }

  #tell({ socket }: Connection, frame: Frame) {
    send(socket, this.liberties.frame(frame));
  }

  #tellRoom(roomId: string, frame: Frame, except?: Connection) {
    const open = this.#open.get(roomId);
    if (!open) return;
    // Written out once for all connections, however many there are.
    const text = this.liberties.frame(frame);
    for (const connection of open.connections) {
      if (connection !== except && !connection.silent) send(connection.socket, text);
    }
  }
}

/** Whoever doesn't read is sent away before that fills the memory. */
function send(socket: WebSocket, text: string) {
  // `bufferedAmount` grows while the other end doesn't read. `terminate` is needed because `close`
  // would wait for an answer from one who isn't reading.
  if (socket.bufferedAmount < MOST_UNREAD) socket.send(text);
  else socket.terminate();
}
