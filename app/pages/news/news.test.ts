// @vitest-environment jsdom
// An article while it is read, and the first tab of the news.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../../eventbus/event_bus_util';
import { OnRefreshFollowStatusEvent, OnRefreshShareEvent } from '../../eventbus/events';
import { News } from '../../model/news';
import { KeySingle } from '../../utils/key_single';
import { Elsewhere, asked, backendAnswers, open, signInAnn, startPhone, told, wait } from '../phone_for_test';
import { NewsDetailPageState } from './news_detail_page_state';
import { NewsRecommendPageState } from './news_recommend_page';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const article = { id: '7', uid: 'bob', typeId: 1, title: '绝杀', content: '<p>正文</p>', share: 3 };
const answers = {
  'GET news?id=7': article,
  'GET recommend/news/detail?newsId=7&typeId=1&num=3': [200, []],
  'GET dailyTask/watchNews/status': '1',
  'POST dailyTask/watchNews': { silver: 8 },
};
const rewards = () => asked.filter(({ request }) => request === 'POST dailyTask/watchNews').length;
let seen: number;
let state: NewsDetailPageState;

beforeEach(async () => {
  await startPhone();
  signInAnn();
  backendAnswers(answers);
  seen = 0.1;
  state = new NewsDetailPageState(open(Elsewhere, {}), News.create(article), () => seen);
});
afterEach(() => {
  state.dispose();
  vi.useRealTimers();
});

test('reading counts for two seconds, and on only for who gets on with the article', async () => {
  // All of it fits the screen.
  seen = 1.4;
  state.initState();
  await wait(15_000);
  expect(state.reward.progress).toBeCloseTo(0.2, 5);
  state.swipe();
  await wait(8_000);
  expect(rewards()).toBe(0);
  await wait(100);
  expect([rewards(), state.reward.won]).toEqual([1, 8]);
  await wait(20_000);
  expect(rewards()).toBe(1);
});

test('nothing counts under another page', async () => {
  state.initState();
  state.swipe();
  await wait(1000);
  seen = 1;
  open(Elsewhere, {});
  await wait(20_000);
  expect(rewards()).toBe(0);
});

test('an article that cannot be had anew stays, and hears of shares and follows', async () => {
  backendAnswers({ ...answers, 'GET news?id=7': [400, { message: '内容不存在或已删除' }] });
  state.initState();
  await wait();
  expect([state.news.content, told()]).toEqual(['<p>正文</p>', ['内容不存在或已删除']]);
  const { share } = state.news;
  HotEventBusUtils.fire(new OnRefreshShareEvent('news', '7'));
  HotEventBusUtils.fire(new OnRefreshShareEvent('story', '7'));
  HotEventBusUtils.fire(new OnRefreshFollowStatusEvent('bob', true));
  await wait();
  expect([state.news.share - share, state.news.isFollow]).toEqual([1, true]);
});

test('the first tab of the news waits until it is looked at; others load at once', async () => {
  const [first, football] = [0, 1].map((typeId) => new NewsRecommendPageState(typeId));
  first.initState();
  football.initState();
  await wait();
  const lists = () => asked.map(({ request }) => request).filter((each) => each.startsWith('GET news/list'));
  expect(lists()).toEqual(['GET news/list?page=1&num=10&typeId=1']);
  KeySingle.instance.newsRecommendKey.currentState?.getData();
  expect(lists()).toHaveLength(2);
  first.dispose();
  expect(KeySingle.instance.newsRecommendKey.currentState).toBe(null);
});
