// The private-message service: one socket a signed-in user, whose token travels as the subprotocol.
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import type { WebSocket } from 'ws';
import { type Fields, Refusal } from '../api';
import { unixNow } from '../clock';
import { byOwnClock, type Liberties } from '../liberties';
import { firstLines, friendLines } from '../world/acquaintances';
import type { Group } from '../world/groups';
import { isSimulated, userGrade, type Member } from '../world/members';
import { testAccounts, type World } from '../world/world';
import { onFrames, whatFor } from './frames';
import { type ChatMessage, type Letter, Mailbox, Phone, received } from './mailbox';

/**
 * Carries private messages, group messages, notices and recalls between members, each of whom has
 * a mailbox and any number of connected phones. A frame from a socket goes to #take, which answers
 * it from the mailbox or hands it to post or #recall. Whatever must not get lost passes through
 * #deliver, which stores the letter first and then sends it to the phones that are there.
 * Mailboxes outlive connections, so a later phone can ask for what was missed. Liberties are asked
 * at the moment of use and change what is stored, sent or confirmed.
 */
const MEGABYTE = 1024 * 1024;
const limits = { image: { size: 10 * MEGABYTE }, video: { size: 100 * MEGABYTE } };
/**
 * In the unit of unixNow, from which it is subtracted. A message sent at 1000 can still be
 * recalled at 1125, unless a later post has already cleared it away.
 */
const RECALLABLE = 125;
const TEXT = 1;
const RECALLED = 777;

type Target = { member: Member } | { group: Group };

export class MessageService {
  /** The simulated members answer those who write to them. */
  membersAnswer = true;
  /**
   * By member id; made on first use and kept when the last phone leaves.
   */
  readonly #mailboxes = new Map<string, Mailbox>();
  /**
   * By member id, then by phone. A closed socket removes just its own phone, so the inner map may
   * be empty.
   */
  readonly #phones = new Map<string, Map<Phone, WebSocket>>();
  /**
   * By message id, in the order of posting; #remember relies on that order when it clears old
   * entries.
   */
  readonly #recallable = new Map<string, { from: Member; to: Target; time: number }>();
  /**
   * By sender and place, as long as an answer is pending.
   */
  readonly #answering = new Map<string, NodeJS.Timeout>();
  #lastTime = 0;
  #lastId = 0;

