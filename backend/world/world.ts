// The one world that every answer comes from: made from a seed at start, changed by requests, never stored.
import type { Measured } from '../clips/measure';
import { unixNow } from '../clock';
import { picture } from '../pictures/pictures';
import { makeFriends } from './acquaintances';
import { Applications } from './applications';
import { Broadcasts } from './broadcasts';
import { Conversations, fillConversations } from './comments';
import type { GiftKind } from './catalogue';
import { Groups } from './groups';
import { makeArticles, type Article } from './articles';
import { Fixtures, phaseOf, type Match, type Sport } from './matches';
import { md5, Members, newcomer, type Member } from './members';
import { costOf, Orders, type GivenGift } from './orders';
import { remember } from './past';
import { placeStake, type Prediction, type Stake } from './predictions';
import { purseWith } from './purse';
import { Random } from './random';
import { makeRooms, newRoom, roomCount, type Room } from './rooms';
import { Shop } from './shop';
import { SmsCodes } from './sms_codes';
import { giveStories, makeStories, type Story } from './stories';
import { Tasks } from './tasks';
import { honors, intros, nicknames } from './texts';

/**
 * The accounts that developers and tests sign in with; `past.ts` adds an empty one and an agent. Their password is
 * `testPassword`; any other phone can sign in by SMS code and becomes a new member.
 */
export const testAccounts = [
  { phone: '13800000001', username: '看台小张' },
  { phone: '13800000002', username: '熬夜阿星' },
  { phone: '13800000003', username: '橘猫球童' },
  { phone: '13800000004', username: '主播小林', isAnchor: true },
  { phone: '13800000009', username: '冻住的老铁', frozen: true },
];
export const testPassword = 'ball1234';

export interface PlacedStake {
  stake: Stake;
  prediction: Prediction;
  room: Room;
}

export class World {
  readonly random: Random;
  readonly members: Members;
  readonly rooms: Room[];
  readonly fixtures: Fixtures;
  readonly matches: Match[];
  readonly stories: Story[];
  readonly articles: Article[];
  /** Those that can still become short videos, by path. */
  readonly uploadedVideos = new Map<string, Measured>();
  /** By the names that clients give to what is talked about. */
  readonly conversations = { news: new Conversations(500_001), story: new Conversations(600_001) };
  readonly orders = new Orders();
  readonly groups = new Groups();
  readonly tasks = new Tasks();
  readonly shop = new Shop();
  /** All that members ever staked, oldest first. */
  readonly stakes: PlacedStake[] = [];
  readonly broadcasts = new Broadcasts();
  readonly applications = new Applications();
  readonly smsCodes = new SmsCodes();
  /** Matches that members follow, as "member match". */
  readonly followedMatches = new Set<string>();
  readonly #crowd = new Set<Match>();
  readonly #matchesOfRooms = new Map<string, Match[]>();

