// Countries and areas with their dial codes. Accounts are keyed by these codes, also by the few that are odd:
// changing one locks people out.

export interface Country {
  name: string;
  /** Digits only. */
  code: string;
  /** Under which it stands in the list; "☆" for the hot ones. */
  letter: string;
}

const TABLE: Readonly<Record<string, string>> = {
  A:
    '安哥拉 244, 阿富汗 93, 阿尔巴尼亚 355, 阿尔及利亚 213, 安道尔共和国 376, 安圭拉岛 1264, ' +
    '安提瓜和巴布达 1268, 阿根廷 54, 阿森松 247, 澳大利亚 61, 奥地利 43, 阿塞拜疆 994, 埃及 20, ' +
    '爱沙尼亚 372, 埃塞俄比亚 251, 爱尔兰 353, 澳门 853, 阿曼 968, 阿拉伯联合酋长国 971',
  B:
    '巴哈马 1242, 巴林 973, 巴巴多斯 1246, 白俄罗斯 375, 比利时 32, 伯利兹 501, 贝宁 229, 百慕大群岛 1441, ' +
    '玻利维亚 591, 博茨瓦纳 267, 巴西 55, 保加利亚 359, 布基纳法索 226, 布隆迪 257, 冰岛 354, 巴基斯坦 92, ' +
    '巴拿马 507, 巴布亚新几内亚 675, 巴拉圭 595, 波兰 48, 波多黎各 1787',
  C: '朝鲜 850',
  D: '丹麦 45, 多米尼加共和国 1890, 德国 49, 东萨摩亚(美) 684, 多哥 228',
  E: '厄瓜多尔 593, 俄罗斯 7',
  F: '斐济 679, 芬兰 358, 法国 33, 法属圭亚那 594, 菲律宾 63, 法属玻利尼西亚 689',
  G:
    '哥伦比亚 57, 刚果 242, 哥斯达黎加 506, 古巴 53, 冈比亚 220, 格鲁吉亚 995, 格林纳达 1809, 关岛 1671, ' +
    '圭亚那 592',
  H: '海地 509, 洪都拉斯 504, 哈萨克斯坦 327, 韩国 82, 荷属安的列斯 599, 荷兰 31',
  J:
    '加拿大 1, 捷克 420, 吉布提 253, 加蓬 241, 加纳 233, 几内亚 224, 柬埔寨 855, 吉尔吉斯坦 331, ' +
    '津巴布韦 263, 几内亚比绍共和国 245',
  K: '开曼群岛 1345, 库克群岛 682, 科特迪瓦 225, 肯尼亚 254, 科威特 965, 卡塔尔 974',
  L:
    '老挝 856, 拉脱维亚 371, 黎巴嫩 961, 莱索托 266, 利比里亚 231, 利比亚 218, 列支敦士登 423, 立陶宛 370, ' +
    '卢森堡 352, 留尼旺 262, 罗马尼亚 40',
  M:
    '孟加拉国 880, 缅甸 95, 马达加斯加 261, 马拉维 265, 马来西亚 60, 马尔代夫 960, 马里 223, 马耳他 356, ' +
    '马里亚那群岛 1670, 马提尼克 596, 毛里求斯 230, 墨西哥 52, 摩尔多瓦 373, 摩纳哥 377, 蒙古 976, ' +
    '蒙特塞拉特岛 1664, 摩洛哥 212, 莫桑比克 258, 秘鲁 51, 美国 1, 毛里塔尼亚 222',
  N:
    '纳米比亚 264, 瑙鲁 674, 尼泊尔 977, 尼加拉瓜 505, 尼日尔 227, 尼日利亚 234, 挪威 47, 南非 27, ' +
    '南斯拉夫 381',
  P: '葡萄牙 351',
  R: '日本 81, 瑞典 46, 瑞士 41',
  S:
    '塞浦路斯 357, 萨尔瓦多 503, 圣卢西亚 1758, 圣文森特岛 1784, 圣马力诺 378, 圣多美和普林西比 239, ' +
    '沙特阿拉伯 966, 塞内加尔 221, 塞舌尔 248, 塞拉利昂 232, 斯洛伐克 421, 斯洛文尼亚 386, 所罗门群岛 677, ' +
    '索马里 252, 斯里兰卡 94, 圣卢西亚 1758, 圣文森特 1784, 苏丹 249, 苏里南 597, 斯威士兰 268',
  T:
    '台湾省 886, 塔吉克斯坦 992, 坦桑尼亚 255, 泰国 66, 汤加 676, 特立尼达和多巴哥 1809, 突尼斯 216, ' +
    '土耳其 90, 土库曼斯坦 993',
  W: '文莱 673, 危地马拉 502, 乌干达 256, 乌克兰 380, 乌拉圭 598, 乌兹别克斯坦 233, 委内瑞拉 58',
  X: '希腊 30, 香港 852, 匈牙利 36, 新西兰 64, 西萨摩亚 685, 新加坡 65, 西班牙 34, 叙利亚 963',
  Y:
    '亚美尼亚 374, 印度 91, 印度尼西亚 62, 伊朗 98, 伊拉克 964, 以色列 972, 意大利 39, 牙买加 1876, ' +
    '约旦 962, 英国 44, 越南 84, 也门 967',
  Z: '中非共和国 236, 乍得 235, 智利 56, 中国 86, 直布罗陀 350, 扎伊尔 243, 赞比亚 260',
};

function read(letter: string, entries: string): Country[] {
  return entries.split(', ').map((entry) => {
    const [name, code] = entry.split(' ');
    return { name, code, letter };
  });
}

export const datas: readonly Country[] = Object.entries(TABLE).flatMap(([letter, entries]) =>
  read(letter, entries),
);

export const hotCountries: readonly Country[] = read(
  '☆',
  '中国 86, 中国香港 852, 中国台湾 886, 中国澳门 853',
);

/** Splits a number as phones hand it on, "+86 137 …", into its dial code and the rest; null without a known code. */
export function splitNumber(international: string): { code: string; rest: string } | null {
  const [first = ''] = international.replace(/^\+/, '').split(/\D/);
  const digits = international.replace(/\D/g, '');
  const codes = datas.map(({ code }) => code).filter((code) => digits.startsWith(code));
  const code = codes.find((each) => each === first) ?? codes.toSorted((a, b) => b.length - a.length)[0];
  return code ? { code, rest: digits.slice(code.length) } : null;
}

/** Of the letter bar. */
export const LETTERS = [...'☆ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