  constructor(
    private readonly world: World,
    private readonly liberties: Liberties,
  ) {
    // Test accounts without a member are left out. A line written to a group is put only into the
    // mailboxes of those test accounts that belong to it.
    const accounts = testAccounts.flatMap(({ phone }) => world.members.byPhone('86', phone) ?? []);
    for (const { id, from, to, body, time } of firstLines(world, accounts, unixNow())) {
      // The prepared id and time replace the fresh ones from #message, so these lines keep their
      // place in the past.
      const message = { ...this.#message(from, TEXT, body, 'username' in to ? '' : to.id), id, time };
      const readers =
        'username' in to ? [to] : this.#membersOf(to).filter((member) => accounts.includes(member));
      for (const reader of readers) this.#mailbox(reader).put({ message });
    }
  }

  routes(server: FastifyInstance) {
    server.get('/im', { websocket: true }, (socket, request) => {
      // The token may be in either of the two headers that whatFor reads. The handshake has
      // succeeded by now, so a refusal can only be a close code; 4001 is from the range that
      // WebSocket leaves to applications.
      const member = this.world.members.byToken(whatFor(request));
      if (member && !member.frozen) this.#connect(member, socket);
      else socket.close(4001, 'not signed in');
    });
  }

  /** Something happened that the member is told of: a follower, a recharge, a task. */
  notify(member: Member, type: number, body: string, from = member) {
    // Goes through the mailbox, so a member who is away gets it later. Without `from`, the member
    // counts as the sender.
    this.#deliver(member, this.#news(this.#message(from, type, body)));
  }

  /** Only for who is there now: nobody wants to hear of it later. */
  hint(member: Member, type: number) {
    const hint = received(this.#message(member, type, ''));
    // tell bypasses the mailbox: with no phone connected, the hint is gone.
    for (const phone of this.#phones.get(member.id)?.keys() ?? []) phone.tell(hint);
  }

  /** Something happened to the group. */
  tellGroup(group: Group, type: number, from: Member, body = '', to = this.#membersOf(group)) {
    // All readers share one letter, and with it one message id. `to` can narrow them down, as
    // sendNotice does.
    const news = this.#news(this.#message(from, type, body, group.id));
    for (const member of to) this.#deliver(member, news);
  }

  /** Takes a message of any type. `time` is what its phone knows it by. */
  post(from: Member, to: Target, type: number, body: string, time: number) {
    // Both refusals reach only the sender, and nothing is stored. Somebody who may not write to a
    // group gets no notice at all.
    if ('member' in to && to.member.blacklist.has(from.id)) return this.#refuse(from, 'im.black');
    if ('member' in to && !to.member.takesMessages) return this.#refuse(from, 'im.chat');
    if ('group' in to && !mayWrite(from, to.group)) return;

    const message = this.#said(from, type, body, 'group' in to ? to.group.id : '', time);
    for (const reader of this.#readers(from, to)) this.#deliver(reader, { message });
    // #readers leaves out the sender, who therefore gets a copy only here.
    if ('group' in to && this.liberties.has('echo')) this.#deliver(from, { message });
    // The confirmation is a bare frame, so it is sent again if missed but never counted as unread.
    // It ties the sender's own time to the new message id.
    if (type === TEXT || !this.liberties.has('uploads'))
      this.#deliver(from, { frame: { id: 'im.confirm', msgId: message.id, time } });
    this.#remember(message.id, from, to);
    this.#haveAnswered(from, to);
  }

  /** Cuts the member's connections. */
  drop(member: Member) {
    // The close event of each socket then removes its phone; the mailbox stays.
    for (const socket of this.#phones.get(member.id)?.values() ?? []) socket.terminate();
  }

  close() {
    // An answer still pending would otherwise be delivered after the close.
    for (const timer of this.#answering.values()) clearTimeout(timer);
    for (const phones of this.#phones.values()) for (const socket of phones.values()) socket.terminate();
  }

  #connect(member: Member, socket: WebSocket) {
    // The last argument is a function, so the phone asks at every send and a changed switch works
    // on open connections too.
    const phone = new Phone(
      this.#mailbox(member),
      (frame) => socket.send(this.liberties.frame(frame)),
      () => this.liberties.has('delivery'),
    );
    const phones = this.#phones.get(member.id) ?? new Map<Phone, WebSocket>();
    // Has to come before the new phone is added, or it would be closed along with the others.
    if (this.liberties.has('phones')) for (const other of phones.values()) other.close(4009, 'elsewhere');
    this.#phones.set(member.id, phones.set(phone, socket));
    socket.on('close', () => phones.delete(phone));
    onFrames(socket, (frame) => this.#take(member, phone, frame));
    phone.tell({ id: 'im.connect', body: JSON.stringify(limits) });
  }

  #take(member: Member, phone: Phone, fields: Fields) {
    const id = fields.text('id');
    // A function rather than a list, because every letter sent to this phone shortens the answer.
    const missed = () => this.#mailbox(member).missedBy(phone);
    const history = () => (this.liberties.has('history') ? [...this.#mailbox(member).past] : missed());
    switch (id) {
      case 'im.health':
        // Each answer is later than the one before, even within a millisecond: after 5000, a
        // second call at 5000 gives 5001.
        this.#lastTime = Math.max(Date.now(), this.#lastTime + 1);
        return phone.answerSignOfLife(this.#lastTime);
      case 'im.unread.single':
        // Missed frames have no history request of their own, so they are sent here, ahead of the
        // counts of missed private messages.
        for (const letter of missed()) if (!('message' in letter)) phone.send(letter);
        return phone.tell({ id, list: counted(missed(), 'userId', false) });
      case 'im.unread.many':
        return phone.tell({ id, list: counted(missed(), 'roomId', true) });
      case 'im.history.single':
        return phone.sendHistory(id, history().filter(saidIn('userId', fields.text('userId'))));
      case 'im.history.many':
        return phone.sendHistory(id, history().filter(saidIn('roomId', fields.text('roomId'))));
      case 'im.send.single':
      case 'im.send.many':
        // Both ids are handled alike: whether the message goes to a group depends on the field
        // roomId alone.
        return this.post(
          member,
          this.target(member, fields),
          TEXT,
          fields.text('body'),
          fields.int('time', unixNow()),
        );
      case 'im.recall.single':
      case 'im.recall.many':
        return this.#recall(member, fields.text('body'));
    }
  }

  /** Whom `roomId` or `userId` means. */
  target(from: Member, fields: Fields, userId = 'userId'): Target {
    // A roomId takes precedence over a user. On the socket, the Refusal thrown here just ends the
    // frame, because onFrames swallows it.
    if (fields.has('roomId')) {
      const group = this.world.groups.find(fields.text('roomId'));
      if (group?.members.has(from.id)) return { group };
      throw new Refusal('您不在该群');
    }
    const member = this.world.members.find(fields.text(userId));
    if (!member || member === from) throw new Refusal('用户不存在');
    return { member };
  }

  #remember(id: string, from: Member, to: Target) {
    const now = unixNow();
    for (const [old, { time }] of this.#recallable) {
      // A Map runs in order of insertion, so the first entry that is young enough ends the search.
      if (time > now - RECALLABLE) break;
      this.#recallable.delete(old);
    }
    this.#recallable.set(id, { from, to, time: now });
  }

  #recall(member: Member, messageId: string) {
    const sent = this.#recallable.get(messageId);
    // Only the sender can recall, and only in time; otherwise nothing happens and nobody is told.
    if (!sent || sent.from !== member || sent.time < unixNow() - RECALLABLE) return;
    this.#recallable.delete(messageId);
    const { id: userId, username: nickname, face } = member;
    const roomId = 'group' in sent.to ? sent.to.group.id : '';
    const id = roomId ? 'im.recall.many' : 'im.recall.single';
    const frame = {
      id,
      msgId: messageId,
      userId,
      nickname,
      face,
      time: sent.time,
      ...(roomId && { roomId }),
    };
    // Keeps the id and time of the recalled message, so that in a history it stands in the same
    // place, with an empty body and the type RECALLED.
    const message = { ...this.#message(member, RECALLED, '', roomId), id: messageId, time: sent.time };
    for (const reader of this.#readers(member, sent.to)) {
      // Must come before the delivery: the new letter may carry the same message id and would be
      // withdrawn as well.
      this.#mailbox(reader).withdraw(messageId);
      this.#deliver(reader, this.liberties.has('history') ? { message, frame } : { frame });
    }
  }

  /** Whoever is simulated says something back, once, however much was written meanwhile. */
  #haveAnswered(from: Member, to: Target) {
    const place = 'group' in to ? to.group.id : to.member.id;
    const key = `${from.id} ${place}`;
    const simulated = this.#readers(from, to).filter(isSimulated);
    // While an answer is pending, further messages from this sender to the same place start no
    // second one.
    if (!this.membersAnswer || simulated.length === 0 || this.#answering.has(key)) return;
    const answer = () => {
      // Freed first, so that whatever is written from now on gets an answer of its own.
      this.#answering.delete(key);
      // In a group the answer goes to everybody but the one who gives it; in a private chat it
      // goes back to the sender.
      const back = 'group' in to ? to : { member: from };
      const friend = this.world.random.pick(simulated);
      const line = this.world.random.pick(friendLines);
      const message = this.#said(friend, TEXT, line, 'group' in to ? place : '', unixNow());
      for (const reader of this.#readers(friend, back)) this.#deliver(reader, { message });
      if (!('group' in to)) this.#befriend(friend, from);
    };
    // After 1.5 to 3.5 seconds.
    this.#answering.set(key, setTimeout(answer, 1500 + 2000 * Math.random()));
  }

  /** Simulated members follow those back who follow them and write to them, so that new accounts find friends. */
  #befriend(friend: Member, fan: Member) {
    // Following back happens once; later answers find the fan among those followed and send no
    // further notice.
    if (!fan.follows.has(friend.id) || friend.follows.has(fan.id)) return;
    friend.follows.set(fan.id, unixNow());
    this.notify(fan, 100, '关注了你', friend);
  }

  #readers(from: Member, to: Target): Member[] {
    return 'member' in to ? [to.member] : this.#membersOf(to.group).filter((member) => member !== from);
  }

  #membersOf(group: Group): Member[] {
    return [...group.members.keys()].map((id) => this.world.members.get(id));
  }

  #deliver(member: Member, letter: Letter) {
    // Stored before it is sent: where writing counts as delivery, send takes the letter out of the
    // mailbox again, and in the reverse order it would stay there as missed.
    this.#mailbox(member).put(letter);
    for (const phone of this.#phones.get(member.id)?.keys() ?? []) phone.send(letter);
  }

  /** Never sent again: the notice doesn't tell which message it means. */
  #refuse(member: Member, id: string) {
    for (const phone of this.#phones.get(member.id)?.keys() ?? []) phone.tell({ id });
  }

  #mailbox({ id }: Member): Mailbox {
    const mailbox = this.#mailboxes.get(id) ?? new Mailbox();
    this.#mailboxes.set(id, mailbox);
    return mailbox;
  }

  #message(from: Member, type: number, body: string, roomId = ''): ChatMessage {
    // An empty nickname in the group also falls back to the username, hence || and not ??.
    const nickname = this.world.groups.find(roomId)?.members.get(from.id)?.nickname || from.username;
    const { id: userId, face, sex } = from;
    const userLevel = userGrade(from);
    return { id: this.#newId(), roomId, userId, nickname, face, sex, userLevel, body, type, time: unixNow() };
  }

  /** `sentAt` is what the sender's phone says. */
  #said(from: Member, type: number, body: string, roomId: string, sentAt: number): ChatMessage {
    const message = this.#message(from, type, body, roomId);
    return this.liberties.has('times') ? { ...message, time: byOwnClock(from, sentAt) } : message;
  }

  /** Something that isn't said by anybody. */
  #news(message: ChatMessage): Letter {
    // As a message it is counted and shows up in histories; as a frame it is merely sent again
    // until received.
    return this.liberties.has('history') ? { message } : { frame: received(message) };
  }

  /** Later ones are greater, also as texts, unless they are random. */
  #newId(): string {
    if (this.liberties.has('ids')) return randomUUID();
    // Milliseconds times 1000 leave room for 1000 ids in each before they run ahead of the clock.
    // Today's values have 16 digits, so they sort alike as texts, and stay below the largest exact
    // integer.
    this.#lastId = Math.max(Date.now() * 1000, this.#lastId + 1);
    return String(this.#lastId);
  }
}

/**
 * A ban on the group spares its owner, while a ban on a membership holds for whoever has it, the
 * owner included.
 */
export function mayWrite({ id }: Member, group: Group): boolean {
  const membership = group.members.get(id);
  return membership !== undefined && !membership.ban && (!group.ban || group.ownerId === id);
}

/**
 * Group messages carry a userId too, so asking for a user must leave out those with a roomId.
 */
const saidIn = (key: 'userId' | 'roomId', id: string) => (letter: Letter) =>
  'message' in letter && letter.message[key] === id && (key === 'roomId') === (letter.message.roomId !== '');

/**
 * Three missed private messages from user 5 give one entry, with userId 5 and count 3; bare frames
 * are skipped.
 */
function counted(letters: Letter[], key: 'userId' | 'roomId', inGroups: boolean) {
  const counts = new Map<string, number>();
  for (const letter of letters) {
    if (!('message' in letter) || (letter.message.roomId !== '') !== inGroups) continue;
    const id = letter.message[key];
    counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  return [...counts].map(([id, count]) => ({ [key]: id, count }));
}
