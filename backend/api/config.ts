// Configuration and dictionary, which clients read at start.
import {
  AnchorGrade,
  ConfigUrl,
  RoomType,
  ServiceInfo,
  UserGrade,
  VerisonInfo,
  VideoConfig,
} from '../../app/model/config';
import { jsonText, Refusal, type Api } from '../api';
import { withOddEntries } from '../liberties';
import { settings } from '../settings';
import {
  anchorLevels,
  minWager,
  newsTypes,
  roomTypes,
  signInRewards,
  storyTypes,
  taskRules,
  userLevels,
  watchSteps,
  type Category,
} from '../world/catalogue';
import { basketballCompetitions, footballCompetitions, type Competition } from '../world/match_texts';
import { ballTypes } from '../world/matches';
import { reasons } from '../world/purse';

/**
 * Serves the start-up configuration and a dictionary of texts and settings looked up by key. The
 * address block and the dictionary are built once when the module loads, from the settings and the
 * world's catalogues, and are shared by all requests. The configuration around them is assembled
 * anew for each request, because it reads the release and the liberties from api.switches at that
 * moment. Values pass through the model's toJson where a model exists, so clients get the field
 * names that the codec writes.
 */
const MEGABYTE = 1024 * 1024;

/**
 * The order comes from the position in the list, starting at 1, and state is set after the spread,
 * so both win over anything of that name in the category. Moving an entry in the catalogue
 * therefore changes the order sent out.
 */
const categories = (list: Category[]) =>
  list.map((category, i) => RoomType.toJson(RoomType.create({ ...category, state: true, order: i + 1 })));

/**
 * Since this is computed at load, later changes to settings don't reach it. The addresses built
 * with a suffix rely on httpUrl ending in a slash, as in `${httpUrl}web/`.
 */
const url = ConfigUrl.toJson(
  ConfigUrl.create({
    id: 1,
    imUrl: settings.authority,
    apiUrl: settings.httpUrl,
    imgUrl: settings.httpUrl,
    resUrl: settings.httpUrl,
    webUrl: `${settings.httpUrl}web/`,
    pushUrl: settings.rtmpUrl,
    pullUrl: settings.flvUrl,
    chatUrl: `ws://${settings.authority}/im`,
    chatUploadUrl: `${settings.httpUrl}chat/`,
  }),
);

/**
 * Copies just these fields and adds the ball type, which tells the two sports apart once both
 * lists are joined under one dictionary key.
 */
const competitions = (list: Competition[], type: number) =>
  list.map(({ id, name, letter }) => ({ id, type, letter, name }));

/**
 * The paragraphs go in as raw HTML, which is what lets some of the texts carry <strong>; a literal
 * < or & would have to be escaped by hand.
 */
const page = (...paragraphs: string[]) => paragraphs.map((text) => `<p>${text}</p>`).join('');

/** Entries whose text holds JSON are decoded twice by clients; the others are a list, or HTML. */
const dictionary: Record<string, unknown> = {
  ios: jsonText({ check: false }),
  storyType: storyTypes,
  prophesy: jsonText({ minWager }),
  competition: [
    ...competitions(basketballCompetitions, ballTypes.basketball),
    ...competitions(footballCompetitions, ballTypes.football),
  ],
  videoConfig: jsonText(
    VideoConfig.toJson(
      VideoConfig.create({
        shortNumber: 10,
        shortDuration: 60,
        shortSize: 50 * MEGABYTE,
        longNumber: 5,
        longDuration: 600,
        longSize: 500 * MEGABYTE,
        videoExt: 'mp4|MP4|mov|MOV|webm',
        coverSize: 2 * MEGABYTE,
        coverExt: 'jpg|JPG|jpeg|JPEG|png|PNG',
        shootDuration: 15,
      }),
    ),
  ),
  kfxx: jsonText(
    ServiceInfo.toJson(
      ServiceInfo.create({
        time: '周一至周日 9:00-24:00',
        name: '小场',
        phone: '400-000-0000',
        wxids: 'qiuchang-kefu',
        imageUrl: 'images/face/08.jpg',
      }),
    ),
  ),
  yhxy: page(
    '<strong>欢迎使用本平台。</strong>使用前请阅读以下约定。',
    '一、账号仅限本人使用，请妥善保管验证码与密码。',
    '二、文明发言，理性看球，不发布违法、侮辱或广告内容。',
    '三、您发布的视频与评论归您所有，并允许平台展示。',
    '四、我们只收集提供服务所必需的信息，您可以随时申请注销账号。',
  ),
  czxy: page(
    '一、钻石用于打赏主播和参与直播间预言，不能兑换现金。',
    '二、充值成功后即时到账；如有延迟，请联系客服并提供订单号。',
    '三、未成年人请在监护人陪同下使用充值服务。',
  ),
  lxkf: page('工作时间内可在“我的—联系客服”中找到我们。'),
  yywfapp: page(
    '<strong>预言怎么玩？</strong>',
    '一、主播发起预言后，在倒计时结束前选择一方并投入钻石。',
    `二、每次投入为10的倍数，且不低于${minWager}钻石，每个预言只能参与一次。`,
    '三、猜对按赔率返还；流局时原数退回。',
  ),
  zbgf: page('一、着装得体，语言文明。', '二、不得转播未获授权的内容。', '三、不得引导观众进行场外交易。'),
  qrqd: jsonText(Object.fromEntries(signInRewards.map((reward, i) => [`day${i + 1}`, reward]))),
  mrrw: jsonText({
    ...Object.fromEntries(
      Object.entries(taskRules).map(([task, { total, silver }]) => [
        task,
        { total, silver, state: true, items: [] },
      ]),
    ),
    watchVideo: { total: 1, silver: 0, state: true, items: watchSteps },
  }),
  sliverType: jsonText(Object.fromEntries(Object.values(reasons).map(({ type, title }) => [type, title]))),
  dailyTask: page('每天零点刷新，完成任务即可领取积分。'),
};

export function configRoutes(api: Api) {
  api.get('config', () => {
    // Grade and id are counted from the list position: the first level gets 1. Inserting a level
    // in the middle renumbers all that follow, so new ones change the meaning of numbers already
    // sent to clients.
    const config = {
      anchorGrade: anchorLevels.map((level, i) =>
        AnchorGrade.toJson({ grade: i + 1, ...level, explain: '' }),
      ),
      roomType: categories(roomTypes),
      // Clients put "推荐" first themselves.
      newsType: categories(newsTypes.filter((type) => type.id !== 0)),
      userGrade: userLevels.map((level, i) => UserGrade.toJson({ id: i + 1, ...level, explain: '' })),
      shortVideoType: categories(storyTypes),
      url,
      version: VerisonInfo.toJson({
        id: '1',
        version: api.switches.release,
        title: `1.0.${api.switches.release}`,
        content: '修复已知问题，看球更流畅。',
        url: settings.httpUrl,
        force: false,
        addTime: 1_735_689_600,
      }),
    };
    // Applied to the finished object, so the switch affects the whole configuration and not the
    // dictionary route below.
    return api.switches.liberties.has('config') ? withOddEntries(config) : config;
  });

  api.get('config/dict', ({ fields }) => {
    const key = fields.text('key');
    // Asks for own keys, because a plain lookup would also find inherited names such as "toString"
    // and answer with a function instead of refusing.
    if (!Object.hasOwn(dictionary, key)) throw new Refusal('参数错误！');
    return dictionary[key];
  });
}
