import { expect, test, vi } from 'vitest';
import { type Answer, ask, rowsOf } from '../http/ask';
import { backendAnswers } from '../http/backend_for_test';
import { always, int, record } from '../model/codec';
import { UNREADABLE } from '../platform/transport';
import { PagedList } from './paged_list';
import { toasts } from './toast_util';

vi.mock('../platform/transport');
vi.mock('../platform/debug_log');

interface Row {
  id: number;
  likes?: number;
}

const rows = (...ids: number[]): Answer<Row[]> => ({ ok: true, value: ids.map((id) => ({ id })) });
const failure: Answer<Row[]> = { ok: false, message: '网络异常' };

/** A list whose requests are answered by hand, in any order. */
function setUp(pageSize?: number, keepsPlace?: (row: Row) => boolean) {
  const requests: {
    page: number;
    answer: (answer: Answer<Row[]>) => Promise<void>;
    fail: (fault: Error) => void;
  }[] = [];
  const list = new PagedList<Row>({
    id: (row) => row.id,
    pageSize,
    keepsPlace,
    load: (page) =>
      new Promise((resolve, reject) => {
        const answer = async (value: Answer<Row[]>) => {
          resolve(value);
          await vi.waitFor(() => {});
        };
        requests.push({ page, answer, fail: reject });
      }),
  });
  return {
    list,
    ids: () => list.rows.map(({ id }) => id),
    pages: () => requests.map(({ page }) => page),
    answer: (value: Answer<Row[]>, request = requests.length - 1) => requests[request]?.answer(value),
    fail: (fault: Error) => requests.at(-1)?.fail(fault),
  };
}

test('a page that failed is asked for again, and no row is lost or doubled', async () => {
  const { list, ids, pages, answer } = setUp();
  void list.refresh();
  expect(list.isFirstLoad).toBe(true);
  await answer(rows(1, 2));
  void list.loadMore();
  void list.loadMore();
  await answer(failure);
  expect(list).toMatchObject({ page: 1, failure: '网络异常', isLoading: false, hasMore: true });
  expect(toasts.message).toBe('网络异常');
  void list.retry();
  expect(list.failure).toBe('');
  await answer(rows(2, 3, 4));
  expect(ids()).toEqual([1, 2, 3, 4]);
  void list.loadMore();
  await answer(rows());
  expect(list.hasMore).toBe(false);
  await list.loadMore();
  expect(pages()).toEqual([1, 2, 2, 3]);
});

test.each<[string, (page: number) => Answer<Row[]>, number[], number]>([
  ['repeats its last page', (page) => (page < 3 ? rows(page, page + 1) : rows(2, 3)), [1, 2, 3], 4],
  ['ignores the page', () => rows(1, 2), [1, 2], 3],
  // Two rows have come in front since the first page was read.
  [
    'has moved on by a page',
    (page) => [rows(1, 2), rows(1, 2), rows(3, 4), rows()][page - 1]!,
    [1, 2, 3, 4],
    4,
  ],
  ['sends a row that cannot be read', (page) => ({ ...rows(page), rowsSent: 3 - page }), [1, 2], 2],
])('a backend that %s is asked until there is no more', async (_, load, expected, requests) => {
  const asked = vi.fn(async (page: number) => load(page));
  const list = new PagedList<Row>({ id: (row) => row.id, pageSize: 2, load: asked });
  await list.refresh();
  for (let scroll = 0; scroll < 9; scroll++) await list.loadMore();
  expect([list.rows.map(({ id }) => id), asked.mock.calls.length]).toEqual([expected, requests]);
});

test.each<[string, unknown[][], object]>([
  [
    'on the first page say why nothing is there',
    [[{ id: '1' }, { id: '2' }]],
    { isEmpty: false, failure: UNREADABLE, page: 0 },
  ],
  [
    'in the middle hide nothing that follows, and at the end they end it',
    [[{ id: 1 }, { id: '2' }], [{ id: '3' }, null], [{ id: 5 }, { id: 6 }], [{ id: '7' }]],
    { rows: [{ id: 1 }, { id: 5 }, { id: 6 }], failure: '', hasMore: false },
  ],
])('rows that cannot be read %s', async (_, pages, expected) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const read = rowsOf(record('Row', { id: always(int) }));
  const list = new PagedList<Row>({
    id: ({ id }) => id,
    load: (page) => ask.get('/api/rows', { page }, read),
  });
  const answers = pages.map((rows, index) => [`GET rows?page=${index + 1}`, [200, rows]]);
  backendAnswers(Object.fromEntries(answers), []);
  await list.refresh();
  while (list.hasMore && !list.failure) await list.loadMore();
  expect(list).toMatchObject(expected);
});

test('answers from before a refresh or a new keyword are dropped', async () => {
  const { list, ids, answer } = setUp();
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  void list.refresh();
  await answer(rows(3, 4), 1);
  expect(ids()).toEqual([1, 2]);
  expect(list.isRefreshing).toBe(true);
  await answer(rows(5, 1));
  expect(ids()).toEqual([5, 1]);
  expect(list).toMatchObject({ page: 1, isRefreshing: false });
  void list.refresh();
  void list.restart();
  expect(ids()).toEqual([]);
  await answer(rows(6), 3);
  expect(list.isFirstLoad).toBe(true);
  await answer(rows(7));
  expect(ids()).toEqual([7]);
});

