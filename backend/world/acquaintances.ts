// Whom the accounts for developers and tests know at the start: friends, groups, and what these have said.
import type { Group } from './groups';
import { isViewer, type Member } from './members';
import type { World } from './world';

const groups = [
  { name: '周末野球局', notice: '每周六下午三点，老地方见。迟到的请喝水！', size: 9 },
  { name: '熬夜看球互助会', notice: '', size: 5 },
];

/** Lines with which friends begin, and with which they answer. */
export const friendLines = [
  '今晚的比赛一起看吗？',
  '昨天那个绝杀你看了没[狂喜]',
  '周六缺一个后卫，来不来',
  '我这边信号好卡，你那边呢',
  '哈哈哈哈[笑]',
  '行，那就这么定了',
  '等我下班，马上到',
  '这场我赌主队赢[加油]',
  '收到[点赞]',
  '你说得对，但是裁判也有问题',
];

export function makeFriends(world: World, accounts: Member[], viewers: Member[], now: number) {
  const { random } = world;
  for (const account of accounts) {
    const friends = [...accounts.filter((other) => other !== account), ...random.some(viewers, 8)];
    for (const friend of friends) {
      account.follows.set(friend.id, now - random.int(600, 900_000));
      friend.follows.set(account.id, now - random.int(600, 900_000));
    }
  }
  groups.forEach(({ name, notice, size }, i) => {
    const owner = i === 0 ? accounts[0] : random.pick(viewers);
    const group = world.groups.create(owner, name);
    group.notice = notice;
    group.addTime = now - 86_400 * 30;
    for (const member of [...accounts, ...random.some(viewers, size)]) world.groups.join(group, member);
  });
}

interface FirstLine {
  /** The same at every start, so that a phone which has the line doesn't get it again. */
  id: string;
  from: Member;
  to: Member | Group;
  body: string;
  time: number;
}

/** What waits for an account that is opened for the first time. */
export function firstLines(world: World, accounts: Member[], now: number): FirstLine[] {
  const lines: Omit<FirstLine, 'id'>[] = [];
  for (const account of accounts) {
    const friends = world.members
      .fans(account.id)
      .filter((fan) => isViewer(fan) && account.follows.has(fan.id));
    friends.slice(0, 4).forEach((from, i) => {
      const said = friendLines.slice(i, i + 1 + (i % 3));
      said.forEach((body, j) => lines.push({ from, to: account, body, time: now - 7000 * (i + 1) + 60 * j }));
    });
  }
  for (const group of accounts.length > 0 ? world.groups.of(accounts[0]) : []) {
    const members = [...group.members.keys()].map((id) => world.members.get(id)).filter(isViewer);
    members.slice(0, 4).forEach((from, i) => {
      lines.push({
        from,
        to: group,
        body: friendLines[(i * 3 + 2) % friendLines.length],
        time: now - 3000 + 200 * i,
      });
    });
  }
  return lines.map((line, i) => ({ id: String(i).padStart(16, '0'), ...line }));
}
