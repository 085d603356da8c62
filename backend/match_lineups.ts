// Line-ups as clients read them: who plays, who waits, and what each has done so far.
import type { Json } from '../app/model/codec';
import { settings } from './settings';
import { onCourt } from './world/basketball_play';
import { happened, minuteOf, momentOf, playOf, type Match } from './world/matches';
import { Tally, type Happening, type Player, type Side } from './world/play';

/** Nobody knows who will play so long before the match. */
const TOO_EARLY = 24 * 3600;
/**
 * In seconds, like the start times. A line-up counts as confirmed from less than an hour before
 * the start, and stays so afterwards because the difference turns negative.
 */
const CONFIRMED = 3600;

/**
 * The two sports answer in different shapes: football gives objects with named fields, basketball
 * gives rows of text in which the place of a value is its meaning.
 */
export function lineups(match: Match, now: number): Json {
  return match.sport === 'football' ? footballLineups(match, now) : basketballLineups(match, now);
}

/** Everything that each player did. */
function deeds(happenings: Happening[]): (player: Player) => Tally {
  // Happenings without a player gather under undefined, which the function returned here is not
  // asked for.
  const tallies = new Map<Player | undefined, Tally>();
  for (const happening of happenings) {
    const tally = tallies.get(happening.player) ?? new Tally();
    tally.add(happening);
    tallies.set(happening.player, tally);
  }
  // A player who has done nothing gets an empty tally, so callers can count without checking for
  // absence.
  return (player) => tallies.get(player) ?? new Tally();
}

function basketballLineups(match: Match, now: number): Json {
  const isKnown = match.startTime - now < TOO_EARLY;
  const { played } = momentOf(match, now);
  const of = deeds(happened(match, now));
  const rows = (side: Side) => {
    const lineup = playOf(match).lineups[side];
    // Minutes are found by sampling who is on court every 120 seconds of the wall clock, which is
    // one minute of play. The 60 in the loop rounds to the nearest minute: after 150 seconds one
    // sample counts, after 180 seconds two do.
    const minutes = new Map<Player, number>();
    // The clock of the match runs half as fast as that on the wall.
    for (let at = 0; at + 60 <= played; at += 120) {
      // Whoever is on court when a minute starts is credited with all of it, even if replaced
      // before it ends.
      for (const player of onCourt(lineup, at)) minutes.set(player, (minutes.get(player) ?? 0) + 1);
    }
    return [...lineup.first, ...lineup.substitutes].map((player) => {
      const did = of(player);
      // Writes scored and counted with a dash between them: three scored out of seven give "3-7".
      // Three-pointers appear twice, once among the shots from the field and once on their own.
      const scored = (...kinds: Happening['kind'][]) => `${did.scored(...kinds)}-${did.count(...kinds)}`;
      // The order of these columns is a contract with clients. The tests expect 18 of them with
      // the score at index 3, so inserting one shifts the meaning of those after it.
      return [
        player.name,
        String(player.id),
        String(minutes.get(player) ?? 0),
        String(did.score),
        scored('two', 'three'),
        scored('three'),
        scored('freeThrow'),
        String(did.count('offensiveRebound')),
        String(did.count('defensiveRebound')),
        String(did.count('offensiveRebound', 'defensiveRebound')),
        String(did.count('assist')),
        String(did.count('steal')),
        String(did.count('block')),
        String(did.count('turnover')),
        String(did.count('foul')),
        settings.httpUrl + player.photo,
        player.position,
        String(player.shirt),
      ];
    });
  };
  return { home: isKnown ? rows('home') : [], away: isKnown ? rows('away') : [] };
}

function footballLineups(match: Match, now: number): Json {
  const isKnown = match.startTime - now < TOO_EARLY;
  // One list of happenings serves the tallies, the substitutions and the question whether ratings
  // are due, so all three describe the same moment.
  const soFar = happened(match, now);
  const of = deeds(soFar);
  const { stretches, lineups } = playOf(match);

  const side = (name: Side): Json => {
    const team = match[name];
    // Makes a callback for map, whose index sets the place on the pitch. Index 3 gives x = 10 +
    // 111 % 80 = 41 and y = 5 + 24 = 29. With eleven players y runs from 5 to 85. Substitutes get
    // zeros.
    const record = (isFirst: boolean) => (player: Player, index: number) => ({
      team_id: team.id,
      player_id: player.id,
      team_position: name === 'home' ? 1 : 2,
      first: isFirst ? 1 : 0,
      name: player.name,
      logo: settings.httpUrl + player.photo,
      shirt_number: String(player.shirt),
      position: player.position,
      x: isFirst ? String(10 + ((index * 37) % 80)) : '0',
      y: isFirst ? String(5 + index * 8) : '0',
      rating: rating(of(player), soFar.length > 0),
    });
    // Counts all that a player has done up to now, not up to the substitution in which the numbers
    // are shown.
    const incidents = (player: Player) => {
      const did = of(player);
      // The third key lacks its first letter, and clients know it so.
      return {
        yellow: did.count('yellow'),
        goal: did.scored('goal', 'penalty'),
        orner_kick: did.count('corner'),
        red: did.count('red'),
      };
    };
    // An empty array drops a happening from the result. The checks of player and other also assure
    // the compiler that both exist.
    const replace = soFar.flatMap(({ at, side: whose, kind, player, other }) =>
      kind === 'substitution' && whose === name && player && other
        ? {
            player_id: player.id,
            player_name: player.name,
            player_shirt_number: player.shirt,
            player_other_incident: incidents(player),
            other_player_id: other.id,
            other_player_name: other.name,
            other_player_shirt_number: other.shirt,
            other_player_other_incident: incidents(other),
            time: minuteOf(stretches, at),
          }
        : [],
    );
    return {
      injury: [],
      first: isKnown ? lineups[name].first.map(record(true)) : [],
      substitutes: isKnown ? lineups[name].substitutes.map(record(false)) : [],
      replace,
      manager_name: team.manager,
    };
  };
  return {
    id: match.id,
    confirmed: match.startTime - now < CONFIRMED ? 1 : 0,
    home: side('home'),
    away: side('away'),
  };
}

/**
 * One goal and one yellow card make 6.4 + 1.1 - 0.3 = "7.2", while four goals make 10.8 and are
 * held at "10.0". Until something has happened in the match the rating is empty text, even if the
 * start has passed.
 */
function rating(did: Tally, hasBegun: boolean): string {
  if (!hasBegun) return '';
  return Math.min(
    10,
    6.4 + did.scored('goal', 'penalty') * 1.1 - did.count('yellow') * 0.3 - did.count('red') * 1.5,
  ).toFixed(1);
}
