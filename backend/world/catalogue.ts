// The fixed lists that the service offers: categories, levels, gifts, packages.

export interface Category {
  id: number;
  name: string;
}

export const typeName = (types: Category[], id: number) => types.find((type) => type.id === id)?.name ?? '';

export const roomTypes: Category[] = [
  { id: 1, name: '足球' },
  { id: 2, name: '篮球' },
  { id: 3, name: '电竞' },
  { id: 4, name: '网球' },
  { id: 5, name: '台球' },
  { id: 6, name: '户外' },
  { id: 7, name: '聊球' },
];

export const newsTypes: Category[] = [
  { id: 0, name: '推荐' },
  { id: 1, name: '足球' },
  { id: 2, name: '篮球' },
  { id: 3, name: '电竞' },
  { id: 4, name: '综合' },
];

export const storyTypes: Category[] = [
  { id: 1, name: '足球' },
  { id: 2, name: '篮球' },
  { id: 3, name: '搞笑' },
  { id: 4, name: '教学' },
  { id: 5, name: '健身' },
  { id: 6, name: '街头' },
];

export interface Level {
  name: string;
  /** The experience at which the level begins. */
  exp: number;
}

const levels = (names: string[], count: number, step: number): Level[] =>
  Array.from({ length: count }, (_, i) => ({
    name: `${names[Math.floor((i * names.length) / count)]}${(i % Math.ceil(count / names.length)) + 1}段`,
    exp: step * i * i,
  }));

export const userLevels = levels(
  ['青铜球迷', '白银球迷', '黄金球迷', '铂金球迷', '钻石球迷', '王者球迷'],
  60,
  60,
);
export const anchorLevels = levels(['新秀解说', '主力解说', '明星解说', '金牌解说', '传奇解说'], 30, 400);

/** Levels count from 1. */
export function levelOf(table: Level[], exp: number): number {
  const reached = table.findLastIndex((level) => exp >= level.exp);
  return Math.max(reached, 0) + 1;
}

export interface GiftKind {
  id: number;
  name: string;
  /** Price in diamonds; 0 for a gift that is paid in silver. */
  gold: number;
  silver: number;
  hot?: boolean;
}

/** The picture host has a picture for each id. */
export const gifts: GiftKind[] = [
  { id: 1, name: '玫瑰', gold: 0, silver: 10 },
  { id: 2, name: '足球', gold: 0, silver: 50 },
  { id: 3, name: '篮球', gold: 0, silver: 50 },
  { id: 4, name: '鼓掌', gold: 5, silver: 0 },
  { id: 5, name: '爱心', gold: 10, silver: 0, hot: true },
  { id: 6, name: '啤酒', gold: 20, silver: 0 },
  { id: 7, name: '喇叭', gold: 30, silver: 0 },
  { id: 8, name: '奖牌', gold: 52, silver: 0 },
  { id: 9, name: '战靴', gold: 66, silver: 0 },
  { id: 10, name: '礼花', gold: 88, silver: 0, hot: true },
  { id: 11, name: '拳套', gold: 99, silver: 0 },
  { id: 12, name: '钻石', gold: 199, silver: 0 },
  { id: 13, name: '皇冠', gold: 299, silver: 0 },
  { id: 14, name: '奖杯', gold: 520, silver: 0, hot: true },
  { id: 15, name: '赛车', gold: 888, silver: 0 },
  { id: 16, name: '火箭', gold: 1314, silver: 0, hot: true },
  { id: 17, name: '雄狮', gold: 1888, silver: 0 },
  { id: 18, name: '烟花', gold: 2888, silver: 0 },
  { id: 19, name: '游艇', gold: 5200, silver: 0 },
  { id: 20, name: '球场', gold: 9999, silver: 0 },
];

export interface Package {
  id: number;
  gold: number;
  /** In fen. */
  price: number;
  recommend?: boolean;
}

export const packages: Package[] = [
  { id: 1, gold: 60, price: 600 },
  { id: 2, gold: 300, price: 3000, recommend: true },
  { id: 3, gold: 980, price: 9800 },
  { id: 4, gold: 1980, price: 19800 },
  { id: 5, gold: 3280, price: 32800 },
  { id: 6, gold: 6480, price: 64800 },
];

/** The smallest stake on a prediction, in diamonds. */
export const minWager = 10;
