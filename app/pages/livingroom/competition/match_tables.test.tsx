// @vitest-environment jsdom
// Which value stands in which cell, and in which colour: no two values of these answers are alike.
import { type ComponentType, act } from 'react';
import { expect, test, vi } from 'vitest';
import { backendAnswers } from '../../../http/backend_for_test';
import { BASKETBALL, type BallType, FOOTBALL, Football } from '../../../model/game_model';
import type { JsonObject } from '../../../model/codec';
import { PageContext } from '../../../routers/page_context';
import { CustomRoute, pageStack } from '../../../routers/page_stack';
import { renderForTest } from '../../../widget/render_for_test';
import { matches } from '../../game/matches';
import { BasketballAnalysisPage } from './analysis_page';
import { BasketballSituationPage } from './basketball_situation_page';
import { FootballSituationPage } from './football_situation_page';
import { MatchData } from './match_data';
import { BasketballDataDetailPage } from './odds_changes_page';
import { BasketballDataPage } from './odds_page';
import { ASIA, EUROPE, GOALS, type OddsTable } from './odds_tables';

// Vitest lifts these calls above the imports, so the page modules below already get the mocked
// transport and log, although their imports are written first.
vi.mock('../../../platform/transport');
vi.mock('../../../platform/debug_log');

/**
 * Parts of class names, matched as plain text: a leaf whose class contains the key gets the sign
 * behind its text.
 */
const marks = { ff3f51: '+', '28ad24': '-' };
/** The texts of a part, each with a sign for red (+) or green (-). */
function cells(place: Element): string {
  // A leaf has text and no child elements. Empty spans, such as the header cell above the labels
  // of the European table, drop out, so an expected row lists only what has text.
  const leaves = [...place.querySelectorAll('*')].filter((each) => !each.children.length && each.textContent);
  return leaves
    .map((leaf) => {
      // An SVG element's className is an object, not a string; toString keeps includes from
      // throwing on it.
      const mark = Object.entries(marks).find(([color]) => leaf.className.toString().includes(color));
      return leaf.textContent + (mark?.[1] ?? '');
    })
    .join(' ');
}

/**
 * Loads the named part before the page is drawn, so the first render already has the answer. The
 * part has to be the one that the page reads.
 */
async function show(
  Page: ComponentType<{ match: MatchData }>,
  ballType: BallType,
  answer: JsonObject,
  part: 'odds' | 'analysis' | 'footballSituation' | 'basketballSituation',
) {
  backendAnswers({}, answer);
  const match = new MatchData(ballType, 7, { isCovered: false });
  await match[part].load();
  const { place } = renderForTest(<Page match={match} />);
  return { match, place };
}

/**
 * A bookmaker's row holds id, name, three first values, three current ones and, for the handicap,
 * three flags: .4 stands at 5 and its flag 1 at 8, hence .4+. European rows have no flags; their
 * colours come from comparing numbers: 2.05 to 2.10 rose, 3.10 to 3.00 fell, 1.80 to 1.8 is no
 * change, and ? can't be compared.
 */
const odds = {
  asia: { list: [[31, '甲', '.1', '.2', '.3', '.4', '.5', '.6', 1, 0, -1]] },
  bs: { list: [] },
  eu: {
    list: [[31, '甲', '2.05', '3.10', '1.80', '2.10', '3.00', '1.8']],
    max: ['1', '2', '3', '4', '5', '0'],
    min: ['1', '2', '3', '1.0', '1', '?'],
    average: ['6', '5', '4', '3', '2', '1'],
  },
};

// Basketball leaves out the draw: its bookmaker row starts with the pair at 4 and 7, then takes 2
// and 5, and its statistics skip the middle pair.
test.each([
  [
    FOOTBALL,
    '最高值 初盘 即盘 1 4+ 2 5+ 3 0-',
    '最低值 初盘 即盘 1 1.0 2 1- 3 ?',
    '公司 主胜 平局 客胜 甲 初盘 即盘 2.05 2.10+ 3.10 3.00- 1.80 1.8',
  ],
  [
    BASKETBALL,
    '最高值 初盘 即盘 1 4+ 3 0-',
    '最低值 初盘 即盘 1 1.0 3 ?',
    '公司 主胜 客胜 甲 初盘 即盘 1.80 1.8 2.05 2.10+',
  ],
] as const)('odds, ball type %i', async (ballType, highest, lowest, bookmakers) => {
  const { match, place } = await show(BasketballDataPage, ballType, odds, 'odds');
  expect(cells(place)).toContain('公司 初盘 即时盘（滚球） 甲 .1 .2 .3 .4+ .5 .6-');
  // Switching changes observed state, so act has to flush the new render before the cells are
  // read.
  act(() => match.showOddsTable(EUROPE));
  for (const row of [highest, lowest, bookmakers]) expect(cells(place)).toContain(row);
  act(() => match.showOddsTable(GOALS));
  expect(place.textContent).toContain('暂无相关内容');
});

