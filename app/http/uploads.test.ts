import { beforeEach, expect, test, vi } from 'vitest';
import { HotEventBusUtils } from '../eventbus/event_bus_util';
import { OnRefreshLoginStatusEvent } from '../eventbus/events';
import { UserInfo } from '../model/user_info';
import { SpUtil } from '../platform/sp_util';
import { asked, backendAnswers } from './backend_for_test';
import { DioManager } from './dio_manager';
import { signedIn } from './signed_in';

vi.mock('../platform/transport');

const signInPages = vi.fn(() => DioManager.getInstance().signOut());
HotEventBusUtils.on(OnRefreshLoginStatusEvent, signInPages);

const upload = () => DioManager.getInstance().fileMap('/api/common/upload', new Blob(['clip']));
const uploads = () => asked.filter(({ request }) => request === 'POST common/upload').length;

beforeEach(async () => {
  asked.length = 0;
  await SpUtil.getInstance();
  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
});

test('a file goes out once where the session is over, and again where one of two servers is mistaken', async () => {
  backendAnswers({}, [401, '']);
  expect(await upload()).toMatchObject({ ok: false, status: 401, isLost: false });
  expect([uploads(), signInPages.mock.calls.length]).toEqual([1, 1]);

  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
  let turn = 0;
  const inTurns = (answer: unknown) => () => (turn++ % 2 ? answer : [401, '']);
  backendAnswers({ 'POST common/upload': inTurns('path'), 'GET user': inTurns({}) });
  expect(await upload()).toMatchObject({ ok: true });
});
