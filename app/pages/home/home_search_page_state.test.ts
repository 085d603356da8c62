import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Answer } from '../../http/ask';
import { DioManager, type Fields } from '../../http/dio_manager';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { UserInfo } from '../../model/user_info';
import { SpUtil } from '../../platform/sp_util';
import { HomeSearchPageState } from './home_search_page_state';
import { SEARCH_INSTRUCTION } from './hot_keywords';

interface Asked {
  url: string;
  data: Fields;
  answer: (value: unknown) => Promise<void>;
  fail: () => Promise<void>;
}
let asked: Asked[];

/** The latest request to that address. */
function request(url: string, key?: string): Asked {
  const found = asked.findLast((each) => each.url === url && (!key || each.data.key === key));
  if (!found) throw new Error(`nobody asked ${url} for ${key}`);
  return found;
}
const keysAsked = (url: string) => asked.filter((each) => each.url === url).map(({ data }) => data.key);
const found = (prefix: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({ id: `${prefix}${index}` }));

beforeEach(async () => {
  asked = [];
  vi.spyOn(DioManager.prototype, 'get').mockImplementation((url, data = {}) => {
    let settle: (answer: Answer<unknown>) => void;
    const settled = new Promise<Answer<unknown>>((resolve) => (settle = resolve));
    const end = async (answer: Answer<unknown>) => {
      settle(answer);
      await new Promise((resolve) => setTimeout(resolve));
    };
    asked.push({
      url,
      data,
      answer: (value) => end({ ok: true, value }),
      fail: () => end({ ok: false, message: '网络异常' }),
    });
    return settled;
  });
  await SpUtil.getInstance();
  SpUtil.putStringList('search_history ', null);
  SpUtil.putObjectList('searchHotKey', null);
});
afterEach(() => vi.restoreAllMocks());

function open(hint?: string) {
  const state = new HomeSearchPageState(hint);
  state.initState();
  return state;
}
const ids = (list: { id: string | null }[]) => list.map(({ id }) => id);

test('only what was submitted is searched, and late answers for the term before are dropped', async () => {
  const state = open();
  state.search('A');
  state.showTab(1);
  await request(ServiceUrl.GET_SEARCH_VIDEO).answer(found('A', 10));
  const total = request(ServiceUrl.GET_SEARCH_TOTAL);
  const rooms = request(ServiceUrl.GET_SEARCH_ROOM);
  state.type('B');
  expect(keysAsked(ServiceUrl.GET_SEARCH_ROOM)).toEqual(['A']);

  state.submit();
  expect([state.tab, ids(state.videos.results.rows)]).toEqual([0, []]);
  expect(keysAsked(ServiceUrl.GET_SEARCH_VIDEO)).toEqual(['A', 'B']);
  expect(keysAsked(ServiceUrl.GET_SEARCH_ANCHOR)).toEqual([]);
  await request(ServiceUrl.GET_SEARCH_ROOM, 'B').answer(found('B', 2));
  await request(ServiceUrl.GET_SEARCH_TOTAL, 'B').answer({ live: 2, video: 99, anchor: 100 });
  await rooms.answer(found('A', 3));
  await total.answer({ live: 3, video: 0, anchor: 0 });
  expect(ids(state.rooms.results.rows)).toEqual(['B0', 'B1']);
  expect(keysAsked(ServiceUrl.GET_SEARCH_RECOMMEND_ROOM)).toEqual(['B']);
  expect(state.tabTitles).toEqual(['直播(2)', '视频(99)', '用户(99+)']);
  state.search('C');
  expect(state.tabTitles).toEqual(['直播', '视频', '用户']);

  state.type('');
  await request(ServiceUrl.GET_SEARCH_RECOMMEND_ROOM).answer(found('C', 1));
  expect([state.term, ids(state.rooms.recommendations)]).toEqual(['', []]);
});

