// What is known of two sides before they meet: their earlier matches, as played, and news about them.
import type { Json } from '../app/model/codec';
import { chinaTime } from './clock';
import { happened, phaseOf, playOf, type Match, type Team } from './world/matches';
import { firstHalf } from './world/football_play';
import { quarterLength } from './world/basketball_play';
import { changesOf, bookmakers } from './world/odds';
import { tally, type Side } from './world/play';
import { Random } from './world/random';
import type { World } from './world/world';

/**
 * Caps each list of earlier matches, and bounds how many older meetings are made up.
 */
const RECENT = 10;

/**
 * A match together with its final score and the score at the interval, so that records need not
 * play it again.
 */
interface Earlier {
  match: Match;
  score: Record<Side, number>;
  half: Record<Side, number>;
}

export function analysis(world: World, match: Match): Json {
  // Teams are compared as objects, not by id, so both matches must refer to the same team object.
  const recent = (team: Team) => earlierOf(world, match, (each) => each.home === team || each.away === team);
  return {
    id: match.id,
    history: meetings(world, match).map((each) => record(each, match.home)),
    home: recent(match.home).map((each) => record(each, match.home)),
    away: recent(match.away).map((each) => record(each, match.away)),
  };
}

/**
 * What counts as earlier is judged at the start of the given match, not at the present time, so
 * the list does not change while that match is played. It is newest first, and cut before the
 * matches are played, which keeps that work to ten at most.
 */
function earlierOf(world: World, match: Match, belongs: (each: Match) => boolean): Earlier[] {
  return world.matches
    .filter((each) => each.startTime < match.startTime && each.sport === match.sport && belongs(each))
    .filter((each) => phaseOf(each, match.startTime) === 'finished')
    .toSorted((a, b) => b.startTime - a.startTime)
    .slice(0, RECENT)
    .map(played);
}

function played(match: Match): Earlier {
  // Looks back from a day after the start, so that the whole match counts.
  const all = happened(match, match.startTime + 86_400);
  const interval = match.sport === 'football' ? firstHalf : 2 * quarterLength;
  const { home, away } = tally(all);
  // Happenings carry their distance from the start. One exactly at the interval already belongs to
  // the second half.
  const half = tally(all.filter(({ at }) => at < interval));
  return {
    match,
    score: { home: home.score, away: away.score },
    half: { home: half.home.score, away: half.away.score },
  };
}

/** The world goes back a month only. Older meetings are played as if they were matches of it. */
function meetings(world: World, match: Match): Earlier[] {
  const { home, away } = match;
  // A meeting counts whichever of the two was at home.
  const real = earlierOf(world, match, (each) =>
    [each.home, each.away].every((team) => [home, away].includes(team)),
  );
  // Ordering the pair by id gives the same seed, and so the same older meetings, whichever side is
  // at home this time. Ids 12 and 34 always give 120034.
  const [first, second] = home.id < away.id ? [home, away] : [away, home];
  const random = new Random(first.id * 10_000 + second.id);
  const older = Array.from({ length: random.int(3, RECENT) }, (_, i): Match => {
    const isTurned = random.chance(0.5);
    // The rest is copied from the given match, but calledOff is cleared so that it does not carry
    // over. Meeting i lies i * 90 plus 5 to 80 days before the first match in the list: 5 to 80
    // days for the first, 95 to 170 for the second. These spans do not overlap, so the meetings
    // are newest first without sorting.
    return {
      ...match,
      id: first.id * 1_000_000 + second.id * 100 + i,
      home: isTurned ? second : first,
      away: isTurned ? first : second,
      calledOff: undefined,
      startTime: world.matches[0].startTime - (i * 90 + random.int(5, 80)) * 86_400,
    };
  });
  // Real meetings come first, and made-up ones fill the places that remain.
  return [...real, ...older.map(played)].slice(0, RECENT);
}

