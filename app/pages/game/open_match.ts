// Where a tap on a match leads, in every list.
import type { Anchor, GameModel } from '../../model/game_model';
import { showSheet } from '../../routers/page_stack';
import { pushNamed } from '../../routers/routers';
import { StartPage } from '../../utils/start_live_room';
import { AnchorsSheet } from './pages';

/** To the room of the one who streams it, among several to that which the user chooses, or to the match's own page. */
export async function openMatch(game: GameModel, anchors: readonly Anchor[]): Promise<void> {
  const [anchor, ...others] = anchors.filter(({ userId }) => userId);
  if (!anchor?.userId) pushNamed('/game/detail', game);
  else if (others.length > 0) showSheet(AnchorsSheet, { anchors: [anchor, ...others] });
  else await StartPage.openRoom(anchor.userId);
}
