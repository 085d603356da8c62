// @vitest-environment jsdom
import { observable, runInAction } from 'mobx';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { AnchorEntity } from '../../../model/anchor_entity';
import { PageContext } from '../../../routers/page_context';
import { renderForTest } from '../../../widget/render_for_test';
import { Elsewhere, open, startPhone, told, wait } from '../../phone_for_test';
import { RoomSession } from '../room_session';
import { RoomTabList } from './room_tab_list';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

test('a list that follows the news says nothing where it fails', async () => {
  await startPhone();
  const page = open(Elsewhere, {});
  const session = new RoomSession(page, AnchorEntity.create({ id: 'room' }), 'tabbed');
  const news = observable.box(0);
  const load = vi.fn().mockResolvedValueOnce({ ok: true, value: [{ id: 1 }] });
  load.mockResolvedValue({ ok: false, message: '服务器忙' });
  renderForTest(
    <PageContext value={page}>
      <RoomTabList session={session} load={load} id={({ id }: { id: number }) => id} news={() => news.get()}>
        {({ id }) => id}
      </RoomTabList>
    </PageContext>,
  );
  await act(() => wait());
  runInAction(() => news.set(1));
  await act(() => wait(5000));
  expect([load.mock.calls.length, told()]).toEqual([2, []]);
});
