// One match: who plays, and under that its data in five tabs.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { Constant } from '../../constant/constant';
import { type GameModel, type Match, ballTypeOf, matchOf } from '../../model/game_model';
import { usePage, usePageState } from '../../routers/page_context';
import { showLightSheet } from '../../routers/page_stack';
import { ShareWidget } from '../../routers/pages';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { MarqueeWidget } from '../../widget/texts/marquee_widget';
import { ViImage } from '../../widget/pictures/net_image';
import { TabBar } from '../../widget/bars/tabs';
import { MatchData, tabLabels } from '../livingroom/competition/match_data';
import { MatchDataPages } from '../livingroom/competition/match_data_pages';
import { CollapsingHeader } from './collapsing_header';

export const GameDetailPage = observer(function GameDetailPage({ argument }: { argument: GameModel }) {
  const game = matchOf(argument);
  return game && <Detail game={game} ballType={ballTypeOf(argument)} />;
});

interface Props {
  game: Match;
  ballType: ReturnType<typeof ballTypeOf>;
}

const Detail = observer(function Detail({ game, ballType }: Props) {
  const match = usePageState((page) => new MatchData(ballType, game.id ?? 0, page));
  const pages = useRef<HTMLDivElement>(null);
  const header = useRef<HTMLElement>(null);
  const teams = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const collapsing = useRef<CollapsingHeader>(null);

  useEffect(() => {
    if (!header.current || !pages.current) return;
    const range = () => (teams.current?.offsetHeight ?? 0) - (bar.current?.offsetHeight ?? 0);
    const current = new CollapsingHeader({ header: header.current, pages: pages.current, range });
    collapsing.current = current;
    return () => current.dispose();
  }, []);
  useEffect(() => collapsing.current?.adapt(), [match.tab]);

  return (
    <div className="relative h-full overflow-hidden bg-paper">
      {/* The lists lie under the header too, so that one can begin a scroll on it. Each is high enough to send it away. */}
      <div
        ref={pages}
        className="flex h-full flex-col [--tab-height:calc(100dvh-1.5rem-var(--safe-top))] [--tab-pin:-3.31rem] [--tab-top:calc(4.81rem+var(--safe-top))]"
      >
        <MatchDataPages match={match} />
      </div>
      <header ref={header} className="pointer-events-none absolute inset-x-0 top-0">
        <div
          ref={teams}
          className="relative h-[calc(4.1rem+var(--safe-top))] bg-[#222837] bg-cover bg-bottom pt-[calc(1.2rem+var(--safe-top))]"
          style={{
            backgroundImage: `url(${ownPicture(match.isBasketball ? 'competition/bg_basketball' : 'competition/bg_soccer')})`,
          }}
        >
          <i className="absolute inset-0 bg-[#222837] opacity-(--gone,0)" />
          <Teams game={game} />
        </div>
        <TabBar
          titles={tabLabels}
          index={match.tab}
          onSelect={match.showTab}
          hasUnderline={false}
          className="pointer-events-auto -mt-6 h-[calc(0.71rem+6px)] overflow-hidden rounded-t-8 bg-[#222837]"
          tabClassName={(isSelected) =>
            clsx(
              'rounded-t-2 transition-colors',
              isSelected
                ? 'bg-white text-[0.28rem] font-semibold text-black'
                : 'bg-[#4d5062] text-[0.24rem] text-white',
            )
          }
        />
      </header>
      <div ref={bar} className="pointer-events-none absolute inset-x-0 top-0 pt-safe text-white">
        <TitleRow game={game} isBasketball={match.isBasketball} />
      </div>
    </div>
  );
});

function TitleRow({ game, isBasketball }: { game: Match; isBasketball: boolean }) {
  const page = usePage();
  function share() {
    const names = `${game.homeName}vs${game.awayName}`;
    showLightSheet(ShareWidget, {
      isBlack: false,
      text: names,
      title: names,
      url: `${Constant.webUrl}match/${game.id}?type=${isBasketball ? 'b' : 'f'}`,
      cover: '',
      targetId: String(game.id),
      type: 'competition',
    });
  }
  return (
    <div className="flex h-[0.8rem] items-center gap-8 px-10 *:pointer-events-auto">
      <IconButton icon="common/icon_return" label="返回" size="size-[0.48rem]" onClick={page.close} />
      <h1 className="truncate text-14 font-semibold">{game.competitionName}</h1>
      <time className="shrink-0 text-11 opacity-80">
        {game.matchTime !== null && DateUtil.getFormatTime3(game.matchTime)}
      </time>
      <i className="grow" />
      <IconButton icon="live_Horizontal/icon_share" label="分享" size="size-[0.56rem]" onClick={share} />
    </div>
  );
}

const Teams = observer(function Teams({ game }: { game: Match }) {
  return (
    <div
      className="relative flex items-start justify-between px-[0.3rem] text-white"
      style={{ opacity: 'calc(1 - 1.8 * var(--gone, 0))' }}
    >
      <Team logo={game.homeLogo} name={game.homeName} />
      <div className="flex flex-col items-center pt-10">
        <p className="flex items-center gap-[0.24rem] text-[0.56rem] leading-none font-bold tabular-nums">
          {game.homeScore}
          <img src={ownPicture('competition/VS')} alt="" className="h-[0.3rem] w-[0.44rem]" />
          {game.awayScore}
        </p>
        {game.statusCn && (
          <p className="mt-12 max-w-[2.4rem] truncate rounded-2 bg-[#4d5062] px-8 py-2 text-11 text-white">
            {game.statusCn}
          </p>
        )}
      </div>
      <Team logo={game.awayLogo} name={game.awayName} />
    </div>
  );
});

function Team({ logo, name }: { logo: string | null; name: string | null }) {
  return (
    <div className="flex w-[2.1rem] flex-col items-center gap-8 text-center text-13 font-medium">
      <ViImage url={logo} errorImagePath="competition/team_logo_default.jpg" size="1.12rem" />
      <MarqueeWidget text={name} />
    </div>
  );
}
