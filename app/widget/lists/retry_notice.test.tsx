// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { signedIn } from '../../http/signed_in';
import { UserInfo } from '../../model/user_info';
import { SpUtil } from '../../platform/sp_util';
import { renderForTest } from '../render_for_test';
import { RetryNotice } from './retry_notice';

test('what could not be had is asked for again with a network, and for the next user', async () => {
  await SpUtil.getInstance();
  const retry = vi.fn(async () => {});
  renderForTest(<RetryNotice text="请先登录" onRetry={retry} />);
  window.dispatchEvent(new Event('online'));
  expect(retry).toHaveBeenCalledTimes(1);
  signedIn.save(UserInfo.create({ id: 'ann', token: 'a' }));
  expect(retry).toHaveBeenCalledTimes(2);
});