// A change has its values at 0 to 2, their flags at 3 to 5 and the time at 6. Where basketball
// reads the values backwards the flags move along, so a keeps its plus in last place.
test.each<[BallType, OddsTable, string]>([
  [FOOTBALL, ASIA, '主队 亚指 客队 变盘时间 甲 刷新 a+ b c- 11:40'],
  [FOOTBALL, EUROPE, '主胜 和局 客胜 变盘时间 甲 刷新 a+ b c- 11:40'],
  [FOOTBALL, GOALS, '大球 大小 小球 变化时间 甲 刷新 a+ b c- 11:40'],
  [BASKETBALL, ASIA, '主队 亚指 客队 变盘时间 甲 刷新 c- b a+ 11:40'],
  [BASKETBALL, EUROPE, '主胜 客胜 变盘时间 甲 刷新 c- a+ 11:40'],
  [BASKETBALL, GOALS, '大球 大小 小球 变化时间 甲 刷新 a+ b c- 11:40'],
])('odds changes, ball type %i, table %i', async (ballType, type, expected) => {
  backendAnswers({}, [['a', 'b', 'c', 1, 0, -1, '11:40']]);
  const match = new MatchData(ballType, 7, { isCovered: false });
  const props = { match, companies: [[31, '甲']], i: 0, type };
  // The page's state is made with a page entry and asks it whether it is covered, so the test
  // pushes a real one and provides it as context.
  const entry = pageStack.push(CustomRoute(BasketballDataDetailPage, props));
  const { place } = renderForTest(
    <PageContext value={entry}>
      <BasketballDataDetailPage {...props} />
    </PageContext>,
  );
  // The request starts when the page is mounted; this empty act lets its promise settle and the
  // answer be drawn.
  await act(async () => {});
  expect(cells(place)).toContain(expected);
});

const bars = (place: Element) =>
  [...place.querySelectorAll<SVGElement>('rect[style]')].map((bar) => bar.style.transform);

// A bar is the home share, home / (home + away): 2 and 6 give 0.25, 0 and 3 give 0, 4 and 0 give
// 1. With 0 and 0 there is no share to compute, and the bar stands at 0.5.
test('football bars are halved only when nothing has happened on either side', async () => {
  const pair = (home: number, away: number) => ({ home, away });
  const stats = {
    ball_rate: pair(61, 39),
    penalty_kick: pair(90, 91),
    attack: pair(2, 6),
    shots_on_target: pair(0, 3),
    dangerous_attack: pair(0, 0),
    deflection: pair(4, 0),
    corner_kick: pair(11, 12),
    yellow: pair(13, 14),
    red: pair(15, 16),
  };
  const answer = { detail: {}, incidents: [], stats };
  const { place } = await show(FootballSituationPage, FOOTBALL, answer, 'footballSituation');
  expect(bars(place)).toEqual(['scaleX(0.25)', 'scaleX(0)', 'scaleX(0.5)', 'scaleX(1)']);
  // Home counts run 11, 13, 15 and the away ones come mirrored as 16, 14, 12, with possession
  // between them. The penalty kicks, 90 and 91, are not in this run.
  expect(place.textContent).toContain('11131561%主队控球率39%客队161412');
  expect(place.querySelector('[stroke-dasharray]')?.getAttribute('stroke-dasharray')).toBe('61 100');
});

// Unlike in football, 0 against 0 gives a bar of 0 here; 3 against 1 gives 0.75. Both sides send
// 15 figures, and 14 bars are drawn.
test('basketball points stand by quarter, and a figure that nobody has is blue', async () => {
  const homeSide = { hs1: 21, hs2: 22, hs3: 23, hs4: 24, hs5: 5, home_score: 95, home_name: '主' };
  const awaySide = { as1: 31, as2: 32, as3: 33, as4: 34, as5: 0, away_score: 130, away_name: '客' };
  const detail = { ...homeSide, ...awaySide };
  const home = [0, 3, 5, ...Array<number>(12).fill(1)];
  const answer = { detail, home_stats: home, away_stats: [0, 1, 0, ...Array<number>(12).fill(1)] };
  const { place } = await show(BasketballSituationPage, BASKETBALL, answer, 'basketballSituation');
  expect(cells(place)).toContain('OT 总分 主 21 22 23 24 5 95+ 客 31 32 33 34 0 130');
  expect(bars(place).slice(0, 4)).toEqual(['scaleX(0)', 'scaleX(0.75)', 'scaleX(1)', 'scaleX(0.5)']);
  expect(bars(place)).toHaveLength(14);
});

// A result counts for the card's team, wherever it played: 丙 against 主 with 0 is a loss for 主,
// though 主 was the guest. Two wins in three matches are 66.67%, shown as 66% and so cut, not
// rounded.
test('earlier matches colour the side that the card is about, and count its results', async () => {
  // The id is the one that show gives to the match, which lets the page find the two team names.
  matches.take(Football.create({ id: 7, homeName: '主', awayName: '客' }));
  const record = (home_name: string, away_name: string, result: number) => ({ home_name, away_name, result });
  const answer = {
    history: [],
    home: [record('主', '客', 2), record('丙', '主', 0), record('主', '丁', 2)],
    away: [record('客', '主', 0)],
  };
  const { place } = await show(BasketballAnalysisPage, FOOTBALL, answer, 'analysis');
  const text = cells(place);
  expect(text).toContain('主+ VS 客 胜+');
  expect(text).toContain('丙 VS 主- 负-');
  expect(text).toContain('客- VS 主 负-');
  expect(place.textContent).toContain('主队，2胜1负0平，胜率66%');
});
