// A match as a row of the score lists.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import {
  BASKETBALL,
  FOOTBALL,
  type Basketball,
  type Football,
  getBasketballStatusText,
  getFootballStatusText,
  matchPhase,
} from '../../model/game_model';
import type { GameScoreList } from '../../model/game_score';
import { ownPicture } from '../../utils/pictures';
import { TimeUtil } from '../../utils/time_util';
import { ToastUtil } from '../../utils/toast_util';
import { buildAnchor, buildAnchors } from './game_anchors_dialog';
import { followedMatches } from './followed_matches';
import { openMatch } from './open_match';

/** Of 255. */
const TOO_BRIGHT = 210;

/** Rows that haven't changed aren't drawn again. */
export const getItem = (row: GameScoreList) => <Item row={row} />;

const Item = observer(function Item({ row }: { row: GameScoreList }) {
  const { gameModel } = row;
  if (!gameModel) return null;
  const score = row.homeScore === null ? '' : `${row.homeScore}:${row.awayScore}`;
  return (
    <article className="relative mb-[0.06rem] rounded-4 border-[0.5px] border-black/4 bg-white shadow-[0_1px_4px_rgb(0_0_0/4%)]">
      <button
        className="absolute inset-0 rounded-4 active:bg-black/4"
        aria-label={[row.competitionName, row.homeName, score, row.awayName].join(' ')}
        onClick={() => void openMatch(gameModel, (row.status && row.anchors) || [])}
      />
      <div className="pointer-events-none relative">
        {gameModel.football && <FootballItem row={row} match={gameModel.football} />}
        {gameModel.basketball && <BasketballItem row={row} match={gameModel.basketball} />}
      </div>
    </article>
  );
});

interface ItemProps<T> {
  row: GameScoreList;
  match: T;
}

const hasStarted = ({ statusId }: Football) =>
  ['running', 'finished'].includes(matchPhase(FOOTBALL, statusId));

const FootballItem = observer(function FootballItem({ row, match }: ItemProps<Football>) {
  const started = hasStarted(match);
  return (
    <>
      <FirstLine row={row} status={getFootballStatusText(match.statusId, match.statusCn)} />
      <div className={clsx('flex items-center px-[0.16rem]', started ? 'h-[0.84rem]' : 'h-[1.24rem]')}>
        <GameScoreCollect row={row} width="w-[0.8rem] mr-[0.1rem]" />
        <Side name={match.homeName} yellow={match.homeYellow} red={match.homeRed} isHome />
        <span
          className={clsx(
            'flex min-w-[1.5rem] shrink-0 items-center justify-center gap-[0.16rem] px-[0.1rem] text-[0.3rem] tabular-nums',
            started ? 'font-semibold text-[#ff3f51]' : 'text-slate',
          )}
        >
          <span>{started ? match.homeScore : '-'}</span>
          <span className="mt-[0.04rem] text-[0.22rem]">VS</span>
          <span>{started ? match.awayScore : '-'}</span>
        </span>
        <Side name={match.awayName} yellow={match.awayYellow} red={match.awayRed} />
        <span className="ml-[0.1rem] flex w-[0.8rem] shrink-0 justify-center">
          <Anchors row={row} />
        </span>
      </div>
      {started && (
        <p className="h-[0.4rem] text-center text-[0.2rem] text-[#9da7b3]">
          角球 {corners(match.homeCorner)} - {corners(match.awayCorner)}
        </p>
      )}
    </>
  );
});

const corners = (count: number | null) => Math.max(count ?? 0, 0);

interface SideProps {
  name: string | null;
  yellow: number | null;
  red: number | null;
  isHome?: boolean;
}

/** Cards on the outer edge, the name beside the score. */
function Side({ name, yellow, red, isHome = false }: SideProps) {
  return (
    <span className={clsx('flex min-w-0 flex-1 items-center gap-[0.06rem]', !isHome && 'flex-row-reverse')}>
      <Card count={yellow} color="bg-[#ffc83f]" />
      <Card count={red} color="bg-[#ff3f51]" />
      <span
        className={clsx(
          'line-clamp-2 min-w-0 flex-1 text-balance text-[0.26rem] leading-[1.25] font-semibold [overflow-wrap:anywhere] text-[#1d2023]',
          isHome && 'text-right',
        )}
      >
        {name}
      </span>
    </span>
  );
}

function Card({ count, color }: { count: number | null; color: string }) {
  if (!count) return null;
  return (
    <b
      className={`flex h-[0.28rem] min-w-[0.2rem] shrink-0 items-center justify-center rounded-2 px-[0.03rem] text-[0.18rem] font-normal text-white ${color}`}
    >
      {count}
    </b>
  );
}

const QUARTERS = [1, 2, 3, 4, 5] as const;

