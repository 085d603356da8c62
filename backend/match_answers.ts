// Matches as clients read them.
import type { Json } from '../app/model/codec';
import { Anchor, Basketball, Football, GameModel } from '../app/model/game_model';
import { unixNow } from './clock';
import { settings } from './settings';
import { quarterOf } from './world/basketball_play';
import { firstHalf, regularTime } from './world/football_play';
import { happened, minuteOf, momentOf, playOf, type Match } from './world/matches';
import type { Member } from './world/members';
import { sides, tally, type Happening, type Tally } from './world/play';
import type { World } from './world/world';

/**
 * Turns a match of the simulated world into the records that clients read. Scores, cards and
 * statistics aren't stored with these records: each is counted anew from what has happened in the
 * match up to `#now`. The viewer only decides whether a match is marked as followed; with null,
 * none is.
 */
export class MatchAnswers {
  /**
   * Read once, so that all parts of an answer agree on the same second. An instance that is kept
   * goes on telling the state of that moment, so a later answer needs a new one.
   */
  readonly #now = unixNow();

  constructor(
    private readonly world: World,
    private readonly viewer: Member | null,
  ) {}

  /** As in lists: the record under the name of its sport. */
  listed = (match: Match): Json =>
    GameModel.toJson(
      GameModel.create(
        match.sport === 'football'
          ? { football: this.#football(match) }
          : { basketball: this.#basketball(match) },
      ),
    );

  /** The record alone. */
  single(match: Match): { [key: string]: Json } {
    if (match.sport === 'football') return Football.toJson(this.#football(match));
    return {
      ...Basketball.toJson(this.#basketball(match)),
      competition_id: match.competition.id,
      home_team_id: match.home.id,
      away_team_id: match.away.id,
    };
  }

  /** Statistics and, of football, the incidents so far. */
  situation(match: Match): Json {
    const soFar = happened(match, this.#now);
    const { home, away } = tally(soFar);
    const detail = this.single(match);
    if (match.sport === 'basketball') {
      // Before anything has happened the list is empty, not a row of zeros. Otherwise the numbers
      // have no names, and their order in `basketballStats` is all that tells them apart.
      const stats = (side: Tally) => (soFar.length ? basketballStats(side) : []);
      return { detail, home_stats: stats(home), away_stats: stats(away) };
    }
    const both = (count: (side: Tally) => number) => ({ home: count(home), away: count(away) });
    // Dangerous attacks count as attacks too. Possession below adds 15 to each side: 30 attacks
    // against 10 give 100 * 45 / 70, rounded to 64, and the other side gets the remaining 36, so
    // that both make 100.
    const attacks = both((side) => side.count('attack', 'dangerousAttack'));
    // The ball is where the attacks are; the first minutes don't swing it to one side.
    const possession = Math.round((100 * (attacks.home + 15)) / (attacks.home + attacks.away + 30));
    return {
      detail,
      incidents: this.#incidents(match, soFar),
      stats: {
        ball_rate: soFar.length ? { home: possession, away: 100 - possession } : { home: 0, away: 0 },
        penalty_kick: both((side) => side.count('penalty')),
        dangerous_attack: both((side) => side.count('dangerousAttack')),
        attack: attacks,
        deflection: both((side) => side.count('shotWide')),
        shots_on_target: both((side) => side.count('shotSaved', 'goal', 'penalty')),
        red: both((side) => side.count('red')),
        yellow: both((side) => side.count('yellow')),
        corner_kick: both((side) => side.count('corner')),
      },
    };
  }

  /**
   * Kinds that are absent from `types` give no row and leave the running score alone. The score is
   * raised before the row is written, so a goal shows the score it led to; this relies on `soFar`
   * being in order of time.
   */
  #incidents(match: Match, soFar: Happening[]): Json[] {
    const types: Partial<Record<Happening['kind'], number>> = {
      goal: 1,
      corner: 2,
      yellow: 3,
      red: 4,
      penalty: 8,
      substitution: 9,
    };
    const score = { home: 0, away: 0 };
    return soFar.flatMap((happening) => {
      const type = types[happening.kind];
      if (type === undefined) return [];
      score[happening.side] += happening.score;
      // `time_int` below takes the digits that this text begins with: "45+2" would become 45, and
      // a text without leading digits 0.
      const time = minuteOf(playOf(match).stretches, happening.at);
      return {
        time,
        // A penalty that missed has a number of its own.
        type: happening.kind === 'penalty' && !happening.score ? 16 : type,
        player_name: happening.player?.name ?? '',
        other_player_name: happening.other?.name ?? '',
        position: happening.side === 'home' ? 1 : 2,
        home_score: score.home,
        away_score: score.away,
        time_int: Number.parseInt(time) || 0,
      };
    });
  }

  /**
   * The three tallies overlap: the half-time score is part of the regular one, and that is part of
   * the whole. Both limits are exclusive, so a goal at exactly `firstHalf` is missing from the
   * half-time score. Goals of the shootout are also told separately.
   */
  #football(match: Match): Football {
    const soFar = happened(match, this.#now);
    const { home, away } = tally(soFar);
    const half = tally(soFar.filter((happening) => happening.at < firstHalf));
    const regular = tally(soFar.filter((happening) => happening.at < regularTime));
    return Football.create({
      ...this.#common(match),
      homeScore: home.score,
      homeHalfScore: half.home.score,
      homeRed: home.count('red'),
      homeYellow: home.count('yellow'),
      homeCorner: home.count('corner'),
      homeRegularScore: regular.home.score,
      homePenaltyScore: home.scored('shootout'),
      awayScore: away.score,
      awayHalfScore: half.away.score,
      awayRed: away.count('red'),
      awayYellow: away.count('yellow'),
      awayCorner: away.count('corner'),
      awayRegularScore: regular.away.score,
      awayPenaltyScore: away.scored('shootout'),
      homeFormation: match.formations.home,
      awayFormation: match.formations.away,
      competitionLogo: settings.httpUrl + match.home.logo,
    });
  }

  #basketball(match: Match): Basketball {
    const soFar = happened(match, this.#now);
    // One tally for each of the fields hs1 to hs5. Parts that haven't been played yet have no
    // happenings and stay at 0.
    const quarters = [1, 2, 3, 4, 5].map((number) =>
      tally(soFar.filter((happening) => quarterOf(happening.at) === number)),
    );
    // Turns tallies by quarter into a list of scores by side. If home scores 25, 20, 30, 22 and 0,
    // the half-time score is 45 and the total 97; as both are sums of these parts, they can't
    // contradict them.
    const { home, away } = Object.fromEntries(
      sides.map((side) => [side, quarters.map((quarter) => quarter[side].score)]),
    );
    const sum = (scores: number[]) => scores.reduce((total, score) => total + score, 0);
    const [hs1, hs2, hs3, hs4, hs5] = home;
    const [as1, as2, as3, as4, as5] = away;
    return Basketball.create({
      ...this.#common(match),
      homeHalfScore: hs1 + hs2,
      homeScore: sum(home),
      hs1,
      hs2,
      hs3,
      hs4,
      hs5,
      awayHalfScore: as1 + as2,
      awayScore: sum(away),
      as1,
      as2,
      as3,
      as4,
      as5,
    });
  }

  /**
   * What both sports share. Follows are looked up by the viewer's id, a space and the match's id,
   * so whatever fills `followedMatches` has to build the same text.
   */
  #common(match: Match) {
    const moment = momentOf(match, this.#now);
    return {
      id: match.id,
      competitionName: match.competition.name,
      competitionColor: match.competition.color,
      matchTime: match.startTime,
      homeName: match.home.name,
      awayName: match.away.name,
      // Clients take these as whole addresses.
      homeLogo: settings.httpUrl + match.home.logo,
      awayLogo: settings.httpUrl + match.away.logo,
      statusId: moment.status,
      statusCn: moment.text,
      collect: this.viewer !== null && this.world.followedMatches.has(`${this.viewer.id} ${match.id}`),
      anchors: match.roomIds.flatMap((userId) => {
        const room = this.world.room(userId);
        // An empty list drops the room from the result, so only rooms that are live now are
        // offered, in the order of `roomIds`.
        if (!room?.live) return [];
        const { username, face } = this.world.members.get(userId);
        return Anchor.create({ userId, nickname: username, face, rank: room.crowd });
      }),
    };
  }
}

/** In the order in which clients know them; a shot that hit counts among the shots as well. */
const basketballStats = (side: Tally) => [
  side.count('two', 'three'),
  side.scored('two', 'three'),
  side.count('three'),
  side.scored('three'),
  side.count('freeThrow'),
  side.scored('freeThrow'),
  side.count('offensiveRebound', 'defensiveRebound'),
  side.count('offensiveRebound'),
  side.count('defensiveRebound'),
  side.count('assist'),
  side.count('steal'),
  side.count('block'),
  side.count('turnover'),
  side.count('foul'),
  side.score,
];
