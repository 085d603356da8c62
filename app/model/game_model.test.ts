import { expect, test } from 'vitest';
import { Football, GameModel, getBasketballStatusText, getFootballStatusText } from './game_model';

const RED = '#ff3f51';
const GREY = '#606972';

test('reads a match by the keys of the backend', () => {
  const [game] = GameModel.listFromText(
    '[{"football":{"id":5,"competition_name":"英超","anchors":[{"rank":1}]}}]',
  );
  expect(game).toMatchObject({
    basketball: null,
    football: { id: 5, competitionName: '英超', anchors: [{ rank: 1 }] },
  });
  expect(Object.keys(Football.toJson(game!.football!)).slice(0, 4)).toEqual([
    'id',
    'competition_name',
    'match_time',
    'home_score',
  ]);
});

test('writes the missing sport as null', () => {
  expect(GameModel.toJson(GameModel.create())).toEqual({ football: null, basketball: null });
});

test.each([
  [1, '未开始', GREY, '未开始', GREY],
  [2, '进行', RED, '进行', RED],
  [7, '进行', RED, '进行', RED],
  [8, '进行', GREY, '进行', RED],
  [9, '推迟', RED, '进行', RED],
  [10, '中断', RED, '进行', GREY],
  [11, '腰斩', RED, '中断', RED],
  [13, '待定', RED, '延期', RED],
  [0, '异常', RED, '异常', RED],
  [-1, 'undefined', RED, 'undefined', RED],
  [16, 'undefined', RED, 'undefined', RED],
])('status %i', (id, football, footballColor, basketball, basketballColor) => {
  expect(getFootballStatusText(id, '进行')).toEqual({ text: football, color: footballColor });
  expect(getBasketballStatusText(id, '进行')).toEqual({ text: basketball, color: basketballColor });
});
