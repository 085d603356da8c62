// What the data pages of a match ask for beside its situation: line-ups, earlier matches, news and odds.
import type { Json } from '../../app/model/codec';
import { Refusal, unixNow, type Api, type Fields } from '../api';
import { chinaTime } from '../clock';
import { lineups } from '../match_lineups';
import { analysis, information } from '../match_previews';
import type { Match } from '../world/matches';
import { bookmakers, changesOf, type Change, type OddsKind } from '../world/odds';
import { askedMatch } from './matches';

/**
 * Registers the same five data routes for football and basketball. Each request looks up its match
 * through askedMatch, reads the clock once and passes both to a handler that returns JSON. The
 * odds handlers get a bookmaker's changes from changesOf, format them with texts, derive
 * directions with flags and arrange each part with inOrder. Because values and flags are turned
 * round alike, a direction stays at the same position as its value.
 */
export function matchDataRoutes(api: Api) {
  const { world } = api;
  for (const sport of ['football', 'basketball'] as const) {
    const answer = (path: string, handler: (match: Match, now: number, fields: Fields) => Json) =>
      api.get(`${sport}/${path}`, ({ fields }) => {
        // The time is read per request and handed on, so all bookmakers in one answer are taken at
        // the same moment.
        return handler(askedMatch(world, sport, fields), unixNow(), fields);
      });
    answer('lineup', lineups);
    answer('analysis', (match) => analysis(world, match));
    answer('info', (match) => information(world, match));
    answer('odds', odds);
    answer('odds/detail', oddsChanges);
  }
}

/**
 * Keeps trailing zeros, so 1.9 goes out as the text "1.90".
 */
const decimals = (value: number) => value.toFixed(2);
/** Lines stand as they are, odds with two decimals. */
const texts = (kind: OddsKind, { values }: Change) =>
  values.map((value, i) => (kind !== 1 && i === 1 ? String(value) : decimals(value)));

/** From -1 to 1: whether each value rose or fell. */
const flags = (before: Change | undefined, after: Change) =>
  after.values.map((value, i) => Math.sign(value - (before ?? after).values[i]));

/** Basketball rows begin with the away side. */
const inOrder = <T>(match: Match, kind: OddsKind, values: T[]): T[] =>
  match.sport === 'basketball' && kind !== 2 ? values.toReversed() : values;

function odds(match: Match, now: number): Json {
  const offers = (kind: OddsKind) =>
    bookmakers.flatMap((bookmaker) => {
      const changes = changesOf(match, bookmaker, kind, now);
      const [first, last] = [changes[0], changes.at(-1)];
      // A bookmaker without changes so far is left out. With a single change first and last are
      // the same, and all its flags are 0.
      return first && last ? { bookmaker, first, last } : [];
    });
  const handicaps = (kind: OddsKind) => ({
    list: offers(kind).map(({ bookmaker, first, last }) => [
      bookmaker.id,
      bookmaker.name,
      ...inOrder(match, kind, texts(kind, first)),
      ...inOrder(match, kind, texts(kind, last)),
      ...inOrder(match, kind, flags(first, last)),
    ]),
  });
  // Kept in the stored order, because the statistics below index it by position; the rows are
  // turned only on output. Each statistic has six texts, three for the first odds and three for
  // the last, and "0.00" throughout when there are no offers.
  const european = offers(1);
  // Home comes first here, in basketball too.
  const statistic = (pick: (values: number[]) => number) =>
    (['first', 'last'] as const).flatMap((end) =>
      [0, 1, 2].map((i) =>
        decimals(european.length ? pick(european.map((offer) => offer[end].values[i])) : 0),
      ),
    );
  return {
    id: match.id,
    asia: handicaps(0),
    bs: handicaps(2),
    eu: {
      list: european.map(({ bookmaker, first, last }) => [
        bookmaker.id,
        bookmaker.name,
        ...inOrder(match, 1, texts(1, first)),
        ...inOrder(match, 1, texts(1, last)),
      ]),
      max: statistic((values) => Math.max(...values)),
      min: statistic((values) => Math.min(...values)),
      average: statistic((values) => values.reduce((sum, value) => sum + value, 0) / values.length),
    },
  };
}

/** The changes of one bookmaker, the newest first. */
function oddsChanges(match: Match, now: number, fields: Fields): Json {
  const bookmaker = bookmakers.find(({ id }) => id === fields.int('companyId'));
  const kind = fields.int('type');
  // Besides refusing other numbers, this narrows kind to OddsKind for the calls below.
  if (!bookmaker || (kind !== 0 && kind !== 1 && kind !== 2)) throw new Refusal('参数错误！');
  const changes = changesOf(match, bookmaker, kind, now);
  // Reversed only after mapping, since changes[i - 1] must be the earlier change. From 1.90 and
  // 2.00 to 1.85 and 2.05 the flags are -1 and 1; the first change is compared with itself and
  // gets zeros. The slice keeps month to minute: "2025-03-04T19:30:00" becomes "03-04 19:30".
  return changes
    .map((change, i) => [
      ...inOrder(match, kind, texts(kind, change)),
      ...inOrder(match, kind, flags(changes[i - 1], change)),
      chinaTime(change.time).slice(5, 16).replace('T', ' '),
    ])
    .toReversed();
}
