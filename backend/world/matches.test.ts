/*
 * Checks the planned calendar and the simulated course of its matches against the rules of both
 * sports. A fixed seed and a fixed time give one plan that all tests share, and `playOf` keeps
 * each match's course once it is made. The last test adds a goal to such a stored course, so tests
 * placed after it would see the changed match.
 */
import { describe, expect, it } from 'vitest';
import { quarterOf } from './basketball_play';
import { Fixtures, happened, letHappen, momentOf, phaseOf, playOf, type Match } from './matches';
import { tally } from './play';

const now = 1_790_000_000;
const matches = new Fixtures(7).plan(now);
/**
 * Matches called off never reach a course of play and would add their own status numbers. The plan
 * is sorted by start, so these are the earliest 900.
 */
const played = matches.filter((match) => !match.calledOff).slice(0, 900);
const of = (sport: Match['sport']) => played.filter((match) => match.sport === sport);
/** Status numbers of a match from its start to its end, each once. */
function statuses(match: Match) {
  const seen = new Set<number>();
  // Starts a minute early to catch status 1. A stretch shorter than the two-minute step could be
  // missed.
  for (let time = match.startTime - 60; time < match.startTime + 4 * 3600; time += 120)
    seen.add(momentOf(match, time).status);
  // A set keeps the order of insertion, so the string shows the order in which statuses first
  // appeared.
  return [...seen].join(' ');
}

it('plays football in halves, with extra time and a shoot-out only where a cup match is level', () => {
  const courses = new Set(of('football').map(statuses));
  // Equality works both ways: no other course may occur, and the sample must contain all three.
  expect(courses).toEqual(new Set(['1 2 3 4 8', '1 2 3 4 5 8', '1 2 3 4 5 7 8']));
  for (const match of of('football')) {
    const { home, away } = tally(happened(match, match.startTime + 4 * 3600));
    // Shoot-out goals are counted apart from the score, so a cup match may end level and still be
    // decided.
    const decided = home.score !== away.score || home.scored('shootout') !== away.scored('shootout');
    if (match.competition.cup) expect(decided).toBe(true);
    else expect(home.count('shootout')).toBe(0);
  }
});

it('plays basketball in quarters, with overtime exactly when it is level', () => {
  const courses = new Set<string>();
  for (const match of of('basketball')) {
    const course = statuses(match);
    courses.add(course);
    const all = playOf(match).happenings;
    // Quarters from 5 on are overtime; without them this is the score after regular time.
    const regular = tally(all.filter((happening) => quarterOf(happening.at) < 5));
    expect(course.includes(' 9 ')).toBe(regular.home.score === regular.away.score);
    const { home, away } = tally(all);
    expect(home.score).not.toBe(away.score);
    expect(home.score).toBeGreaterThan(60);
    expect(home.score).toBeLessThan(170);
  }
  expect(courses).toEqual(new Set(['1 2 3 4 5 6 7 8 10', '1 2 3 4 5 6 7 8 9 10']));
});

it('gives every deed to somebody on the pitch', () => {
  for (const match of of('football')) {
    const { lineups, happenings } = playOf(match);
    const pitch = new Set([...lineups.home.first, ...lineups.away.first]);
    expect(pitch.size).toBe(22);
    for (const { kind, player, other } of happenings) {
      if (kind === 'substitution') {
        // `other` goes off and `player` comes on; `delete` returns true only if the leaving player
        // was there.
        expect(pitch.delete(other!)).toBe(true);
        expect(pitch.has(player!)).toBe(false);
        pitch.add(player!);
      } else if (player) expect(pitch.has(player)).toBe(true);
      // Removed only after the check above, since the player must still be on the pitch when sent
      // off.
      if (kind === 'red') pitch.delete(player!);
    }
  }
});

describe('the calendar', () => {
  it('has matches of both sports in play at any hour, on every day of two months', () => {
    // Steps of 7 hours pass through every hour of the day within a week, and 30 days stay inside
    // the 31 planned on either side.
    for (let hour = -30 * 24; hour < 30 * 24; hour += 7) {
      const time = now + hour * 3600;
      // Wider than the four hours that a match can last, so no running match is lost.
      const near = matches.filter((match) => Math.abs(match.startTime - time) < 5 * 3600);
      for (const sport of ['football', 'basketball'] as const) {
        const running = near.filter((match) => match.sport === sport && phaseOf(match, time) === 'running');
        expect(running.length).toBeGreaterThan(0);
      }
    }
    expect(matches.some((match) => match.calledOff)).toBe(true);
  });

  it('never asks a team to play twice at once', () => {
    const last = new Map<number, number>();
    for (const { home, away, startTime } of matches) {
      for (const { id } of [home, away]) {
        // Relies on the plan's order by start. A team's first match is compared with 0 and passes.
        expect(startTime - (last.get(id) ?? 0)).toBeGreaterThan(4 * 3600);
        last.set(id, startTime);
      }
    }
  });
});

it('counts what a developer lets happen', () => {
  const match = of('football')[0];
  const time = match.startTime + 50 * 60;
  const before = tally(happened(match, time)).away.score;
  // The goal is put one second before the time played so far, so `happened` already includes it at
  // the same `time`.
  letHappen(match, time, 'away', 'goal', 1);
  expect(tally(happened(match, time)).away.score).toBe(before + 1);
});
