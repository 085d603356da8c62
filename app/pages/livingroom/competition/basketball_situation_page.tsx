// The points of each quarter and the statistics of both basketball teams.
import { observer } from 'mobx-react-lite';
import { type Basketball, isFootball } from '../../../model/game_model';
import type { BasketballSituationModel } from '../../../model/match_data';
import { ownPicture } from '../../../utils/pictures';
import { ViImage } from '../../../widget/pictures/net_image';
import {
  Card,
  MatchTab,
  ShareBar,
  homeShare,
  tableHeaderTextStyle,
  tableRowBlack,
  tableRowBlue,
  tableRowGrey,
  tableRowRed,
} from './competition_common';
import type { MatchData } from './match_data';

/** By position. The points are told, but stand in the other table. */
const statTitles = [
  '投篮',
  '投篮命中',
  '三分',
  '三分命中',
  '罚球',
  '罚球命中',
  '篮板',
  '进攻篮板',
  '防守篮板',
  '助攻',
  '抢断',
  '盖帽',
  '失误',
  '犯规',
];
const COLUMNS = 'grid grid-cols-[3fr_repeat(6,1fr)] items-center text-center';

export const BasketballSituationPage = observer(function BasketballSituationPage({
  match,
}: {
  match: MatchData;
}) {
  return (
    <MatchTab loaded={match.basketballSituation}>
      {(situation) =>
        situation.homeStats.length > 0 &&
        !isFootball(match.game) && (
          <>
            <ScoreCard match={match.game} />
            <StatsCard situation={situation} match={match.game} />
          </>
        )
      }
    </MatchTab>
  );
});

const ScoreCard = observer(function ScoreCard({ match }: { match: Basketball }) {
  const { hs1, hs2, hs3, hs4, hs5, as1, as2, as3, as4, as5 } = match;
  return (
    <Card>
      <div className={`${COLUMNS} h-[0.56rem] border-b border-[#f0f1f3] ${tableHeaderTextStyle}`}>
        <span />
        {['一', '二', '三', '四', 'OT', '总分'].map((title) => (
          <span key={title}>{title}</span>
        ))}
      </div>
      <ScoreRow isHome name={match.homeName} scores={[hs1, hs2, hs3, hs4, hs5]} total={match.homeScore} />
      <ScoreRow
        isHome={false}
        name={match.awayName}
        scores={[as1, as2, as3, as4, as5]}
        total={match.awayScore}
      />
    </Card>
  );
});

interface ScoreRowProps {
  isHome: boolean;
  name: string | null;
  scores: (number | null)[];
  total: number | null;
}

function ScoreRow({ isHome, name, scores, total }: ScoreRowProps) {
  return (
    <div className={`${COLUMNS} h-[0.67rem]`}>
      <span className="relative min-w-0 pl-16 text-left">
        <img
          src={ownPicture(`competition/label_${isHome ? 'red' : 'blue'}2`)}
          alt=""
          className="absolute top-1/2 left-10 h-[0.28rem] w-[0.42rem] -translate-y-1/2"
        />
        <b className={`relative block truncate ${tableRowBlack}`}>{name}</b>
      </span>
      {scores.map((score, quarter) => (
        <span key={quarter} className={tableRowGrey}>
          {score}
        </span>
      ))}
      <span className={isHome ? tableRowRed : tableRowBlue}>{total}</span>
    </div>
  );
}

interface StatsCardProps {
  situation: BasketballSituationModel;
  match: Basketball;
}

function StatsCard({ situation, match }: StatsCardProps) {
  const { homeStats: home, awayStats: away } = situation;
  return (
    <Card>
      <h2 className="flex h-[0.8rem] items-center gap-6 border-b border-[#f0f1f3] px-12 text-[0.24rem] font-semibold">
        <img src={ownPicture('common/titleicon_rise')} alt="" className="size-[0.4rem]" />
        球队统计
      </h2>
      <div className="flex justify-between gap-20 px-12 py-12 text-[0.24rem] font-semibold">
        <Team logo={match.homeLogo} name={match.homeName} />
        <Team logo={match.awayLogo} name={match.awayName} isAway />
      </div>
      <div className="flex flex-col gap-12 px-12 pb-20">
        {statTitles.map((title, position) => {
          const [ours, theirs] = [home[position] ?? 0, away[position] ?? 0];
          return (
            <div key={title} className="flex items-center gap-8">
              <span className={`w-24 text-right ${tableRowRed}`}>{ours}</span>
              <div className="relative grow">
                <ShareBar share={away.length === 0 ? 0 : homeShare(ours, theirs, 0)} className="h-[0.3rem]" />
                <span className="absolute inset-0 flex items-center justify-center text-[0.2rem] text-white">
                  {title}
                </span>
              </div>
              <span className={`w-24 ${tableRowBlue}`}>{theirs}</span>
            </div>
          );
        })}
      </div>
    </Card>
  );
}

function Team({
  logo,
  name,
  isAway = false,
}: {
  logo: string | null;
  name: string | null;
  isAway?: boolean;
}) {
  return (
    <span className={`flex min-w-0 flex-1 items-center gap-6 ${isAway ? 'flex-row-reverse' : ''}`}>
      <ViImage url={logo} errorImagePath="competition/team_logo_default.jpg" size="0.48rem" />
      <span className="truncate">{name}</span>
    </span>
  );
}
