// The players of both basketball teams with their figures. A tap on one shows them all.
import { observer } from 'mobx-react-lite';
import { usePage } from '../../../routers/page_context';
import { showDialog } from '../../../routers/page_stack';
import { ownPicture } from '../../../utils/pictures';
import { IconButton } from '../../../widget/buttons/icon_button';
import { NetImage, ViImage } from '../../../widget/pictures/net_image';
import { Card, MatchTab, PositionTag } from './competition_common';
import type { MatchData } from './match_data';

// Positions of a player's row
const NAME = 0;
/**
 * The twelve titles of `FIGURES` belong to positions 3 to 14, right up to the photo at 15. A title
 * more would read the photo's address as a figure.
 */
const FIRST_FIGURE = 3;
const PHOTO = 15;
const POSITION = 16;
const SHIRT_NUMBER = 17;

/**
 * Title and position in the row, counted from its start and not from `FIRST_FIGURE`. 篮板 at 9 is
 * the same value the dialog shows as 总篮板, 3 + 6. 时间 at 2 lies before the figures, so only the
 * table has it. `as const` keeps each pair a tuple; otherwise the position would be typed as
 * string or number and couldn't index a row.
 */
const COLUMNS = [
  ['时间', 2],
  ['得分', 3],
  ['篮板', 9],
  ['助攻', 10],
] as const;
/**
 * The order is that of the row: a title's index plus `FIRST_FIGURE` is its position, so moving or
 * inserting one puts the wrong title on those after it. Titles are React keys too and must differ.
 */
const FIGURES = [
  '得分',
  '投篮',
  '三分球',
  '罚球',
  '前篮板',
  '后篮板',
  '总篮板',
  '助攻',
  '抢断',
  '盖帽',
  '失误',
  '犯规',
];
const positions = new Map([
  ['C', '中锋'],
  ['SF', '小前锋'],
  ['PF', '大前锋'],
  ['SG', '得分后卫'],
  ['PG', '组织后卫'],
  ['F', '前锋'],
  ['G', '后卫'],
]);

/**
 * A row too short to have a code and a code that isn't in the map both give 未知. The match is
 * exact, so "pg" in small letters isn't found.
 */
const getPosition = (code: string | undefined) => positions.get(code ?? '') ?? '未知';

export const BasketballCastPage = observer(function BasketballCastPage({ match }: { match: MatchData }) {
  // Players on one side are enough to show both tables; the other then has its header and no rows.
  // With none on either side the tab is handed false instead of tables.
  const { homeName, awayName, homeLogo, awayLogo } = match.game;
  return (
    <MatchTab loaded={match.basketballCast}>
      {({ home, away }) =>
        (home.length > 0 || away.length > 0) && (
          <>
            <CastTable isHome name={homeName} logo={homeLogo} players={home} />
            <CastTable isHome={false} name={awayName} logo={awayLogo} players={away} />
          </>
        )
      }
    </MatchTab>
  );
});

/**
 * Lies under the header's picture, so the white text stays readable while that loads or if it
 * fails. The dialog also uses it for the glow around the photo.
 */
const colourOf = (isHome: boolean) => (isHome ? '#e53935' : '#1976d2');

interface CastTableProps {
  isHome: boolean;
  name: string | null;
  logo: string | null;
  /**
   * One inner list a player, read by the positions at the top. A position the row lacks gives
   * undefined, which React draws as nothing.
   */
  players: string[][];
}

/**
 * Header and rows both go through `COLUMNS` with the same fixed cell width, which keeps titles
 * above their figures; a change of width has to be made in both. A tap hands the dialog the whole
 * row, so nothing has to be looked up again.
 */
