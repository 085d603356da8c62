// Competitions, towns, teams' and players' names of the matches. All are invented.

export const places = (
  '云港 临江 青岚 北原 望海 金沙湾 雾山 白石 长堤 星河湾 红枫 南屿 石门渡 东篱 鹿角 春溪 黑松林 银滩 沧浪 古塔 ' +
  '落霞 铜陵关 麦田 三桥 松涛 珊瑚 翠谷 雁回 月牙泉 凤栖 双塔 灯塔角 梅岭渡 风车镇 玉带河 石榴园 蓝礁 北斗山 ' +
  '橘子洲头 潮音 柳河口 大雪坪 七里滩 青铜门 琥珀湾 听涛 野渡 朝阳坡 鹤鸣 冰河'
).split(' ');
export const footballNicknames =
  '海燕 飞豹 铁骑 灰狼 灯塔 联合 蓝鲸 星火 竞技 猎鹰 城 游骑兵 红牛犊 流浪者 橡树 矿工 水手'.split(' ');
export const basketballNicknames =
  '闪电 巨鲨 野马 机长 极光 猛犸 飞刀 旋风 羚羊 骑鲸人 铁匠 雪豹 火车头'.split(' ');

export const surnames = [
  ...'陈林周吴徐孙胡朱高何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏',
];
export const givenNames = (
  '一帆 浩然 子昂 文博 天佑 小龙 嘉树 思远 大勇 凯 磊 飞 峰 宇航 志强 俊熙 星野 牧 川 承志 海 北辰 景行 ' +
  '之恒 铁柱 晓东 明轩 骁 立群 安澜 乐 鸣 长风 启 锐 泽宇 念平 向阳 锦程 默'
).split(' ');

export interface Competition {
  id: number;
  name: string;
  letter: string;
  color: string;
  /** Its ties are played out; teams come from all leagues. */
  cup?: true;
}

const colors = '#D9434E #3E6FB8 #1F9E8F #4C5BD4 #B8862B #7A4FB5 #5C9A34 #C2672D #2E7FA8 #A83E7A'.split(' ');

/** Each is its letter and its name; a star marks a cup. */
function competitions(firstId: number, list: string): Competition[] {
  return list.split(' ').map((entry, i) => ({
    id: firstId + i,
    letter: entry[0],
    name: entry.slice(1).replace('*', ''),
    color: colors[i % colors.length],
    ...(entry.endsWith('*') && { cup: true as const }),
  }));
}

export const footballCompetitions = competitions(
  101,
  'X星海超级联赛 B北境甲级联赛 H海岸杯* L蓝湾联赛 Q群岛冠军杯* Z中原足协杯* Q青年精英赛 G高原联赛 X星海甲 B北境超 ' +
    'C长河联赛 D东洲超 D东洲挑战杯* F枫叶联赛 F飞鸟岛甲 H环湖联赛 J金港超 J极北联赛 M麦浪联赛 N南屿超 N女子春季联赛 ' +
    'R日出海岸甲 S三江联赛 S山海杯* T铁路联赛 W望海超 X西岭联赛 Y雨林联赛 Y云上杯* Z珍珠海联赛',
);
export const basketballCompetitions = competitions(
  201,
  'D大洋职业联赛 H河谷篮球甲级 Q全城冠军赛 N女子星光联赛 D大学生挑战杯 B北境篮球超 C长堤夜赛 G港湾联盟 J金港篮球甲 ' +
    'L琉璃岛联赛 S三桥邀请赛 T天际篮球联盟 X雪国职业联赛 Y远东湾联赛 Z朝阳青年联赛',
);
