// What is told of a match on different pages agrees.
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  BasketballAnalysisModel,
  BasketballCastModel,
  BasketballDataModel,
  BasketballInformationModel,
  BasketballSituationModel,
  FootballCastModel,
  FootballSituationModel,
} from '../app/model/match_data';
import { createBackend } from './server';
import { phaseOf, type Sport } from './world/matches';

/**
 * The backend is shared by the tests below, which just read from it, so their order does not
 * matter.
 */
let backend: Awaited<ReturnType<typeof createBackend>>;
beforeAll(async () => (backend = await createBackend()));
afterAll(() => backend.server.close());

/** A finished match of that sport, and what is asked of it. */
function finished(sport: Sport) {
  const now = Date.now() / 1000;
  // Matches are timed in seconds, hence the division above. If no match of the sport has finished,
  // the id asked for is the text "undefined".
  const match = backend.services.world.matches.findLast(
    (each) => each.sport === sport && phaseOf(each, now) === 'finished',
  );
  return async (path: string, query: Record<string, string> = {}) => {
    const answer = await backend.server.inject({
      url: `/${sport}/${path}`,
      query: { id: String(match?.id), ...query },
    });
    return answer.json();
  };
}

test('who scores, is booked or comes on stands in the football line-up', async () => {
  const ask = finished('football');
  const { home, away } = FootballCastModel.fromJson(await ask('lineup'));
  const players = [home, away].flatMap((side) => [...(side?.first ?? []), ...(side?.substitutes ?? [])]);
  const names = new Set(players.map(({ name }) => name));
  const { incidents } = FootballSituationModel.fromJson(await ask('detail'));
  // An incident may lack one or both names. Those gaps are dropped here, or the search below would
  // report them as players absent from the line-up.
  const acting = (incidents ?? []).flatMap((each) => [each.playerName, each.otherPlayerName]).filter(Boolean);
  // With no incidents at all the next check would pass without having compared anything.
  expect(acting.length).toBeGreaterThan(0);
  expect(acting.filter((name) => !names.has(name))).toEqual([]);
  expect(home?.first).toHaveLength(11);
  expect(home?.replace?.length).toBeGreaterThan(0);
});

test('the points of basketball players add up to the score', async () => {
  const ask = finished('basketball');
  const { home, away } = BasketballCastModel.fromJson(await ask('lineup'));
  const { detail } = BasketballSituationModel.fromJson(await ask('detail'));
  // Column 3 of a row is the player's score, sent as text. Number is needed, or the sum would join
  // strings instead of adding.
  const points = (rows: string[][] | null) => rows?.reduce((sum, row) => sum + Number(row[3]), 0);
  expect([points(home), points(away)]).toEqual([detail?.homeScore, detail?.awayScore]);
  expect(home?.every((row) => row.length === 18)).toBe(true);
});

test.each(['football', 'basketball'] as const)('%s odds are the newest of their changes', async (sport) => {
  const ask = finished(sport);
  const { asia, eu, bs } = BasketballDataModel.fromJson(await ask('odds'));
  // The place of a table in this list is also the type that the detail page expects: 0 for asia, 1
  // for eu, 2 for bs.
  for (const [type, table] of [asia, eu, bs].entries()) {
    // The third row stands for the rest. Its second column is skipped, so values 3 to 5 are
    // columns 5 to 7 of the row.
    const [id, , ...values] = table?.list?.[2] ?? [];
    const changes = await ask('odds/detail', { type: String(type), companyId: String(id) });
    // Changes come newest first, so the first one has to agree with the table.
    expect(changes[0].slice(0, 3)).toEqual(values.slice(3, 6));
  }
  const { home } = BasketballAnalysisModel.fromJson(await ask('analysis'));
  expect(home?.length).toBeGreaterThan(0);
  // Nothing is compared here: the test fails if the model cannot read the answer.
  BasketballInformationModel.fromJson(await ask('info'));
});