/** Seen from one of the two sides. */
function record({ match, score, half }: Earlier, of: Team): Json {
  const [own, other]: Side[] = match.home === of ? ['home', 'away'] : ['away', 'home'];
  // Takes the middle value of the last change that the first bookmaker made before the start, or 0
  // if there was none.
  const line = (kind: 0 | 2) => changesOf(match, bookmakers[0], kind, match.startTime).at(-1)?.values[1] ?? 0;
  // The line is stated for the home side, so it changes sign for a side that played away.
  const handicap = own === 'home' ? line(0) : -line(0);
  const total = line(2);
  // The handicap is added before the result is judged. A side that won 2-1 with a handicap of -1.5
  // ends at -0.5 and counts as 输, and with -1 it ends at 0 and counts as 走. The result field
  // further down ignores the handicap.
  const margin = score[own] - score[other] + handicap;
  const date = chinaTime(match.startTime).slice(2, 10);
  return {
    id: match.id,
    match_time: match.startTime,
    competition_id: match.competition.id,
    competition_name: match.competition.name,
    home_name: match.home.name,
    away_name: match.away.name,
    home_team_id: match.home.id,
    away_team_id: match.away.id,
    home_score: score.home,
    home_half_score: half.home,
    away_score: score.away,
    away_half_score: half.away,
    date,
    quotation: handicap > 0 ? `+${handicap}` : String(handicap),
    winning_losing: margin > 0 ? '赢' : margin < 0 ? '输' : '走',
    self_score: score[own],
    other_score: score[other],
    result: score[own] > score[other] ? 2 : score[own] === score[other] ? 1 : 0,
    all_quotation: String(total),
    all_winning_losing: score.home + score.away > total ? '大' : '小',
  };
}

/** Kinds of news, as clients number them. */
const kinds = { good: 2, bad: 1, neutral: 3 };

/**
 * Templates for the news. A placeholder may stand once in a story, since replace with a string
 * changes the first occurrence alone.
 */
const stories: Record<keyof typeof kinds, string[]> = {
  good: [
    '{player}本周全程参加合练，状态出色，预计首发出场。',
    '球队赛前休整了三天，体能储备好于对手。',
    '主帅{manager}在发布会上表示全队士气高涨，目标就是拿下比赛。',
    '{player}近期手感火热，是球队最稳定的得分点，对手上次交锋时就没能限制住他。',
  ],
  bad: [
    '{reserve}伤愈不久，预计只能在替补席待命，轮换深度受到影响。',
    '球队近期赛程密集，连续客场作战，主力球员普遍疲劳。',
    '防守端失误偏多，最近几场比赛总在最后阶段被对手追近比分。',
  ],
  neutral: [
    '{manager}可能对阵型做小幅调整，具体首发要到赛前一小时公布。',
    '当地预计有小雨，比赛将照常进行。',
    '俱乐部宣布本场比赛球迷可凭上一轮球票兑换纪念围巾。',
  ],
};

export function information(world: World, match: Match): Json {
  const side = (name: Side): Json => {
    // Doubling the id keeps the seeds of all sides apart: match 50 uses 100 and 101, match 51
    // starts at 102.
    const random = new Random(match.id * 2 + (name === 'home' ? 0 : 1));
    const team = match[name];
    const { first, substitutes } = playOf(match).lineups[name];
    const recent = earlierOf(world, match, (each) => each.home === team || each.away === team);
    // A draw is no win, so it weighs towards bad form below.
    const wins = recent.filter(({ match: each, score }) =>
      each.home === team ? score.home > score.away : score.away > score.home,
    ).length;
    const form = `${team.name}最近${recent.length}场比赛赢下${wins}场。`;
    // The three kinds draw from one random sequence, and each story draws both a player and a
    // reserve even if it names neither. Changing the order of calls or skipping a draw changes the
    // later stories.
    const told = (kind: keyof typeof kinds) => {
      const list = random
        .some(stories[kind], random.int(0, 2))
        .map((story) =>
          story
            .replace('{player}', random.pick(first).name)
            .replace('{reserve}', random.pick(substitutes).name)
            .replace('{manager}', team.manager),
        );
      // The line on form opens the good news if at least half the matches were won, else the bad:
      // 5 of 10 is good, 4 of 10 is bad. It is put in before positions are given out, so it gets
      // position 0.
      if (recent.length > 0 && kind === (wins * 2 >= recent.length ? 'good' : 'bad')) list.unshift(form);
      return list.map((content, position) => ({ level: 1, content, position, type: kinds[kind] }));
    };
    return { good: told('good'), bad: told('bad'), neutral: told('neutral') };
  };
  return { id: match.id, home: side('home'), away: side('away') };
}