function CastTable({ isHome, name, logo, players }: CastTableProps) {
  return (
    <Card>
      <header
        className="flex h-[0.8rem] items-center gap-6 bg-cover px-10 text-[0.24rem] font-semibold text-white"
        style={{
          backgroundImage: `url(${ownPicture(`competition/bg_${isHome ? 'red' : 'blue'}`)})`,
          backgroundColor: colourOf(isHome),
        }}
      >
        <ViImage url={logo} errorImagePath="competition/team_logo_default.jpg" size="0.48rem" />
        <span className="min-w-0 grow truncate">{name}</span>
        {COLUMNS.map(([title]) => (
          <span key={title} className="w-[0.68rem] shrink-0 text-center">
            {title}
          </span>
        ))}
      </header>
      {players.map((player, index) => (
        <button
          key={index}
          className="flex w-full items-center gap-6 border-t border-[#f0f1f3] px-10 py-8 text-left active:bg-paper"
          onClick={() => showDialog(PlayerDialog, { isHome, player })}
        >
          <ViImage url={player[PHOTO] ?? null} errorImagePath="competition/player_default" size="0.9rem" />
          <span className="min-w-0 grow">
            <b className="block truncate text-[0.26rem] font-semibold">{player[NAME]}</b>
            <span className="mt-3 flex items-center gap-5 text-[0.22rem] text-slate">
              <span className="max-w-[0.9rem] shrink-0 truncate">{player[SHIRT_NUMBER]}号</span>
              <PositionTag>{getPosition(player[POSITION])}</PositionTag>
            </span>
          </span>
          {COLUMNS.map(([title, position]) => (
            <b key={title} className="w-[0.68rem] shrink-0 text-center text-[0.24rem] font-semibold">
              {player[position]}
            </b>
          ))}
        </button>
      ))}
    </Card>
  );
}

/**
 * Reads the same row as the table, but walks `FIGURES` instead of `COLUMNS`: 助攻 has index 7 and so
 * shows position 10. `isHome` chooses the wider picture, whose name ends in 2, and the colours of
 * the strip at the bottom.
 */
function PlayerDialog({ isHome, player }: { isHome: boolean; player: string[] }) {
  // The page this dialog stands on; the button at the bottom closes it.
  const page = usePage();
  return (
    <div
      className="flex max-h-full w-[6.3rem] flex-col items-center overflow-y-auto pt-[0.5rem] pb-10"
      role="dialog"
      aria-label={player[NAME]}
    >
      <header
        className="relative flex min-h-[1.26rem] w-full shrink-0 items-center justify-center rounded-t-8 bg-cover py-6 pr-16 pl-[2.3rem] text-center text-[0.32rem] font-semibold text-white"
        style={{
          backgroundImage: `url(${ownPicture(`competition/bg_${isHome ? 'red' : 'blue'}2`)})`,
          backgroundColor: colourOf(isHome),
        }}
      >
        <NetImage
          src={player[PHOTO] ?? null}
          fallback="competition/player_default"
          className="absolute -top-[0.4rem] left-[0.3rem] size-[1.8rem] rounded-full border-2 border-white"
          style={{ boxShadow: `0 4px 10px ${colourOf(isHome)}` }}
        />
        <span className="wrap-anywhere">{player[NAME]}</span>
      </header>
      <dl className="w-full bg-white px-[0.4rem] pt-[0.3rem] pb-8 text-[0.26rem]">
        {FIGURES.map((title, index) => (
          <div key={title} className="flex justify-between gap-20 py-[0.1rem]">
            <dt className="shrink-0 text-slate">{title}</dt>
            <dd className="min-w-0 font-semibold wrap-anywhere text-[#1d2023] tabular-nums">
              {player[FIRST_FIGURE + index]}
            </dd>
          </div>
        ))}
      </dl>
      <i
        className={`mb-20 h-8 w-full shrink-0 rounded-b-8 bg-linear-to-r ${
          isHome ? 'from-[#ff3f51] to-[#ff7171]' : 'from-[#2b75ff] to-[#60a9ff]'
        }`}
      />
      <IconButton icon="competition/icon_delete" label="关闭" size="size-[0.64rem]" onClick={page.close} />
    </div>
  );
}