test('a refresh that fails keeps the rows and the way to the next page', async () => {
  const { list, ids, pages, answer, fail } = setUp(2);
  void list.refresh();
  await answer(rows(1, 2));
  const refreshing = list.refresh();
  const complaint = vi.spyOn(console, 'error').mockReturnValue();
  fail(new Error('fault'));
  await refreshing;
  complaint.mockRestore();
  expect(list).toMatchObject({ failure: '', isLoading: false, isRefreshing: false });
  void list.loadMore();
  await answer(rows(3));
  expect(ids()).toEqual([1, 2, 3]);
  expect(list.hasMore).toBe(false);
  expect(pages()).toEqual([1, 1, 2]);
});

test('a list that was empty says when it cannot be refreshed, and is asked for again without a word', async () => {
  const { list, ids, pages, answer } = setUp(2);
  void list.refresh();
  await answer(rows());
  expect(list.isEmpty).toBe(true);
  void list.reload();
  await answer(failure);
  expect(list).toMatchObject({ isEmpty: false, failure: '网络异常' });
  void list.retry();
  expect(list.isFirstLoad).toBe(true);
  await answer(rows(1, 2));
  void list.loadMore();
  await answer(failure);
  toasts.hide();
  void list.retry();
  await answer(failure);
  expect([ids(), pages(), toasts.message]).toEqual([[1, 2], [1, 1, 1, 2, 2], '']);
});

test('after a removal nothing is skipped, and what was removed stays away', async () => {
  const { list, ids, pages, answer } = setUp(3);
  void list.refresh();
  await answer(rows(1, 2, 3));
  void list.loadMore();
  await answer(rows(4, 5, 6));
  list.remove(2);
  list.remove(99);
  // The backend now has 1 3 4 | 5 6 7 | 8; another one hides the row only here.
  void list.loadMore();
  await answer(rows(2, 5, 6, 7));
  expect(ids()).toEqual([1, 3, 4, 5, 6, 7]);
  void list.loadMore();
  await answer(rows(8));
  expect(ids()).toEqual([1, 3, 4, 5, 6, 7, 8]);
  expect(pages()).toEqual([1, 2, 2, 3]);
});

test('a reload after a removal takes no other rows away', async () => {
  const { list, ids, pages, answer } = setUp();
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  await answer(rows(3, 4));
  list.remove(1);
  void list.reload();
  await answer(rows(2, 3));
  await answer(rows(4, 5));
  expect([ids(), pages()]).toEqual([
    [2, 3, 4, 5],
    [1, 2, 1, 2],
  ]);
});

test('a removal while a page is on its way asks for that page anew', async () => {
  const { list, ids, pages, answer } = setUp(2);
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  list.remove(1);
  // The backend now has 2 3 | 4 5: its second page leaves out row 3.
  await answer(rows(4, 5), 1);
  await answer(rows(2, 3), 2);
  void list.loadMore();
  await answer(rows(4));
  expect(ids()).toEqual([2, 3, 4]);
  expect(pages()).toEqual([1, 2, 1, 2]);
});

test('a removal while a full list is refreshed skips no row either', async () => {
  const { list, ids, pages, answer } = setUp(2);
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  await answer(rows(3));
  void list.refresh();
  list.remove(1);
  await answer(rows(1, 2), 2);
  await answer(rows(2, 3));
  void list.loadMore();
  await answer(rows());
  expect([ids(), pages()]).toEqual([
    [2, 3],
    [1, 2, 1, 1, 2],
  ]);
});

test('another user gets the same pages anew, and what cannot be had stays', async () => {
  const { list, ids, pages, answer } = setUp();
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  await answer(rows(3, 4));
  let reload = list.reload();
  await answer(rows(0, 1));
  expect(ids()).toEqual([1, 2, 3, 4]);
  await answer(rows(3, 5));
  await reload;
  expect([ids(), pages(), list.page]).toEqual([[0, 1, 3, 5], [1, 2, 1, 2], 2]);
  reload = list.reload();
  await answer(rows(9));
  await answer(failure);
  await reload;
  expect([ids(), list.isLoading]).toEqual([[0, 1, 3, 5], false]);
  reload = list.retry();
  await answer(rows(9));
  await answer(rows(8));
  await reload;
  await list.retry();
  expect(ids()).toEqual([9, 8]);
});

test('a page that was refused to a guest can be had by whoever signs in', async () => {
  const { list, answer } = setUp();
  void list.refresh();
  await answer(rows(1));
  void list.loadMore();
  await answer(failure);
  const reload = list.reload();
  await answer(rows(1));
  await reload;
  expect(list).toMatchObject({ failure: '', hasMore: true });
});

