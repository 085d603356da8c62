// The competitions that the viewer wants to see, saved for each sport: "letter,type,id;letter,type,id".
import { BASKETBALL, FOOTBALL, type BallType } from '../../model/game_model';
import type { GameScoreSelectModel } from '../../model/game_score';
import { SpUtil } from '../../platform/sp_util';

/** All of them stand in the address of each question, and many servers take 8,000 characters at most. */
export const MOST_CHOSEN = 800;

const keyOf = (ballType: BallType) => `competition_select_key${ballType}`;

interface Entry {
  letter: string;
  type: string;
  id: string;
}

/** Null when nothing was chosen, more than can be asked for, or nothing that can be read: then all are shown. */
export function readChoice(ballType: BallType): Entry[] | null {
  const saved = SpUtil.getString(keyOf(ballType));
  if (!saved) return null;
  const choice = saved.split(';').flatMap((entry) => {
    // An id may be "null": competitions without one were saved, too, and hid every match.
    const [letter, type, id, ...more] = entry.split(',');
    return letter === undefined || !type || !Number(id) || more.length > 0 ? [] : { letter, type, id };
  });
  return choice.length > 0 && choice.length <= MOST_CHOSEN ? choice : null;
}

export function saveChoice(ballType: BallType, chosen: readonly GameScoreSelectModel[]): void {
  SpUtil.putString(
    keyOf(ballType),
    chosen.map(({ letter, type, id }) => `${letter},${type},${id}`).join(';'),
  );
}

/** The saved choice as requests name it; a sport without any is left out, and no choice at all is sent empty. */
export function getCompetitionIds(ballType: BallType): { bcids?: string; fcids?: string } {
  const choice = readChoice(ballType);
  if (!choice) return { bcids: '', fcids: '' };
  const idsOf = (sport: BallType) =>
    choice
      .filter(({ type }) => type === String(sport))
      .map(({ id }) => id)
      .join(',') || undefined;
  return { bcids: idsOf(BASKETBALL), fcids: idsOf(FOOTBALL) };
}
