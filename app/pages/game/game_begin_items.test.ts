import { expect, test, vi } from 'vitest';
import { backendAnswers } from '../../http/backend_for_test';
import { Football, GameModel } from '../../model/game_model';
import { toasts } from '../../utils/toast_util';
import { GameBeginItemsBody } from './game_begin_items_body';

vi.mock('../../platform/transport');
vi.mock('../../platform/debug_log');

const MATCHES = 'GET match/runing';
const match = GameModel.toJson(GameModel.create({ football: Football.create() }));

test('a reload that fails keeps the matches and says why', async () => {
  const body = new GameBeginItemsBody();
  backendAnswers({ [MATCHES]: [match] });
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
  answers[1]([match]);
  answers[0]([]);
  await Promise.all(updates);
  expect(body.gameList).toHaveLength(1);
});