test('a refresh shows the first page at once, but leaves all pages to who has read on by then', async () => {
  const { list, ids, pages, answer } = setUp();
  let isAtTop = true;
  list.isAtTop = () => isAtTop;
  const readOn = async () => {
    void list.loadMore();
    await answer(rows(3, 4));
    void list.refresh();
    isAtTop = false;
    await answer(rows(0, 1));
    expect(ids()).toEqual([1, 2, 3, 4]);
    await answer(rows(0, 1));
  };
  void list.refresh();
  await answer(rows(1, 2));
  await readOn();
  await answer(rows(2, 3));
  expect([ids(), list.page, list.isLoading]).toEqual([[0, 1, 2, 3], 2, false]);
  isAtTop = true;
  void list.refresh();
  await answer(rows(1, 2));
  expect(ids()).toEqual([1, 2]);

  await readOn();
  await answer(failure);
  expect([ids(), list.isLoading]).toEqual([[1, 2, 3, 4], false]);
  // Back at the top, they come with the network.
  await list.retryRefresh();
  isAtTop = true;
  void list.retryRefresh();
  await answer(rows(0, 1));
  await answer(rows(2, 3));
  expect(ids()).toEqual([0, 1, 2, 3]);
  expect(pages()).toEqual([1, 2, 1, 1, 2, 1, 2, 1, 1, 2, 1, 2]);
});

test('rows that could not be refreshed are once there is a network again, without another word', async () => {
  const { list, ids, answer } = setUp();
  void list.refresh();
  await answer(rows(1, 2));
  void list.refresh();
  await answer(failure);
  toasts.hide();
  // All that is asked for further down, where other rows would take one's place.
  await list.retry();
  void list.retryRefresh();
  await answer(failure);
  expect([ids(), toasts.message]).toEqual([[1, 2], '']);
  void list.retryRefresh();
  await answer(rows(3));
  await list.retryRefresh();
  expect(ids()).toEqual([3]);
});

test('a refresh that a reload has overtaken takes no rows away later', async () => {
  const { list, ids, answer } = setUp();
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  await answer(rows(3, 4));
  void list.refresh();
  const reload = list.reload();
  await answer(rows(1, 2));
  await answer(rows(3, 4));
  await reload;
  void list.loadMore();
  await answer(rows(5, 6));
  expect([ids(), list.isRefreshing]).toEqual([[1, 2, 3, 4, 5, 6], false]);
});

test('a list without rows says itself why, and not in a toast too', async () => {
  toasts.hide();
  const { list, answer } = setUp();
  void list.refresh();
  await answer(failure);
  expect([list.failure, toasts.message]).toEqual(['网络异常', '']);
});

test('what the user has just made is on top once, whatever a refresh knows of it', async () => {
  const { list, ids, answer } = setUp();
  void list.refresh();
  list.prepend({ id: 9 });
  await answer(rows(8, 7));
  expect(ids()).toEqual([9, 8, 7]);
  void list.refresh();
  await answer(rows(10, 9, 8));
  list.prepend({ id: 10 });
  expect(ids()).toEqual([10, 9, 8]);
  void list.refresh();
  await answer(rows(8));
  expect(ids()).toEqual([8]);
});

test('a list emptied by hand looks for more before it says that it is empty', async () => {
  const { list, answer } = setUp(1);
  void list.refresh();
  await answer(rows(1));
  list.remove(1);
  expect(list.isEmpty).toBe(false);
  await answer(rows());
  expect(list.isEmpty).toBe(true);
  list.prepend({ id: 1 });
  expect(list.isEmpty).toBe(false);
  expect(list.find(1)).toEqual({ id: 1 });
});

test('rows without an order stay where they stand when all are read again, which a lost answer only delays', async () => {
  toasts.hide();
  const { list, ids, answer } = setUp(2, ({ id }) => id !== 3);
  void list.refresh();
  await answer(rows(1, 2));
  void list.loadMore();
  await answer(rows(3, 4));
  void list.reload();
  await answer(failure);
  expect([ids(), toasts.message]).toEqual([[1, 2, 3, 4], '']);
  void list.retryRefresh();
  await answer(rows(5, 1));
  await answer(rows(3, 4));
  expect(ids()).toEqual([1, 5, 4, 3]);
  void list.loadMore();
  await answer(rows(6));
  expect(ids()).toEqual([1, 5, 4, 3, 6]);
});

test.each([
  ['in their places, those that are gone given to others', rows(5, 3, 4, 1), [1, 5, 3, 4], ''],
  ['fewer', rows(3), [3], ''],
  ['gone with a failure, which says why', failure, [], '网络异常'],
])('rows of another time: %s', async (_, first, expected, reason) => {
  const { list, ids, answer } = setUp();
  list.standIn([{ id: 1 }, { id: 2 }, { id: 3 }]);
  void list.refresh();
  expect([ids(), list.isFirstLoad]).toEqual([[1, 2, 3], false]);
  await answer(first);
  void list.retryRefresh();
  expect([ids(), list.failure]).toEqual([expected, reason]);
  void list.refresh();
  await answer(rows(9, 1));
  expect(ids()).toEqual([9, 1]);
});
