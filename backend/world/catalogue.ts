// The fixed lists that the service offers: categories, levels, gifts, packages.
import { picture } from '../pictures/pictures';

export interface Category {
  id: number;
  name: string;
}

/**
 * Gives an empty string for an id that isn't in the list.
 */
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

/**
 * Ids 1 to 4 are also keys into the texts of the articles, and, less one, into their
 * illustrations. A new type needs entries there as well.
 */
export const newsTypes: Category[] = [
  { id: 0, name: '推荐' },
  { id: 1, name: '足球' },
  { id: 2, name: '篮球' },
  { id: 3, name: '电竞' },
  { id: 4, name: '综合' },
];

/**
 * These ids are separate from those of rooms and news: 3 is 搞笑 here but 电竞 there. An id means
 * something only together with its list.
 */
export const storyTypes: Category[] = [
  { id: 1, name: '足球' },
  { id: 2, name: '篮球' },
  { id: 3, name: '搞笑' },
  { id: 4, name: '教学' },
  { id: 5, name: '健身' },
  { id: 6, name: '街头' },
];

interface Level {
  name: string;
  /** The experience at which the level begins. */
  exp: number;
}

/**
 * Shares the names out evenly and numbers the steps within each. With six names for 60 levels, i =
 * 10 gives 白银球迷1段 at 60 * 10 * 10 = 6000. The count should be a multiple of the number of names,
 * or the steps don't start again where a new name begins.
 */
const levels = (names: string[], count: number, step: number): Level[] =>
  Array.from({ length: count }, (_, i) => ({
    name: `${names[Math.floor((i * names.length) / count)]}${(i % Math.ceil(count / names.length)) + 1}段`,
    exp: step * i * i,
  }));

/**
 * Ten steps for each name; the last level begins at 60 * 59 * 59 = 208860.
 */
export const userLevels = levels(
  ['青铜球迷', '白银球迷', '黄金球迷', '铂金球迷', '钻石球迷', '王者球迷'],
  60,
  60,
);
/**
 * Six steps for each name; the last level begins at 400 * 29 * 29 = 336400.
 */
export const anchorLevels = levels(['新秀解说', '主力解说', '明星解说', '金牌解说', '传奇解说'], 30, 400);

/** Levels count from 1. */
export function levelOf(table: Level[], exp: number): number {
  // The table has to rise. For viewers the levels begin at 0, 60, 240 and 540, so 250 reaches
  // index 2, which is level 3. Below the first level the search gives -1, which still becomes
  // level 1.
  const reached = table.findLastIndex((level) => exp >= level.exp);
  return Math.max(reached, 0) + 1;
}

export interface GiftKind {
  id: number;
  name: string;
  /** Price in diamonds; 0 for a gift that is paid in silver. */
  gold: number;
  /**
   * Price in silver; 0 for a gift that is paid in diamonds. Each gift in the list has exactly one
   * of the two prices.
   */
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

/**
 * Every package costs ten fen a diamond, so a larger one brings no discount.
 */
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

/** What each task pays, how often a day. */
export const taskRules = {
  follow: { name: '关注主播', total: 3, silver: 10 },
  comment: { name: '发布评论', total: 5, silver: 5 },
  news: { name: '阅读资讯', total: 5, silver: 8 },
  gift: { name: '打赏主播钻石礼物', total: 3, silver: 20 },
  shareLive: { name: '分享直播', total: 3, silver: 10 },
  shareVideo: { name: '分享视频', total: 3, silver: 10 },
  shareNews: { name: '分享资讯', total: 3, silver: 10 },
};

/** For each so many seconds of short video. */
export const watchReward = { every: 20, least: 2, most: 3 };
/**
 * For 120 seconds there are 120 / 20 = 6 rewards, which makes 12 to 18 silver; for 600 seconds it
 * is 60 to 90. Times should be multiples of 20, or the amounts aren't whole numbers.
 */
export const watchSteps = [120, 300, 600].map((time) => ({
  time,
  silverMin: (time / watchReward.every) * watchReward.least,
  silverMax: (time / watchReward.every) * watchReward.most,
}));

/** For the first to the seventh day of a run of sign-ins. */
export const signInRewards = [
  { gold: 0, silver: 10 },
  { gold: 0, silver: 15 },
  { gold: 0, silver: 20 },
  { gold: 0, silver: 25 },
  { gold: 0, silver: 30 },
  { gold: 0, silver: 40 },
  { gold: 10, silver: 88 },
];

export interface Ware {
  id: number;
  title: string;
  cover: string;
  /** HTML; may be empty. */
  body: string;
  silver: number;
  /**
   * How many there are for all members together, while limit holds for a single one.
   */
  stock: number;
  /** For each member and month. */
  limit: number;
}

/**
 * Each string after the limit becomes a paragraph of its own. 加油喇叭 has none, so its body is empty.
 */
const wareTexts: [title: string, silver: number, stock: number, limit: number, ...body: string[]][] = [
  ['手机话费 5元', 500, 2000, 2, '充值到账号绑定的手机，24小时内到账。', '支持移动、联通、电信。'],
  ['助威围巾', 1200, 300, 1, '双面针织，红白配色，长约150厘米。'],
  ['比赛用足球 5号', 3600, 80, 1, '热贴合工艺，适合草地与人工草。', '附气针与网兜。'],
  ['室外篮球 7号', 3200, 80, 1, '耐磨橡胶，防滑颗粒。'],
  ['随行吸管杯', 900, 400, 2, '可装冷热水，倒置不漏。'],
  ['球迷纪念T恤', 2200, 150, 1, '纯棉，尺码在发货前由客服与您确认。'],
  ['加油喇叭', 150, 1000, 3],
  ['迷你奖杯摆件', 5800, 20, 1, '合金底座，高约18厘米。'],
  ['保暖手套', 2800, 1, 1, '加绒内里，冬天看台必备。'],
  ['看球零食大礼包', 1500, 200, 1, '薯片、坚果、肉脯共8袋。'],
];
/**
 * Id and cover follow from the place in the list. A ware put in the middle would shift the ids and
 * pictures of those after it, so new ones belong at the end.
 */
export const wares: Ware[] = wareTexts.map(([title, silver, stock, limit, ...body], i) => ({
  id: i + 1,
  title,
  cover: picture('shop', i),
  body: body.map((text) => `<p>${text}</p>`).join(''),
  silver,
  stock,
  limit,
}));
