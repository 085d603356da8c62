import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { DioManager, type Fields } from '../../http/dio_manager';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Recommend } from '../../model/recommend';
import { UserInfo } from '../../model/user_info';
import { pageStack } from '../../routers/page_stack';
import { AnchorInfoPage, GoodLookingDetailPage, LivingRoomVerticalPage } from '../../routers/pages';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { SpUtil } from '../../platform/sp_util';
import { HomeLivingRoomListController, RECOMMENDED } from './home_living_room_list_controller';
import { HomeTabBarState } from './home_tab_bar_state';
import { openRecommend } from './open_recommend';
import { SEARCH_INSTRUCTION } from './hot_keywords';

/** What the backend answers, by address; everything else is an empty list. */
let answers: Record<string, unknown>;
let asked: { url: string; data: Fields }[];
const wait = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(async () => {
  vi.useFakeTimers();
  answers = {};
  asked = [];
  vi.spyOn(DioManager.prototype, 'get').mockImplementation((url, data = {}) => {
    asked.push({ url, data });
    return { settled: Promise.resolve({ ok: true, text: JSON.stringify(answers[url] ?? []) }) };
  });
  await SpUtil.getInstance();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  runInAction(() => pageStack.entries.clear());
});

test('the recommended tab asks for everything at each refresh, another only for its rooms', async () => {
  const recommended = new HomeLivingRoomListController(RECOMMENDED);
  const football = new HomeLivingRoomListController(7);
  football.initState();
  expect(asked).toMatchObject([{ url: ServiceUrl.GET_CLASSIFY, data: { page: 1, num: 20, roomTypeId: 7 } }]);
  asked = [];
  recommended.initState();
  await wait();
  expect(asked.map(({ url }) => url).toSorted()).toEqual(
    [
      ServiceUrl.GET_CLASSIFY,
      ServiceUrl.GET_RECOMMEND_LIST,
      ServiceUrl.GET_RECOMMEND_NEWS_DEFAULT,
      ServiceUrl.GET_HOT_ANCHOR,
      ServiceUrl.GET_GAME_CURRENT,
    ].toSorted(),
  );
  expect(asked[0].data.roomTypeId).toBeUndefined();

  // Follows change the hot anchors; an empty answer doesn't take them away.
  asked = [];
  answers[ServiceUrl.GET_HOT_ANCHOR] = [{ id: '1' }];
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('1', true));
  await wait();
  answers[ServiceUrl.GET_HOT_ANCHOR] = [];
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('1', false));
  await wait();
  expect(asked.map(({ url }) => url)).toEqual([ServiceUrl.GET_HOT_ANCHOR, ServiceUrl.GET_HOT_ANCHOR]);
  expect(recommended.hotAnchorList.map(({ id }) => id)).toEqual(['1']);
  recommended.dispose();
  football.dispose();
});

test.each([
  [1, AnchorInfoPage],
  [2, LivingRoomVerticalPage],
  [3, GoodLookingDetailPage],
  [4, undefined],
])('a banner of type %i opens what it points to', async (type, page) => {
  answers = { [ServiceUrl.GET_LIVE]: { id: '9', layout: 2 }, [ServiceUrl.GET_STORY]: { id: '9' } };
  const banner = Recommend.create({ type, linkId: '9&x' });
  await Promise.all(type === 1 ? [openRecommend(banner)] : [openRecommend(banner), openRecommend(banner)]);
  expect(
    pageStack.entries.filter(({ isClosing }) => !isClosing).map(({ route }) => route.element.type),
  ).toEqual(page ? [page] : []);
  for (const { data } of asked) expect(Object.values(data)).toEqual(['9&x']);
});

test('room types that come late are taken in; those that were there stay as they were', () => {
  SpUtil.putObjectList('roomType', null);
  const atFirstLaunch = new HomeTabBarState();
  atFirstLaunch.show();
  SpUtil.putObjectList('roomType', [{ id: 5, name: '网球' }]);
  const header = new HomeTabBarState();
  header.show();
  SpUtil.putObjectList('roomType', [{ id: 6, name: '台球' }]);
  expect(atFirstLaunch.roomTypes.map(({ id }) => id)).toEqual([RECOMMENDED, 6]);
  expect(header.roomTypes.map(({ id, name }) => [id, name])).toEqual([
    [RECOMMENDED, '推荐'],
    [5, '网球'],
  ]);
});

test('the hint goes round the hot keywords, a quarter of a minute each', async () => {
  answers[ServiceUrl.GET_RECOMMEND_LIST] = [{ title: '一' }, { title: '二' }];
  const header = new HomeTabBarState();
  expect(header.hint).toBe(SEARCH_INSTRUCTION);
  header.initState();
  await wait();
  const hints = [header.hint];
  for (let turn = 0; turn < 2; turn++) {
    await wait(15_000);
    hints.push(header.hint);
  }
  expect(hints).toEqual(['一', '二', '一']);
});

test('home begins with what its user saw at last, and shows it to nobody else', async () => {
  answers[ServiceUrl.GET_CLASSIFY] = [{ id: '1', isFollow: true }];
  const recalled = () => {
    const home = new HomeLivingRoomListController(RECOMMENDED);
    return [home.recall(), home.liveList.rows.map(({ id }) => id)];
  };
  signedIn.save(UserInfo.create({ id: 'ann', token: 't' }));
  await new HomeLivingRoomListController(RECOMMENDED).refresh();
  expect(recalled()).toEqual([true, ['1']]);
  signedIn.forget();
  expect(recalled()).toEqual([false, []]);
  // An answer to somebody who has signed out meanwhile isn't the next one's.
  signedIn.save(UserInfo.create({ id: 'bob', token: 't' }));
  const late = new HomeLivingRoomListController(RECOMMENDED).refresh();
  signedIn.forget();
  await late;
  expect(recalled()).toEqual([false, []]);
});
