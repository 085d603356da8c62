import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Constant } from '../../constant/constant';
import { backendAnswers } from '../../http/backend_for_test';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { GameScoreSelect } from '../../routers/pages';
import { SpUtil } from '../../platform/sp_util';
import { toasts } from '../../utils/toast_util';
import { getCompetitionIds } from './competition_choice';
import { GameScoreSelectController } from './game_score_select_controller';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const competitions = [
  { id: 60, type: 2, letter: 'Z', name: '甲' },
  { id: 82, type: 2, name: '乙' },
  { id: 7, type: 2, letter: 'Y', name: '丙' },
  { id: 82, type: 1, letter: 'Y', name: '篮' },
];

beforeEach(async () => {
  await SpUtil.getInstance();
  runInAction(() => (Constant.ballType = 2));
  backendAnswers({ 'GET config/dict?key=competition': competitions });
});
afterEach(() => SpUtil.putString('competition_select_key2', null));

async function open() {
  const page = pageStack.push(CustomRoute(GameScoreSelect, {}));
  const state = new GameScoreSelectController(page);
  await state.competitions.load();
  return { state, page };
}
const saved = () => SpUtil.getString('competition_select_key2');

test('starts with all competitions of the sport, by letter; saves what is left', async () => {
  const { state, page } = await open();
  expect(state.all.map(({ id }) => id)).toEqual([82, 7, 60]);
  expect(state.count).toBe(3);
  state.toggle(state.all[1]!);
  expect(state.count).toBe(2);
  state.save();
  expect(saved()).toBe(',2,82;Z,2,60');
  expect(page.isClosing).toBe(true);
  expect((await open()).state.count).toBe(2);
});

test('never saves an empty choice; skips entries that are broken or gone', async () => {
  SpUtil.putString('competition_select_key2', 'Y,2,7;Y,2;A,2,82;Q,2,99');
  const { state, page } = await open();
  expect(state.all.filter(({ status }) => status)).toMatchObject([{ id: 7 }]);
  state.selectAll();
  state.reverse();
  state.save();
  expect(toasts.message).toBe('请至少选择一个赛事');
  expect([saved(), page.isClosing]).toEqual(['Y,2,7;Y,2;A,2,82;Q,2,99', false]);
});

test.each([
  ['Z,2,null;Y,2,null', { bcids: '', fcids: '' }],
  ['Z,2,null;Y,2,7', { bcids: undefined, fcids: '7' }],
])('competitions without an id, which hid every match, are in no choice: %s', async (former, ids) => {
  SpUtil.putString('competition_select_key2', former);
  expect(getCompetitionIds(2)).toEqual(ids);
  backendAnswers({
    'GET config/dict?key=competition': [...competitions, { id: null, type: 2, letter: 'Z', name: '丁' }],
  });
  const { state } = await open();
  state.selectAll();
  state.save();
  expect(getCompetitionIds(2)).toEqual({ bcids: '', fcids: '' });
});

test('no choice makes a longer address than servers take', async () => {
  const many = Array.from({ length: 2000 }, (_, index) => ({ id: 10_000 + index, type: 2, letter: 'A' }));
  backendAnswers({ 'GET config/dict?key=competition': many });
  // Earlier releases saved them all.
  SpUtil.putString('competition_select_key2', many.map(({ id }) => `A,2,${id}`).join(';'));
  expect(getCompetitionIds(2)).toEqual({ bcids: '', fcids: '' });
  const { state, page } = await open();
  state.toggle(state.all[0]!);
  state.save();
  expect([toasts.message, page.isClosing]).toEqual(['请全选，或最多选择800个赛事', false]);
  state.reverse();
  state.save();
  expect([getCompetitionIds(2).fcids, page.isClosing]).toEqual(['10000', true]);
});
