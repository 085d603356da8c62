// Who plays a football match from the start, and who waits on the bench.
import { observer } from 'mobx-react-lite';
import type { First } from '../../../model/match_data';
import { ownPicture } from '../../../utils/pictures';
import { ViImage } from '../../../widget/pictures/net_image';
import { Card, MatchTab, PositionTag } from './competition_common';
import type { MatchData } from './match_data';

export const FootballCastPage = observer(function FootballCastPage({ match }: { match: MatchData }) {
  const { homeName, awayName } = match.game;
  const names = [homeName, awayName];
  return (
    <MatchTab loaded={match.footballCast}>
      {({ home, away }) =>
        (home?.first?.length || away?.first?.length) && (
          <>
            <CastTable title="首发阵容" names={names} sides={[home?.first, away?.first]} />
            <CastTable title="替补队员" names={names} sides={[home?.substitutes, away?.substitutes]} />
          </>
        )
      }
    </MatchTab>
  );
});

interface CastTableProps {
  title: string;
  names: (string | null)[];
  sides: (First[] | null | undefined)[];
}

function CastTable({ title, names, sides }: CastTableProps) {
  return (
    <>
      <h2 className="flex items-center gap-6 text-[0.28rem] font-semibold night:text-white">
        <img src={ownPicture('common/titleicon_man')} alt="" className="size-[0.4rem]" />
        {title}
      </h2>
      <Card className="grid grid-cols-2">
        {names.map((name, side) => (
          <b
            key={side}
            className={`flex h-[0.72rem] items-center justify-center bg-linear-to-r px-8 text-[0.26rem] font-semibold text-white ${
              side === 0 ? 'from-[#ff3f51] to-[#ff7171]' : 'from-[#2b75ff] to-[#60a9ff]'
            }`}
          >
            <span className="truncate">{name}</span>
          </b>
        ))}
        {sides.map((players, side) => (
          <div key={side} className={`min-w-0 py-6 ${side === 0 ? 'border-r border-[#f0f1f3]' : ''}`}>
            {players?.length ? (
              players.map((player, index) => <Player key={index} player={player} />)
            ) : (
              <p className="py-20 text-center text-[0.24rem] text-mist">暂无数据</p>
            )}
          </div>
        ))}
      </Card>
    </>
  );
}

function Player({ player }: { player: First }) {
  return (
    <div className="flex items-center gap-8 px-10 py-7">
      <ViImage url={player.logo} errorImagePath="competition/player_default" size="0.72rem" />
      <div className="min-w-0 grow">
        <p className="truncate text-[0.26rem] font-semibold">{player.name}</p>
        <p className="mt-3 flex items-center gap-6 text-[0.22rem] text-slate">
          <span className="max-w-[0.6rem] shrink-0 truncate">{player.shirtNumber}</span>
          <PositionTag>{player.position || '未知'}</PositionTag>
        </p>
      </div>
    </div>
  );
}
