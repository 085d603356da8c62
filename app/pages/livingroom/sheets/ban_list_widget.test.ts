// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { UserInfo } from '../../../model/user_info';
import { reply } from '../../../platform/reply_for_test';
import { SpUtil } from '../../../platform/sp_util';
import { send } from '../../../platform/transport';
import { toasts } from '../../../utils/toast_util';
import { BanListState } from './ban_list_widget';
import { signedIn } from '../../../http/signed_in';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');
afterEach(() => toasts.hide());

test('somebody who may write again stays in the list as such', async () => {
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'anchor', token: 't' }));
  vi.mocked(send).mockResolvedValueOnce(reply([{ userId: 'a' }, { userId: 'b' }]));
  const state = new BanListState();
  state.initState();
  await vi.waitFor(() => expect(state.users.rows).toHaveLength(2));
  const [first, second] = state.users.rows;

  vi.mocked(send).mockResolvedValueOnce(reply({ message: '没有禁言！' }, 400));
  await state.doRemoveBanlist(first);
  expect([first.isBan, toasts.message]).toEqual([true, '没有禁言！']);
  vi.mocked(send).mockResolvedValueOnce(reply('ok'));
  await state.doRemoveBanlist(second);
  expect(state.users.rows.map(({ isBan }) => isBan)).toEqual([true, false]);
  expect(vi.mocked(send).mock.lastCall?.[0]).toMatchObject({
    method: 'DELETE',
    body: JSON.stringify({ roomId: 'anchor', userId: 'b' }),
  });
});
