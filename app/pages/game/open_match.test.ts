import { runInAction } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { asked, backendAnswers } from '../../http/backend_for_test';
import { Anchor, GameModel } from '../../model/game_model';
import { pageStack } from '../../routers/page_stack';
import { GameDetailPage, LivingRoomVerticalPage } from '../../routers/pages';
import { openMatch } from './open_match';
import { AnchorsSheet } from './pages';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

beforeEach(() => {
  asked.length = 0;
  backendAnswers({ 'GET live': { id: '7', layout: 2 } });
});
afterEach(() => runInAction(() => pageStack.entries.clear()));

const open = (...userIds: (string | null)[]) =>
  openMatch(
    GameModel.create(),
    userIds.map((userId) => Anchor.create({ userId })),
  );
const opened = () => pageStack.open.map(({ route }) => route.element.type);

test.each([
  ['nobody', [], GameDetailPage],
  ['several', ['7', '8'], AnchorsSheet],
  ['one whose room is known', [null, '7'], LivingRoomVerticalPage],
  ['somebody whose room nobody knows', [null], GameDetailPage],
])('where a match leads that is streamed by %s', async (_, userIds, page) => {
  await open(...userIds);
  expect(opened()).toEqual([page]);
});

test('two taps on a match with one anchor ask for the room once', async () => {
  await Promise.all([open('7'), open('7')]);
  expect(opened()).toEqual([LivingRoomVerticalPage]);
  expect(asked.map(({ request }) => request)).toEqual(['GET live?roomId=7']);
});
