// Possession, corners, cards and attacks of a football match.
import { observer } from 'mobx-react-lite';
import type { Attack, Stats } from '../../../model/match_data';
import { ownPicture } from '../../../utils/pictures';
import { Card, MatchTab, ShareBar, homeShare } from './competition_common';
import type { MatchData } from './match_data';

const BARS = [
  ['进攻', 'attack'],
  ['射正', 'shotsOnTarget'],
  ['危险进攻', 'dangerousAttack'],
  ['射偏', 'deflection'],
] as const;
/** From the card's edge towards the ring. */
const LEGENDS = [
  ['corner', 'cornerKick', '角球'],
  ['yellowcard', 'yellow', '黄牌'],
  ['redcard', 'red', '红牌'],
] as const;

type Side = 'home' | 'away';
const figure = (attack: Attack | null, side: Side) => attack?.[side] ?? 0;

export const FootballSituationPage = observer(function FootballSituationPage({
  match,
}: {
  match: MatchData;
}) {
  return (
    <MatchTab loaded={match.footballSituation}>
      {({ stats }) => stats && <StatsCard stats={stats} />}
    </MatchTab>
  );
});

function StatsCard({ stats }: { stats: Stats }) {
  return (
    <Card>
      <div className="flex items-center justify-evenly py-20">
        <Legends stats={stats} side="home" />
        <Ring home={figure(stats.ballRate, 'home')} away={figure(stats.ballRate, 'away')} />
        <Legends stats={stats} side="away" />
      </div>
      <div className="mx-12 grid grid-cols-2 gap-x-[0.6rem] gap-y-16 border-t border-[#f0f1f3] pt-16 pb-20">
        {BARS.map(([title, key]) => (
          <Bar key={key} title={title} home={figure(stats[key], 'home')} away={figure(stats[key], 'away')} />
        ))}
      </div>
    </Card>
  );
}

function Legends({ stats, side }: { stats: Stats; side: Side }) {
  const isHome = side === 'home';
  const possession = (
    <span className="flex min-w-40 flex-col items-center gap-4 text-[0.24rem] text-slate">
      <b className={`text-[0.32rem] font-semibold ${isHome ? 'text-[#ff3f51]' : 'text-[#2b75ff]'}`}>
        {figure(stats.ballRate, side)}%
      </b>
      {isHome ? '主队' : '客队'}
    </span>
  );
  const legends = LEGENDS.map(([icon, key, label]) => (
    <span key={key} className="flex min-w-12 flex-col items-center gap-6 text-[0.24rem] text-slate">
      <img src={ownPicture(`competition/${icon}`)} alt={label} className="h-[0.32rem] w-[0.24rem]" />
      {figure(stats[key], side)}
    </span>
  ));
  return (
    <div className="flex items-center gap-[0.2rem]">
      {isHome ? legends : possession}
      {isHome ? possession : legends.toReversed()}
    </div>
  );
}

/** Home's part runs from the top against the clock. */
function Ring({ home, away }: { home: number; away: number }) {
  const share = home === 0 && away === 0 ? 50 : home;
  return (
    <svg viewBox="0 0 88 88" className="w-[1.7rem] shrink-0" role="img" aria-label="控球率">
      <g fill="none" strokeWidth="5" transform="rotate(-90 44 44) matrix(1 0 0 -1 0 88)">
        <circle cx="44" cy="44" r="40" stroke="#2b75ff" />
        <circle
          cx="44"
          cy="44"
          r="40"
          stroke="#ff3f51"
          pathLength="100"
          strokeDasharray={`${share} 100`}
          className="transition-[stroke-dasharray] duration-500"
        />
      </g>
      <text x="44" y="48.5" textAnchor="middle" fontSize="13" fill="#606972">
        控球率
      </text>
    </svg>
  );
}

function Bar({ title, home, away }: { title: string; home: number; away: number }) {
  return (
    <div className="text-center text-[0.24rem] text-slate">
      {title}
      <div className="mt-4 flex items-center gap-8 font-semibold">
        <span className="min-w-20 shrink-0 text-left text-[#ff3f51]">{home}</span>
        <ShareBar share={homeShare(home, away, 0.5)} className="h-6" />
        <span className="min-w-20 shrink-0 text-right text-[#2b75ff]">{away}</span>
      </div>
    </div>
  );
}
