// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import { Group } from '../../../model/group';
import { ShowConfirmDialog } from '../../../widget/dialogs/show_confirm_dialog';
import {
  Elsewhere,
  asked,
  backendAnswers,
  open,
  openPages,
  signInAnn,
  startPhone,
  told,
  topPage,
  wait,
} from '../../phone_for_test';
import { GroupDetailState } from './group_detail_state';

vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

beforeEach(startPhone);

test.each([
  ['dissolves it as its owner', ['ann', 'bob'], ['DELETE group'], []],
  ['leaves it as another member', ['bob', 'ann'], ['DELETE member'], []],
  ['hears why nobody can tell which of them it would be', null, [], ['忙']],
])('who wants to leave a group whose members aren’t known %s', async (_name, members, requests, toasts) => {
  signInAnn();
  backendAnswers({ 'GET member/list': members?.map((userId) => ({ userId })) ?? [400, { message: '忙' }] });
  const state = new GroupDetailState(open(Elsewhere, {}), Group.create({ id: '9' }));
  await state.askToLeave();
  if (openPages().includes(ShowConfirmDialog)) topPage(ShowConfirmDialog).props.onTap(1);
  await wait();
  expect(asked.map(({ request }) => request)).toEqual(['GET member/list?groupId=9', ...requests]);
  expect(told()).toEqual(toasts);
});

test('who wants to leave a group that ends before its members are known is asked nothing', async () => {
  signInAnn();
  backendAnswers({ 'GET member/list': [{ userId: 'bob' }, { userId: 'ann' }] });
  const page = open(Elsewhere, {});
  const asking = new GroupDetailState(page, Group.create({ id: '9' })).askToLeave();
  page.close();
  await asking;
  expect(openPages()).not.toContain(ShowConfirmDialog);
});
