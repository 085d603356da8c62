import { runInAction } from 'mobx';
import { afterEach, expect, test, vi } from 'vitest';
import { DioManager, type Outcome } from '../../http/dio_manager';
import { Anchor, Football, GameModel } from '../../model/game_model';
import { pageStack } from '../../routers/page_stack';
import { GameDetailPage, LivingRoomVerticalPage } from '../../routers/pages';
import { toasts } from '../../utils/toast_util';
import { GameBeginItemsBody } from './game_begin_items_body';

afterEach(() => {
  vi.restoreAllMocks();
  runInAction(() => pageStack.entries.clear());
});

function answerWith(outcome: Outcome) {
  return vi.spyOn(DioManager.prototype, 'get').mockReturnValue({ settled: Promise.resolve(outcome) });
}

function match(anchors: number): GameModel {
  const ids = Array.from({ length: anchors }, (_, index) => Anchor.create({ userId: `${index + 7}` }));
  return GameModel.create({ football: Football.create({ anchors: ids }) });
}

const opened = () =>
  pageStack.entries.filter(({ isClosing }) => !isClosing).map(({ route }) => route.element.type);

test('a reload that fails keeps the matches and says why', async () => {
  const body = new GameBeginItemsBody();
  answerWith({ ok: true, text: JSON.stringify([GameModel.toJson(match(0))]) });
  await body.update();
  expect(body.gameList).toHaveLength(1);
  answerWith({ ok: false, message: '您的网络异常，请重试' });
  await body.update();
  expect(body.gameList).toHaveLength(1);
  expect(toasts.message).toBe('您的网络异常，请重试');
});

test('an older answer never takes the place of a newer one', async () => {
  const answers: ((outcome: Outcome) => void)[] = [];
  vi.spyOn(DioManager.prototype, 'get').mockImplementation(() => ({
    settled: new Promise((resolve) => answers.push(resolve)),
  }));
  const body = new GameBeginItemsBody();
  const updates = [body.update(), body.update()];
  answers[1]({ ok: true, text: JSON.stringify([GameModel.toJson(match(0))]) });
  answers[0]({ ok: true, text: '[]' });
  await Promise.all(updates);
  expect(body.gameList).toHaveLength(1);
});

test('a match opens its page, the room of its one anchor, or nothing', async () => {
  const body = new GameBeginItemsBody();
  const get = answerWith({ ok: true, text: JSON.stringify({ id: '7', layout: 2 }) });
  await body.open(match(0));
  expect(opened()).toEqual([GameDetailPage]);
  await Promise.all([body.open(match(1)), body.open(match(1))]);
  expect(opened()).toEqual([GameDetailPage, LivingRoomVerticalPage]);
  expect(get.mock.calls.map(([, data]) => data)).toEqual([{ roomId: '7' }]);
  await body.open(match(2));
  expect(opened()).toHaveLength(2);
});
