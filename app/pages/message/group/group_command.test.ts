// @vitest-environment jsdom
// What of the clipboard is taken for an invitation, and what happens to it.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { asked, backendAnswers } from '../../../http/backend_for_test';
import { signedIn } from '../../../http/signed_in';
import { UserInfo } from '../../../model/user_info';
import { clipboard } from '../../../platform/clipboard';
import { SpUtil } from '../../../platform/sp_util';
import { pageStack } from '../../../routers/page_stack';
import { GroupCommand, findCommand } from './group_command';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

const invitation = (name: string) =>
  `【长按口令，点击复制或加群即可进入群聊】\n邀请你加入群聊“${name}”d1bb79f73e`;

test.each([
  [invitation('周末野球局'), { command: 'd1bb79f73e', isCertain: true }],
  [invitation('周“五”开黑”'), { command: 'd1bb79f73e', isCertain: true }],
  ['群聊“野球”d1bb79f73e ', { command: 'd1bb79f73e', isCertain: false }],
  ['他说“明天见”，然后 就走了', null],
  ['他说“明天见”', null],
  ['d1bb79f73e', null],
])('%s', (text, found) => {
  expect(findCommand(text)).toEqual(found);
});

const sent = () => asked.flatMap(({ request, body }) => (request === 'POST group/commandInfo' ? [body] : []));
beforeEach(async () => {
  await SpUtil.getInstance();
  SpUtil.putString('commandValue', '');
  signedIn.save(UserInfo.create({ id: 'me', token: 't' }));
  asked.length = 0;
  vi.spyOn(clipboard, 'canReadUnasked').mockResolvedValue(true);
  vi.spyOn(clipboard, 'write').mockResolvedValue(true);
  backendAnswers({
    'POST group/commandInfo': { state: true, data: { id: '5', name: 'G' } },
    'GET member/list': [{ userId: 'me', mute: true }],
  });
});
afterEach(() => {
  vi.restoreAllMocks();
  for (const entry of pageStack.open) entry.close();
});

test('an invitation is offered once, and leaves the clipboard', async () => {
  vi.spyOn(clipboard, 'read').mockResolvedValue(invitation('G'));
  await GroupCommand.check(true);
  expect([sent(), vi.mocked(clipboard.write).mock.calls]).toEqual([[{ command: 'd1bb79f73e' }], [['']]]);
  expect(pageStack.top?.route.element.props).toMatchObject({ btnStr: '已加入群聊', group: { mute: true } });
});

test('a group whose members nobody can read can be joined', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(clipboard, 'read').mockResolvedValue(invitation('G'));
  backendAnswers({
    'POST group/commandInfo': { state: true, data: { id: '5', name: 'G' } },
    'GET member/list': [{ userId: 7 }],
  });
  await GroupCommand.check(true);
  expect(pageStack.top?.route.element.props).toMatchObject({ btnStr: '加入群聊' });
});

test('one that was copied from a chat is offered at once, and not again on the next return', async () => {
  clipboard.written = invitation('G');
  vi.spyOn(clipboard, 'read').mockResolvedValue(clipboard.written);
  await GroupCommand.check(false);
  expect([sent().length, vi.mocked(clipboard.write).mock.calls]).toEqual([1, []]);
  await GroupCommand.check(true);
  expect([sent().length, vi.mocked(clipboard.write).mock.calls]).toEqual([1, [['']]]);
});

test('the user’s own texts stay where they are, and nobody is asked for them', async () => {
  const read = vi.spyOn(clipboard, 'read').mockResolvedValue('他说“明天见”，然后 就走了');
  await GroupCommand.check(true);
  expect([sent(), vi.mocked(clipboard.write).mock.calls]).toEqual([[], []]);
  vi.mocked(clipboard.canReadUnasked).mockResolvedValue(false);
  read.mockClear();
  await GroupCommand.check(true);
  signedIn.forget();
  await GroupCommand.check(true);
  expect(read).not.toHaveBeenCalled();
});
