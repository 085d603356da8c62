// The built-in emoji and the "[name]" codes that stand for them in texts.
import { Emoji } from '../model/emoji';

const PHRASES = (
  '笑 骂 抓狂 怒 坏笑 狂喜 色 酷 鼻血 委屈 困 吐舌 邪恶 乖巧 无语 亲亲 可爱 黑眼圈 ' +
  '惊吓 恐惧 嘻嘻 可怜 思考 白眼 晕 呸 不要脸 尴尬 吐血 恶心 吃瓜 加油 懵 脸红 害怕 点赞 ' +
  '差评 摇滚 OK 握手 鼓掌 握拳 比心 耶 合十 嘴唇 庆祝 火热 玫瑰 足球 篮球 台球 排球 高尔夫球 ' +
  '乒乓球 羽毛球 网球 奖杯 第一 第二 第三 啤酒 拳击 音乐 话筒 鸡腿 钻石 书本 铅笔 调色盘 红包 黄金 ' +
  '金币 喇叭 礼物 沙发 闪电 上升 下降 银行卡 cool'
)
  .split(' ')
  .map((name) => `[${name}]`);

const PAGE_SIZE = 18;
/** Of one text. What follows is shown as it was typed. */
const MOST_CODES = 50;

function idOf(row: number): number {
  if (row === 1 || row > 44) return 1001;
  return row < 35 ? 1001 + row : 1966 + row;
}

function emoji(phrase: string, index: number): Emoji {
  const url = `assets/images/emoji/${String(index + 1).padStart(2, '0')}.png`;
  return Emoji.create({ id: idOf(index + 1), phrase, url });
}

const byPhrase = new Map(PHRASES.map((phrase, index) => [phrase, emoji(phrase, index)]));

export const EmojiUtil = {
  /** The whole table; a copy of its own for every caller. */
  getList(): Emoji[] {
    return PHRASES.map(emoji);
  },

  /** The table as pages of a picker. */
  getEmoji(): Emoji[][] {
    const list = EmojiUtil.getList();
    const pages: Emoji[][] = [];
    while (list.length > 0) pages.push(list.splice(0, PAGE_SIZE));
    return pages;
  },

  /** Cuts a text into runs of text and emoji. */
  getEmojiTextList(text: string): (string | Emoji)[] {
    const pieces: (string | Emoji)[] = [];
    let shownTo = 0;
    let codes = 0;
    for (const { 0: code, index } of text.matchAll(/\[[^\]]*\]/g)) {
      if (++codes > MOST_CODES) break;
      const found = byPhrase.get(code);
      if (!found) continue;
      if (index > shownTo) pieces.push(text.slice(shownTo, index));
      pieces.push(found);
      shownTo = index + code.length;
    }
    if (shownTo < text.length) pieces.push(text.slice(shownTo));
    return pieces;
  },
};
