// @vitest-environment jsdom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { PagedList } from '../../utils/paged_list';
import { renderForTest } from '../render_for_test';
import { RefreshList } from './refresh_list';

test('rows that could not be refreshed come with the network, unless somebody reads further down', async () => {
  const watch = class {
    observe() {}
    unobserve() {}
    disconnect() {}
  };
  vi.stubGlobal('ResizeObserver', watch);
  vi.stubGlobal('IntersectionObserver', watch);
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