test('recommendations follow the last page, and a failed page is asked for again', async () => {
  const { rooms, search } = open();
  search('球');
  await request(ServiceUrl.GET_SEARCH_ROOM).answer(found('a', 10));
  expect(keysAsked(ServiceUrl.GET_SEARCH_RECOMMEND_ROOM)).toEqual([]);
  void rooms.results.loadMore();
  await request(ServiceUrl.GET_SEARCH_ROOM).fail();
  void rooms.results.loadMore();
  await request(ServiceUrl.GET_SEARCH_ROOM).answer([]);
  expect(asked.filter(({ url }) => url === ServiceUrl.GET_SEARCH_ROOM).map(({ data }) => data.page)).toEqual([
    1, 2, 2,
  ]);
  await request(ServiceUrl.GET_SEARCH_RECOMMEND_ROOM).answer(found('r', 3));
  expect([rooms.results.rows.length, rooms.showsRecommendations]).toEqual([10, true]);
});

test('a search stays for who has typed it, and leaves when somebody else signs in', async () => {
  const state = open();
  const signIn = (id: string) => signedIn.save(UserInfo.create({ id, token: id }));
  const shown = () => [state.text, state.term, ids(state.rooms.results.rows)];
  state.search('球');
  await request(ServiceUrl.GET_SEARCH_ROOM).answer(found('a', 1));
  const all = ['球', '球', ['a0']];
  signIn('ann');
  expect(shown()).toEqual(all);
  signedIn.forget();
  signIn('ann');
  expect(shown()).toEqual(all);
  signedIn.forget();
  signIn('bob');
  expect(shown()).toEqual(['', '', []]);
  expect(keysAsked(ServiceUrl.GET_SEARCH_ANCHOR)).toEqual([]);
  signedIn.forget();
});

test('the tabs of a search without a network get their counts once there is one', async () => {
  const state = open();
  state.search('球');
  await request(ServiceUrl.GET_SEARCH_TOTAL).fail();
  state.fillGaps();
  await request(ServiceUrl.GET_SEARCH_TOTAL).answer({ live: 0, video: 2, anchor: 0 });
  state.fillGaps();
  expect([state.tabTitles, keysAsked(ServiceUrl.GET_SEARCH_TOTAL)]).toEqual([
    ['直播', '视频(2)', '用户'],
    ['球', '球'],
  ]);
});

test('a search that failed can be repeated', async () => {
  const state = open();
  state.search('球');
  await request(ServiceUrl.GET_SEARCH_ROOM).fail();
  state.submit();
  expect(keysAsked(ServiceUrl.GET_SEARCH_ROOM)).toEqual(['球', '球']);
});

test('the history keeps each term once, the newest first', () => {
  SpUtil.putStringList('search_history ', ['篮球', '足球', '英超']);
  const state = open();
  expect(state.newestFirst).toEqual(['英超', '足球', '篮球']);
  state.search('足球');
  expect(state.newestFirst).toEqual(['足球', '英超', '篮球']);
  const another = open();
  another.type('网球 ');
  another.submit();
  another.type('  ');
  another.submit();
  state.removeFromHistory('英超');
  expect(open().newestFirst).toEqual(['网球', '足球', '篮球']);
  signedIn.save(UserInfo.create({ id: 'ann' }));
  expect(open().newestFirst).toEqual([]);
  signedIn.forget();
  state.clearHistory();
  expect(open().newestFirst).toEqual([]);
});

test.each([
  ['德比', '德比'],
  [SEARCH_INSTRUCTION, ''],
  [undefined, ''],
])('an empty field with the hint %s searches "%s"', (hint, term) => {
  const state = open(hint);
  state.submit();
  expect([state.term, state.newestFirst]).toEqual([term, term ? [term] : []]);
});

test('hot keywords are those of the home page until newer ones come', async () => {
  SpUtil.putObjectList('searchHotKey', [{ title: '绝杀' }]);
  const state = open();
  expect([...state.hotKeywords]).toEqual(['绝杀']);
  await request(ServiceUrl.GET_RECOMMEND_LIST).answer([{ title: '三分' }, { title: '加时' }]);
  expect([...state.hotKeywords]).toEqual(['三分', '加时']);
});
