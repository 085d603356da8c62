import { runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { asked, backendAnswers } from '../../http/backend_for_test';
import { Anchor, Football, GameModel } from '../../model/game_model';
import { pageStack } from '../../routers/page_stack';
import { GameDetailPage, LivingRoomVerticalPage } from '../../routers/pages';
import { toasts } from '../../utils/toast_util';
import { GameBeginItemsBody } from './game_begin_items_body';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const MATCHES = 'GET match/runing';

afterEach(() => {
  runInAction(() => pageStack.entries.clear());
});

function match(anchors: number): GameModel {
  const ids = Array.from({ length: anchors }, (_, index) => Anchor.create({ userId: `${index + 7}` }));
  return GameModel.create({ football: Football.create({ anchors: ids }) });
}

const opened = () =>
  pageStack.entries.filter(({ isClosing }) => !isClosing).map(({ route }) => route.element.type);

test('a reload that fails keeps the matches and says why', async () => {
  const body = new GameBeginItemsBody();
  backendAnswers({ [MATCHES]: [GameModel.toJson(match(0))] });
  await body.update();
  expect(body.gameList).toHaveLength(1);
  backendAnswers({ [MATCHES]: null });
  await body.update();
  expect(body.gameList).toHaveLength(1);
  expect(toasts.message).toBe('您的网络异常，请重试');
});

test('an older answer never takes the place of a newer one', async () => {
  const answers: ((matches: unknown) => void)[] = [];
  backendAnswers({ [MATCHES]: () => new Promise((resolve) => answers.push(resolve)) });
  const body = new GameBeginItemsBody();
  const updates = [body.update(), body.update()];
  answers[1]([GameModel.toJson(match(0))]);
  answers[0]([]);
  await Promise.all(updates);
  expect(body.gameList).toHaveLength(1);
});

test('a match opens its page, the room of its one anchor, or nothing', async () => {
  const body = new GameBeginItemsBody();
  asked.length = 0;
  backendAnswers({ 'GET live': { id: '7', layout: 2 } });
  await body.open(match(0));
  expect(opened()).toEqual([GameDetailPage]);
  await Promise.all([body.open(match(1)), body.open(match(1))]);
  expect(opened()).toEqual([GameDetailPage, LivingRoomVerticalPage]);
  expect(asked.map(({ request }) => request)).toEqual(['GET live?roomId=7']);
  await body.open(match(2));
  expect(opened()).toHaveLength(2);
});