const BasketballItem = observer(function BasketballItem({ row, match }: ItemProps<Basketball>) {
  const isFinished = matchPhase(BASKETBALL, match.statusId) === 'finished';
  const hasOvertime = !isFinished || (match.hs5 ?? 0) + (match.as5 ?? 0) !== 0;
  return (
    <>
      <FirstLine
        row={row}
        status={getBasketballStatusText(match.statusId, match.statusCn)}
        end={<Anchors row={row} />}
      />
      <div className="flex h-[1.1rem] items-center px-[0.16rem]">
        {isFinished ? <ForbiddenHeart /> : <GameScoreCollect row={row} width="w-[0.65rem]" />}
        <span className="flex min-w-0 flex-1 flex-col gap-[0.1rem] text-[0.26rem] font-semibold text-[#1d2023]">
          <span className="truncate">{match.homeName}</span>
          <span className="truncate">{match.awayName}</span>
        </span>
        {row.status || isFinished ? (
          QUARTERS.map((quarter) => (
            <span key={quarter} className="w-[0.58rem] shrink-0">
              {(quarter < 5 || hasOvertime) && getScore(match[`hs${quarter}`], match[`as${quarter}`])}
            </span>
          ))
        ) : (
          <Pair home="-" away="-" className="w-[0.58rem] text-slate" />
        )}
        <Pair
          home={match.homeScore || '-'}
          away={match.awayScore || '-'}
          className="w-[0.64rem] font-semibold text-[#ff5b6a]"
        />
      </div>
    </>
  );
});

function getScore(home: number | null, away: number | null) {
  const isPlayed = Boolean(home || away);
  return <Pair home={isPlayed ? home : '-'} away={isPlayed ? away : '-'} className="text-[#9da7b3]" />;
}

function Pair({ home, away, className }: { home: ReactNode; away: ReactNode; className: string }) {
  return (
    <span
      className={`flex shrink-0 flex-col items-center gap-[0.1rem] text-[0.26rem] tabular-nums ${className}`}
    >
      <span>{home}</span>
      <span>{away}</span>
    </span>
  );
}

interface FirstLineProps {
  row: GameScoreList;
  status: { text: string; color: string };
  end?: ReactNode;
}

function FirstLine({ row, status, end }: FirstLineProps) {
  const { competitionColor, matchTime } = row;
  return (
    <div className="grid h-[0.52rem] grid-cols-3 items-center gap-x-[0.1rem] border-b-[0.5px] border-line px-[0.16rem] text-[0.2rem]">
      <span className="flex min-w-0 gap-[0.1rem]">
        <span className="truncate" style={{ color: darkEnough(competitionColor) }}>
          {row.competitionName}
        </span>
        <time className="shrink-0 text-[#bbc3cb]">
          {matchTime !== null && TimeUtil.getHourMinutes(matchTime)}
        </time>
      </span>
      <span className="truncate text-center" style={{ color: status.color }}>
        {status.text}
      </span>
      <span className="flex justify-end">{end}</span>
    </div>
  );
}

/** Where nobody could read it on white, or it isn't of the form #A1B2C3, grey. */
function darkEnough(competitionColor: string | null): string {
  const [color, ...parts] = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(competitionColor ?? '') ?? [];
  const [red, green, blue] = parts.map((part) => Number.parseInt(part, 16));
  const brightness = 0.3 * red + 0.59 * green + 0.11 * blue;
  return color && brightness < TOO_BRIGHT ? color : '#606972';
}

/** Those who stream the match, while it is in play. */
function Anchors({ row }: { row: GameScoreList }) {
  const [first, second] = row.anchors ?? [];
  if (!first || !row.status) return null;
  return second ? buildAnchors(first.face, second.face) : buildAnchor(first.face);
}

const GameScoreCollect = observer(function GameScoreCollect({
  row,
  width,
}: {
  row: GameScoreList;
  width: string;
}) {
  const { gameModel } = row;
  if (row.collect === null || !gameModel) return <span className={`${width} shrink-0`} />;
  const isFollowed = followedMatches.isWanted(gameModel);
  return (
    <Heart
      icon={isFollowed ? 'icon_heart_selected' : 'icon_heart'}
      width={width}
      isPressed={isFollowed}
      onTap={() => void followedMatches.tap(gameModel, !isFollowed)}
    />
  );
});

const ForbiddenHeart = () => (
  <Heart
    icon="icon_heart_forbid"
    width="w-[0.65rem]"
    onTap={() => ToastUtil.show('抱歉，不能收藏已结束的赛程！')}
  />
);

interface HeartProps {
  icon: string;
  width: string;
  isPressed?: boolean;
  onTap: () => void;
}

/** The finger may miss the picture by a little. */
function Heart({ icon, width, isPressed, onTap }: HeartProps) {
  return (
    <button
      className={clsx('pressable pointer-events-auto -my-6 -ml-6 shrink-0 py-6 pl-6', width, 'box-content')}
      aria-label="关注"
      aria-pressed={isPressed}
      onClick={onTap}
    >
      <img src={ownPicture(`competition/${icon}`)} alt="" className="size-[0.48rem]" />
    </button>
  );
}
