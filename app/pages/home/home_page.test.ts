import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OnRefreshFollowStatusEvent } from '../../eventbus/events';
import { asked, backendAnswers } from '../../http/backend_for_test';
import { signedIn } from '../../http/signed_in';
import { Recommend } from '../../model/recommend';
import { UserInfo } from '../../model/user_info';
import { pageStack } from '../../routers/page_stack';
import { AnchorInfoPage, GoodLookingDetailPage, LivingRoomVerticalPage } from '../../routers/pages';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { HomeLivingRoomListController, RECOMMENDED } from './home_living_room_list_controller';
import { HomeTabBarState } from './home_tab_bar_state';
import { openRecommend } from './open_recommend';
import { SEARCH_INSTRUCTION } from './hot_keywords';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

let answers: Record<string, unknown>;
const requests = () => asked.map(({ request }) => request.replace('GET ', ''));
const paths = () => requests().map((request) => request.replace(/\?.*/, ''));
const wait = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(async () => {
  vi.useFakeTimers();
  answers = {};
  asked.length = 0;
  backendAnswers(answers, []);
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
  expect(requests()).toEqual([expect.stringMatching(/^live\/list\?page=1&num=20&roomTypeId=7&/)]);
  asked.length = 0;
  recommended.initState();
  await wait();
  expect(paths().toSorted()).toEqual(
    ['live/list', 'recommend/list', 'recommend/news/default', 'anchor/hot', 'match/runing'].toSorted(),
  );
  expect(requests()[0]).not.toContain('roomTypeId');

  // Follows change the hot anchors; an empty answer doesn't take them away.
  asked.length = 0;
  answers['GET anchor/hot'] = [{ id: '1' }];
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('1', true));
  await wait();
  answers['GET anchor/hot'] = [];
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('1', false));
  await wait();
  expect(paths()).toEqual(['anchor/hot', 'anchor/hot']);
  expect(recommended.hotAnchorList?.map(({ id }) => id)).toEqual(['1']);
  recommended.dispose();
  football.dispose();
});

test('a banner that fails again and again is asked for with every return, but spoken of only to who pulls', async () => {
  toasts.hide();
  answers['GET recommend/list'] = [500, ''];
  const home = new HomeLivingRoomListController(RECOMMENDED);
  void home.start();
  await wait();
  home.fillGaps();
  await wait();
  expect([paths().filter((path) => path === 'recommend/list').length, toasts.message]).toEqual([2, '']);
  await home.refresh();
  await wait();
  expect(toasts.message).toContain('500');
});

test('rooms that could not be refreshed are asked for again with the next return', async () => {
  answers['GET live/list'] = [{ id: '1' }];
  const home = new HomeLivingRoomListController(RECOMMENDED);
  void home.start();
  await wait();
  answers['GET live/list'] = [500, ''];
  await home.refresh();
  answers['GET live/list'] = [{ id: '2' }];
  home.fillGaps();
  await wait();
  expect(home.liveList.rows.map(({ id }) => id)).toEqual(['2']);
});

test('after an outage each part is asked for until it has come or is said to be empty', async () => {
  toasts.hide();
  const home = new HomeLivingRoomListController(RECOMMENDED);
  const parts = () => [home.recommendList, home.newsList, home.matches.gameList, home.hotAnchorList];
  backendAnswers({}, null);
  void home.start();
  await wait();
  // As the notice in place of the rooms does by itself.
  void home.retry();
  await wait();
  expect(parts()).toEqual([null, null, null, null]);
  backendAnswers({ 'GET live/list': [{ id: '1' }], 'GET anchor/hot': [503, ''] }, []);
  void home.retry();
  await wait();
  expect([home.liveList.rows.length, ...parts()]).toEqual([1, [], [], [], null]);
  backendAnswers({ 'GET anchor/hot': [{ id: '2' }] }, []);
  home.fillGaps();
  await wait();
  expect([home.hotAnchorList?.length, toasts.message]).toEqual([1, '']);
  asked.length = 0;
  home.fillGaps();
  expect(asked).toEqual([]);
});

test.each([
  [1, AnchorInfoPage],
  [2, LivingRoomVerticalPage],
  [3, GoodLookingDetailPage],
  [4, undefined],
])('a banner of type %i opens what it points to', async (type, page) => {
  backendAnswers({ 'GET live': { id: '9', layout: 2 }, 'GET story': { id: '9' } });
  const banner = Recommend.create({ type, linkId: '9&x' });
  await Promise.all(type === 1 ? [openRecommend(banner)] : [openRecommend(banner), openRecommend(banner)]);
  expect(
    pageStack.entries.filter(({ isClosing }) => !isClosing).map(({ route }) => route.element.type),
  ).toEqual(page ? [page] : []);
  for (const request of requests()) expect(request).toMatch(/^\w+\?\w+=9%26x$/);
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
  answers['GET recommend/list'] = [{ title: '一' }, { title: '二' }];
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
  answers['GET live/list'] = [{ id: '1', isFollow: true }];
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
  // Before the first sign-in there was nothing private.
  await new HomeLivingRoomListController(RECOMMENDED).refresh();
  signedIn.save(UserInfo.create({ id: 'cat', token: 't' }));
  expect(recalled()).toEqual([true, ['1']]);
});
