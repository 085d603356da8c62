// The launch picture, while the configuration loads. It gives way to the index page after 5 s at the latest.
import { runInAction } from 'mobx';
import { Constant } from '../constant/constant';
import { ask } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { readList, readOr, readSettings } from '../model/codec';
import { AnchorGrade, ConfigUrl, RoomType, UserGrade, VerisonInfo } from '../model/config';
import { agent } from '../platform/agent';
import { device } from '../platform/device';
import { growingPause } from '../platform/growing_pause';
import { network } from '../platform/network';
import { usePageState } from '../routers/page_context';
import { CustomRoute, pageStack } from '../routers/page_stack';
import { HomePage, IndexPage } from '../routers/pages';
import { ownPicture } from '../utils/pictures';
import { Lifetime } from '../eventbus/lifetime';
import { SpUtil } from '../platform/sp_util';
import { signedIn } from '../http/signed_in';
import { askForHomeAhead } from './home/home_living_room_list_controller';
import { loadVideoSettings } from './video/video_settings';

const FIRST_LAUNCH_STAY = 2000;
const PATIENCE = 5000;
const FIRST_PAUSE = 5000;
const LONGEST_PAUSE = 60_000;
const ADDRESSES = 'configUrl';

type JsonMap = Record<string, unknown>;

interface WhatFollows {
  /** Its first answers needn't wait for the configuration. True when there is something to see before they come. */
  askAhead(): boolean;
  /** Under the picture. */
  buildIndex(): void;
  showIndex(): void;
}

export class SplashPageState {
  private readonly life = new Lifetime();
  private isShown = true;
  private isIndexBuilt = false;
  private isLeaving = false;
  /** Milliseconds after the app's start. */
  private staysUntil = 0;

  constructor(private readonly next: WhatFollows) {}

  initState(): void {
    void this.openStore();
    if (device.isIOS) this.check();
    this.life.after(PATIENCE, () => this.goOn());
  }

  dispose(): void {
    this.isShown = false;
    this.life.end();
  }

  private async openStore(): Promise<void> {
    await SpUtil.getInstance();
    agent.keep();
    signedIn.reload();
    if (SpUtil.getBool('firstOpen', true)) {
      SpUtil.putBool('firstOpen', false);
      this.staysUntil = FIRST_LAUNCH_STAY;
    }
    void this.getConfig();
    const isKnown = this.next.askAhead();
    // Only a few requests go out at once, so those come last that no first screen needs.
    void loadVideoSettings();
    // While the answers are on their way there is time to draw.
    if (!readAddresses()) return;
    if (isKnown) this.goOn(false);
    else this.buildIndex();
  }

  /** Whether the app is under review, which hides everything about coins. */
  check(): void {
    this.readSettings(`${ServiceUrl.GET_DICT}?key=ios`, (flags) => {
      Constant.check = flags.check === true;
    });
  }

  private readSettings(url: string, store: (settings: JsonMap) => void): void {
    void ask.get(url, {}, readSettings).then((settings) => {
      const { value } = settings.ok ? settings : { value: null };
      if (value) runInAction(() => store(value));
    });
  }

  /** Without it there are neither pictures nor chats, so a failure is followed by another try, however late. */
  async getConfig(failures = 0): Promise<void> {
    const config = await ask.get(ServiceUrl.GET_CONFIG, {}, storeConfig);
    this.goOn(!config.ok);
    if (config.ok) return;
    const waiting = new Lifetime();
    const askAgain = () => {
      waiting.end();
      void this.getConfig(failures + 1);
    };
    waiting.after(growingPause(failures, FIRST_PAUSE, LONGEST_PAUSE), askAgain);
    waiting.add(network.onReturn(askAgain));
  }

  /** Opens the index page, once. Without a configuration there is no release to offer either. */
  private goOn(withoutConfig = true): void {
    if (withoutConfig) SpUtil.putObject('verisonInfo', VerisonInfo.toJson(VerisonInfo.create()));
    if (!this.isShown || this.isLeaving) return;
    this.isLeaving = true;
    this.buildIndex();
    const left = this.staysUntil - performance.now();
    if (left > 0) this.life.after(left, this.next.showIndex);
    else this.next.showIndex();
  }

  private buildIndex(): void {
    if (this.isIndexBuilt) return;
    this.isIndexBuilt = true;
    this.next.buildIndex();
  }
}

function takeAddresses(url: ConfigUrl): void {
  runInAction(() => {
    Constant.pictureUrl = url.imgUrl || Constant.pictureUrl;
    Constant.imUrl = url.imUrl || Constant.imUrl;
    Constant.webUrl = url.webUrl || Constant.webUrl;
    Constant.chatUrl = url.chatUrl || Constant.chatUrl;
    Constant.chatUploadUrl = url.chatUploadUrl || Constant.chatUploadUrl;
  });
}

/** Those of the last launch hold until the new ones come. False at the first. */
function readAddresses(): boolean {
  const stored = SpUtil.getObject(ADDRESSES);
  if (stored) takeAddresses(ConfigUrl.fromJson(stored));
  return stored !== null;
}

/** Throws without addresses: there are neither pictures nor chats then. Whatever else is missing costs nothing else. */
export function storeConfig(json: unknown): void {
  const config = readSettings(json) ?? {};
  const lists = {
    anchorGrade: () => AnchorGrade.listFromJson(config.anchorGrade).map(AnchorGrade.toJson),
    roomType: () => RoomType.listFromJson(config.roomType).map(RoomType.toJson),
    newsType: () => RoomType.listFromJson(config.newsType).map(RoomType.toJson),
    // Each stands for the level of its place, so that none may be missing.
    userGrade: () =>
      readList(config.userGrade, (grade) => readOr(UserGrade.create(), () => UserGrade.fromJson(grade))).map(
        UserGrade.toJson,
      ),
    glVideoType: () =>
      [RoomType.create({ name: '推荐' }), ...RoomType.listFromJson(config.shortVideoType)].map(
        RoomType.toJson,
      ),
  };
  for (const [key, read] of Object.entries(lists)) SpUtil.putObjectList(key, readOr([], read));
  const release = readOr(VerisonInfo.create(), () => VerisonInfo.fromJson(config.version));
  SpUtil.putObject('verisonInfo', VerisonInfo.toJson(release));
  if (release.version !== null) device.learnNewest(release.version);

  storeAddresses(config.url);
}

function storeAddresses(json: unknown): void {
  const url = ConfigUrl.fromJson(json);
  takeAddresses(url);
  SpUtil.putObject(ADDRESSES, ConfigUrl.toJson(url));
}

/** They move while the app stays open for days. The rest holds until the next start. */
export const renewAddresses = () =>
  ask.get(ServiceUrl.GET_CONFIG, {}, (json) => storeAddresses(readSettings(json)?.url));

export function SplashPage() {
  usePageState((page) => {
    // Their code is here already. Asked for now, they are drawn without a sign of loading first.
    for (const next of [IndexPage, HomePage]) void next.preload();
    return new SplashPageState({
      askAhead: askForHomeAhead,
      buildIndex: () => pageStack.pushBelow(page, { ...CustomRoute(IndexPage, {}), transition: 'none' }),
      showIndex: page.close,
    });
  });
  // The same as in index.html, where it waits for no script.
  return <img src={ownPicture('load')} alt="" className="size-full bg-midnight object-cover" />;
}
