// The strip of current matches on the first tabs of home and news. Its host keeps the state, to reload it.
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { type GameModel, ballTypeOf, matchOf, matchPhase } from '../../model/game_model';
import { TimeUtil } from '../../utils/time_util';
import { useFresh } from '../../widget/lists/use_fresh';
import { ViImage } from '../../widget/pictures/net_image';
import type { GameBeginItemsBody } from './game_begin_items_body';
import { openMatch } from './open_match';

const CARD_WIDTH = 168;
/** So many fit on the widest phone. */
const IN_SIGHT = 4;
/** Drawn on either side, to be there when they come into sight. */
const BESIDE = 2;

export const GameBeginItems = observer(function GameBeginItems({ body }: { body: GameBeginItemsBody }) {
  const place = useRef<HTMLDivElement>(null);
  useFresh(place, body.reload);
  const [firstInSight, setFirstInSight] = useState(0);
  const first = Math.max(0, firstInSight - BESIDE);
  const games = body.gameList ?? [];
  return (
    <div
      ref={place}
      hidden={!body.gameList}
      className="no-scrollbar h-90 overflow-x-auto"
      onScroll={({ currentTarget }) => setFirstInSight(Math.floor(currentTarget.scrollLeft / CARD_WIDTH))}
    >
      {/* Some thirty matches with two logos each: only those near sight are drawn. */}
      <div className="flex" style={{ width: games.length * CARD_WIDTH, paddingLeft: first * CARD_WIDTH }}>
        {games.slice(first, firstInSight + IN_SIGHT + BESIDE).map((game) => (
          <Card key={`${ballTypeOf(game)} ${matchOf(game)?.id}`} game={game} />
        ))}
      </div>
    </div>
  );
});

const Card = observer(function Card({ game }: { game: GameModel }) {
  const match = matchOf(game);
  if (!match) return null;
  const hasBegun = matchPhase(ballTypeOf(game), match.statusId) !== 'notStarted';
  const scoreOf = (score: number | null) => (hasBegun ? score : score || null);
  return (
    <button
      className="pressable mr-8 mb-8 flex h-82 w-160 shrink-0 flex-col rounded-4 border-[0.5px] border-black/3 bg-white text-left shadow-[1.5px_1.5px_7.5px_rgb(0_0_0/7%)]"
      onClick={() => void openMatch(game, match.anchors)}
    >
      <span className="flex h-22 w-full items-center justify-between gap-8 px-8 text-10 text-slate">
        <span className="truncate">{match.competitionName}</span>
        <time className="shrink-0">{match.matchTime !== null && TimeUtil.formatUnix(match.matchTime)}</time>
      </span>
      <span className="flex w-full grow flex-col justify-center gap-6 border-t border-line px-8">
        <Team logo={match.homeLogo} name={match.homeName} score={scoreOf(match.homeScore)} />
        <Team logo={match.awayLogo} name={match.awayName} score={scoreOf(match.awayScore)} />
      </span>
    </button>
  );
});

function Team({ logo, name, score }: { logo: string | null; name: string | null; score: number | null }) {
  return (
    <span className="flex items-center gap-6 text-12 leading-none text-[#1d2023]">
      <ViImage url={logo} errorImagePath="competition/team_logo_default.jpg" size="0.32rem" />
      <span className="grow truncate py-1">{name}</span>
      {score === null ? <span className="text-[#bbc3cb]">-</span> : <b className="font-normal">{score}</b>}
    </span>
  );
}
