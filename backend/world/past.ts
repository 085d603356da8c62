// What the accounts for developers did before today, through the same books as what happens now, so that their
// records add up to their balances.
import { picture } from '../pictures/pictures';
import { startOfDay } from '../clock';
import { gifts, packages, wares } from './catalogue';
import { isViewer, newcomer, type Member } from './members';
import { drawResult, makePrediction, settle } from './predictions';
import { Random } from './random';
import { isPublished } from './stories';
import type { CountedTask } from './tasks';
import type { World } from './world';

/**
 * Plays out earlier days for the developers' accounts by calling the world's own tasks, gifts,
 * stakes, orders and shop with past times. `remember` drives it: each account is lived from its
 * oldest day to yesterday, then the first gets a watch history, and two more accounts are added,
 * one of them an agent. All steps draw from one seeded `Random`, so adding or moving a draw
 * changes whatever is drawn after it.
 */
const DAY = 86_400;
const MONTHS = 5;
const GOLD_TODAY = 20_000;
/** Taken up now and then; each is done once. */
const usualTasks: CountedTask[] = ['follow', 'comment', 'shareLive', 'shareNews'];

/** The first account has a long past, the others a short one. */
export function remember(world: World, accounts: Member[], now: number) {
  const past = new Past(world, accounts[0].password, now);
  accounts.forEach((account, i) => past.live(account, i === 0 ? MONTHS * 30 : 14));
  past.watch(accounts[0]);
  past.addEmptyAccount();
  past.addAgent();
}

class Past {
  readonly #random: Random;

  constructor(
    private readonly world: World,
    private readonly password: string,
    private readonly now: number,
  ) {
    // Its own, so that a change here leaves the rest of the world as it is.
    this.#random = new Random(world.members.all.length);
  }

  /**
   * Days run from the oldest to yesterday, and hours rise within a day, because purse records are
   * kept oldest first and sign-in runs build on the day before. Day 5 is skipped and days 4 to 1
   * are always signed, so the run stands at 4 of 7 today.
   */
  live(member: Member, days: number) {
    member.purse.change('silver', 100, 'welcome', this.#at(days + 1, 9));
    for (let ago = days; ago > 0; ago--) {
      if (member.purse.gold < 500) this.#recharge(member, this.#at(ago, 10));
      // Not on one of the last days, so that the run isn't at its end.
      if (ago !== 5 && (this.#random.chance(0.8) || ago < 5))
        this.world.tasks.signIn(member, this.#at(ago, 11));
      if (this.#random.chance(0.5)) this.#doTasks(member, this.#at(ago, 12));
      if (this.#random.chance(0.7)) this.#give(member, this.#at(ago, 20));
      if (this.#random.chance(0.5)) this.#stake(member, this.#at(ago, 21));
      // Over 150 days this hits days 140, 100, 60 and 20; over 14 days, none. At 40 days apart, no
      // two fall in one calendar month, where the shop's monthly limit would count them together.
      if (ago % 40 === 20) this.#exchange(member, this.#at(ago, 22));
    }
    while (member.purse.gold < GOLD_TODAY) this.#recharge(member, this.#at(1, 23), 6480);
  }

  watch(member: Member) {
    const { rooms, stories } = this.world;
    this.#random.some(rooms, 26).forEach((room, i) => member.watchedRooms.set(room.id, this.#at(i, 0)));
    const watched = this.#random.some(stories.filter(isPublished), 26);
    watched.forEach((story, i) => member.watchedStories.set(story.id, this.#at(i, 0)));
    // The first 13 watched are also kept, so the third, unpublished below, stays in both lists.
    watched.slice(0, 13).forEach((story, i) => story.keeps.set(member.id, this.#at(i, 0)));
    // Taken down since.
    watched[2].shown = false;
  }

  addEmptyAccount() {
    this.#account('120006', '13800000005', '刚来的小白');
  }

  addAgent() {
    const agent = this.#account('120007', '13800000006', '推广员老周');
    agent.isAgent = true;
    // Earlier than any `agentSince` below, which reaches back 27 * 5 = 135 days at most.
    agent.createdAt = this.#at(MONTHS * 30, 9);
    const brought = this.#random.some(this.world.members.all.filter(isViewer), 28);
    brought.forEach((member, i) => {
      member.agentId = agent.id;
      member.agentSince = this.#at(i * 5, 8);
      // Starts on the day of joining, four hours later, and steps towards today. The member with i
      // = 0 gets no recharge; the one with i = 1 gets a single one, 5 days ago.
      for (let ago = i * 5; ago > 0; ago -= this.#random.int(6, 40))
        this.#recharge(member, this.#at(ago, 12));
    });
  }

  #account(id: string, phone: string, username: string) {
    return this.world.members.add({
      ...newcomer(),
      id,
      area: '86',
      phone,
      username,
      password: this.password,
      face: picture('face', Number(id)),
      createdAt: this.now - DAY,
    });
  }

  /** An hour of an earlier day, or of today as far as it has passed. */
  #at(daysAgo: number, hour: number) {
    const time = startOfDay(this.now - daysAgo * DAY) + hour * 3600 + this.#random.int(0, 3599);
    // Matters for day 0, whose hour may still lie ahead.
    return Math.min(time, this.now - 60);
  }

  #recharge(member: Member, time: number, gold = this.#random.pick(packages.slice(0, 4)).gold) {
    const { orders } = this.world;
    const chosen = packages.find((each) => each.gold === gold) ?? packages[0];
    const order = orders.place(member, chosen.id, this.#random.pick(['WECHAT_APP', 'WECHAT_MWEB']), time);
    if (order) orders.settle(order, 'paid', member, time);
  }

  #doTasks(member: Member, time: number) {
    const { tasks } = this.world;
    for (const task of this.#random.some(usualTasks, 2)) tasks.did(member, task, '', time);
    // Taken with the same `time`, since progress is dropped once the day changes.
    for (const type of tasks.waiting(member, time)) tasks.receive(member, type, time);
    tasks.read(member, time);
  }

  #give(member: Member, time: number) {
    const { rooms } = this.world;
    const times = this.#random.int(1, 3);
    for (let i = 0; i < times; i++) {
      const kind = this.#random.pick(gifts.slice(0, 12));
      const count = this.#random.int(1, 3);
      // Read afresh for each gift, as the one before may have lowered it. With 400 silver left, a
      // gift may cost up to 100.
      const { gold, silver } = member.purse;
      if (kind.gold * count > gold || kind.silver * count > silver / 4) continue;
      this.world.buyGift(member, this.#random.pick(rooms), kind, count, time + i * 40);
    }
  }

  #stake(member: Member, time: number) {
    // A prediction this old comes with its result drawn, which would close it to stakes, so the
    // result is cleared first.
    const prediction = { ...makePrediction(this.#random, time), answer: 0, answerTime: 0 };
    const gold = this.#random.int(1, 20) * 10;
    if (gold > member.purse.gold) return;
    const rooms = this.world.rooms.filter(({ layout }) => layout === 1);
    const answer = this.#random.pick([1, 2] as const);
    this.world.stake(member, this.#random.pick(rooms), prediction, answer, gold, time + 30);
    // Staking lasts 4 to 10 minutes, so 15 is past its end. A winning stake of 100 at odds of 18
    // pays back 180.
    settle(prediction, drawResult(this.#random), this.world.members, time + 900);
  }

  #exchange(member: Member, time: number) {
    const ware = wares.find(({ silver }) => silver <= member.purse.silver);
    if (ware) this.world.shop.exchange(ware.id, member, time);
  }
}
