// @vitest-environment jsdom
import { observable } from 'mobx';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { PagedList } from '../../utils/paged_list';
import { renderForTest } from '../render_for_test';
import { RefreshList } from './refresh_list';

test('rows that could not be refreshed come with the network, unless somebody reads further down', async () => {
  let isDown = false;
  const load = vi.fn(async () =>
    isDown ? { ok: false as const, message: '' } : { ok: true as const, value: [{ id: 1 }] },
  );
  const list = new PagedList({ id: ({ id }) => id, load });
  await list.refresh();
  const { find } = renderForTest(<RefreshList list={list}>{({ id }) => id}</RefreshList>);
  isDown = true;
  await act(list.refresh);
  isDown = false;
  load.mockClear();
  const scroller = find('.overflow-y-auto');
  for (const [top, requests] of [
    [500, 0],
    [0, 1],
    [0, 1],
  ] as const) {
    scroller.scrollTop = top;
    await act(async () => void window.dispatchEvent(new Event('online')));
    expect(load).toHaveBeenCalledTimes(requests);
  }
});

test('a pull whose answer comes late leaves who has read on meanwhile where they are', async () => {
  const answers: (() => void)[] = [];
  const load = (page: number) =>
    new Promise<{ ok: true; value: { id: number }[] }>((resolve) => {
      answers.push(() => resolve({ ok: true, value: [{ id: page }] }));
    });
  const answer = () => act(async () => answers.shift()?.());
  const list = new PagedList({ id: ({ id }) => id, load });
  void list.refresh();
  await answer();
  void list.loadMore();
  await answer();
  const { find } = renderForTest(<RefreshList list={list}>{({ id }) => id}</RefreshList>);
  const scroller = find('.overflow-y-auto');
  const body = find('.overflow-y-auto > div');
  const touch = (type: string, clientY: number) => {
    const touches = [{ clientX: 0, clientY }];
    const event = Object.assign(new Event(type), { touches, changedTouches: touches });
    act(() => void scroller.dispatchEvent(event));
  };
  touch('touchstart', 0);
  touch('touchmove', 10);
  touch('touchmove', 300);
  touch('touchend', 300);
  const scrollTo = (place: number) => {
    scroller.scrollTop = place;
    scroller.dispatchEvent(new Event('scroll'));
    return body.style.transform;
  };
  // A short list is scrolled as far as it is drawn down, and no further.
  expect([0, 70, 500].map(scrollTo)).toEqual(['translateY(70px)', 'translateY(70px)', 'translateY(0px)']);
  while (answers.length > 0) await answer();
  expect(list.rows.map(({ id }) => id)).toEqual([1, 2]);
});

test('a card under the finger never becomes another one', async () => {
  const [one, two, three] = [1, 2, 3].map((id) => observable({ id }));
  let rows = [one, two];
  const list = new PagedList({ id: ({ id }) => id, load: async () => ({ ok: true, value: rows }) });
  await list.refresh();
  const { find } = renderForTest(
    <RefreshList list={list} columns={2} kept={one}>
      {({ id }) => <p>{id}</p>}
    </RefreshList>,
  );
  const touched = find('div + div > p');
  expect(touched.textContent).toBe('2');
  rows = [one, three, two];
  await act(list.refresh);
  expect(touched.textContent).toBe('2');
});