  constructor(seed: number) {
    const now = unixNow();
    const random = new Random(seed);
    this.random = random;
    this.members = new Members(seed);
    const anchors = Array.from({ length: roomCount }, (_, i) => this.#person(100001 + i, i, now));
    const viewers = Array.from({ length: 300 }, (_, i) => this.#person(110001 + i, i + roomCount, now));
    for (const viewer of viewers) {
      for (const anchor of random.some(anchors, random.int(0, 12))) {
        viewer.follows.set(anchor.id, now - random.int(600, 5_000_000));
      }
    }
    // There are fewer faces than anchors; those who are seen side by side, by their fans, differ.
    anchors
      .toSorted((a, b) => b.earlierFans - a.earlierFans)
      .forEach((anchor, place) => (anchor.face = picture('face', place)));
    this.rooms = makeRooms(random, anchors, now);
    this.fixtures = new Fixtures(seed);
    this.matches = this.fixtures.plan(now);
    this.#dealMatches(now);
    this.#fillRanks(viewers);
    // One of them publishes more than a page of each.
    const busiest = Array<Member>(40).fill(anchors[0]);
    this.stories = makeStories(random, [...anchors, ...busiest], now);
    this.articles = makeArticles(random, [...anchors.slice(0, 30), ...busiest], now);
    // Drawn on their own, so that talk changes nothing else in the world.
    const talk = new Random(seed);
    fillConversations(this.conversations.news, this.articles, talk, viewers, now);
    fillConversations(this.conversations.story, this.stories, talk, viewers, now);
    this.#addTestAccounts(viewers, now);
  }

  room(id: string): Room | undefined {
    return this.rooms.find((room) => room.id === id);
  }

  match(id: number): Match | undefined {
    return this.matches.find((match) => match.id === id);
  }

  /** The match that a room shows now, or the next one that it will. */
  matchOfRoom(room: Room, now: number): Match | undefined {
    const own = this.#matchesOfRooms.get(room.id) ?? [];
    return (
      own.find((match) => phaseOf(match, now) === 'running') ??
      own.find((match) => phaseOf(match, now) === 'notStarted')
    );
  }

  /** What the room will show next. */
  programmeOf(room: Room, now: number) {
    const own = (this.#matchesOfRooms.get(room.id) ?? []).filter((match) => match.startTime > now);
    return own.slice(0, 6).map((match) => ({
      id: `${room.id}${match.id}`,
      title: `${match.competition.name} ${match.home.name} vs ${match.away.name}`,
      cover: room.cover,
      startTime: match.startTime,
    }));
  }

  buyGift(giver: Member, room: Room, kind: GiftKind, count: number, now: number): GivenGift {
    const { gold, silver } = costOf(kind, count);
    giver.purse.change('gold', -gold, 'gift', now, kind.name);
    giver.purse.change('silver', -silver, 'gift', now, kind.name);
    return this.give(giver, room, kind, count, now);
  }

  stake(staker: Member, room: Room, prediction: Prediction, option: 1 | 2, gold: number, now: number): Stake {
    const stake = placeStake(prediction, staker, option, gold, now);
    this.stakes.push({ stake, prediction, room });
    return stake;
  }

  /** An approved applicant is an anchor from now on, with a room. */
  decideApplication(applicant: Member, isApproved: boolean, reason: string, now: number) {
    const application = this.applications.decide(applicant.id, isApproved, reason, now);
    if (!isApproved || !application || applicant.isAnchor) return;
    applicant.isAnchor = true;
    this.rooms.push(newRoom(applicant.id, application.roomTypeId));
  }

  /** All that a gift changes, save the giver's balance. */
  give(giver: Member, room: Room, kind: GiftKind, count: number, now: number): GivenGift {
    const gift = this.orders.keepGift(giver, room, kind, count, now);
    const { gold, silver } = gift;
    giver.goldSent += gold;
    giver.silverSent += silver;
    giver.userExp += gold + Math.floor(silver / 10);
    const anchor = this.members.get(room.id);
    anchor.goldReceived += gold;
    anchor.anchorExp += gold;
    if (gold > 0) room.givers.set(giver.id, (room.givers.get(giver.id) ?? 0) + gold);
    return gift;
  }

  /** So many more matches in play, in place of those added before. */
  crowdMatches(sport: Sport, count: number, now: number) {
    const kept = this.matches.filter((match) => !this.#crowd.has(match));
    this.#crowd.clear();
    for (let i = 0; i < count; i++) {
      const match = { ...this.fixtures.make(sport, now - 60 * (1 + (i % 80))), calledOff: undefined };
      this.#crowd.add(match);
    }
    this.matches.splice(0, this.matches.length, ...kept, ...this.#crowd);
  }

  #person(id: number, index: number, now: number): Member {
    const { random } = this;
    const isAnchor = index < roomCount;
    const username = isAnchor
      ? anchorNames(random, index)
      : `${random.pick(nicknames.first)}${random.pick(nicknames.last)}`;
    return this.members.add({
      ...newcomer(),
      id: String(id),
      username,
      area: '86',
      phone: `139${String(id).padStart(8, '0')}`,
      face: picture('face', index),
      sex: random.int(0, 1),
      intro: random.pick(intros),
      honor: isAnchor ? random.pick(honors) : '',
      certName: isAnchor && random.chance(0.4) ? '认证主播' : '',
      isAnchor,
      purse: purseWith(random.skewed(1, 20_000), random.skewed(1, 5_000), now),
      goldSent: random.skewed(1, 90_000),
      silverSent: random.skewed(1, 9_000),
      goldReceived: isAnchor ? random.skewed(500, 2_000_000) : 0,
      userExp: random.skewed(1, 120_000),
      anchorExp: isAnchor ? random.skewed(100, 300_000) : 0,
      earlierFans: isAnchor ? random.skewed(150, 600_000) : random.skewed(1, 300),
      createdAt: now - random.int(86_400, 60_000_000),
    });
  }

  /**
   * Each match of these days gets the next few rooms of its sport, so that a room is rarely asked to show two at
   * once.
   */
  #dealMatches(now: number) {
    const waiting = { football: this.#liveTabbedRooms(1), basketball: this.#liveTabbedRooms(2) };
    for (const match of this.matches) {
      if (match.calledOff || match.startTime < now - 86_400 || match.startTime > now + 14 * 86_400) continue;
      const rooms = waiting[match.sport];
      const taken = rooms.splice(0, this.random.pick([0, 1, 2, 3, 3, 4]));
      match.roomIds = taken.map((room) => room.id);
      for (const { id } of taken) {
        this.#matchesOfRooms.set(id, [...(this.#matchesOfRooms.get(id) ?? []), match]);
      }
      rooms.push(...taken);
    }
  }

  #liveTabbedRooms(typeId: number) {
    return this.rooms.filter((room) => room.live && room.layout === 1 && room.typeId === typeId);
  }

  #fillRanks(viewers: Member[]) {
    for (const room of this.rooms) {
      for (const viewer of this.random.some(viewers, this.random.int(0, 24))) {
        const gold = this.random.skewed(5, 30_000);
        room.givers.set(viewer.id, gold);
        viewer.goldSent += gold;
        this.members.get(room.id).goldReceived += gold;
      }
    }
  }

  #addTestAccounts(viewers: Member[], now: number) {
    const accounts = testAccounts.map((account, i) => {
      const member = this.members.add({
        ...newcomer(),
        ...account,
        id: String(120001 + i),
        area: '86',
        password: md5(testPassword),
        face: picture('face', i * 7 + 3),
        intro: this.random.pick(intros),
        userExp: 2_000 * (i + 1),
        createdAt: now - 9_000_000,
        follows: new Map(this.random.some(this.rooms, 12).map((room) => [room.id, now - 86_400])),
      });
      if (member.isAnchor) this.rooms.push(newRoom(member.id, 1));
      for (const fan of this.random.some(viewers, 25))
        fan.follows.set(member.id, now - this.random.int(60, 900_000));
      return member;
    });
    const active = accounts.filter((member) => !member.frozen);
    makeFriends(this, active, viewers, now);
    remember(this, active, now);
    giveStories(this.stories, active);
  }
}

/** The known ones first; the others are put together. */
function anchorNames(random: Random, index: number): string {
  const { anchors, calls, frames } = nicknames;
  return anchors[index] ?? random.pick(frames).replace('~', random.pick(calls));
}
