// Pages that are opened by name: three that take an argument, and the paths of the app's address.
import { AnchorEntity } from '../model/anchor_entity';
import type { GameModel } from '../model/game_model';
import { debugLog } from '../platform/debug_log';
import { CustomRoute, type PageEntry, type Route, pageStack } from './page_stack';
import {
  GameDetailPage,
  GameScoreSelect,
  HomeSearchPage,
  IndexPage,
  LivingRoomWithProphesyPage,
  SettingPage,
} from './pages';

const settings = () => CustomRoute(SettingPage, {});

const Routes = {
  named: {
    // Never opened from outside: the argument is a record of the match lists.
    '/game/detail': (argument) => CustomRoute(GameDetailPage, { argument: argument as GameModel }),
    '/live': (argument) =>
      CustomRoute(LivingRoomWithProphesyPage, { anchor: AnchorEntity.fromJson(argument) }),
    '/game/competition/select': () => CustomRoute(GameScoreSelect, {}),
  } satisfies Record<string, (argument: unknown) => Route>,

  paths: {
    '/indexpage': () => CustomRoute(IndexPage, {}),
    '/homesearch': () => CustomRoute(HomeSearchPage, {}),
    '/settingpage': settings,
    '/feedbackpage': settings,
    '/changeNickNamePage': settings,
    '/changeDescPage': settings,
    '/personinfoPage': settings,
    '/personMyFollowPage': settings,
    '/personFanPage': settings,
    '/chatPage': settings,
    '/weiboPublishPage': settings,
    '/weiboPublishAtUsrPage': settings,
    '/weiboPublishTopicPage': settings,
  } satisfies Record<string, () => Route>,
};

const table = new Map<string, (argument: unknown) => Route>([
  ...Object.entries(Routes.paths),
  ...Object.entries(Routes.named),
]);

/** Opens the page of that name; null when there is none. */
export function pushNamed(name: string, argument?: unknown): PageEntry | null {
  const route = table.get(name);
  if (!route) {
    debugLog('route not found!');
    return null;
  }
  return pageStack.push(route(argument));
}
