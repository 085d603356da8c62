// The odds of a match at each bookmaker: Asian handicap, European, and goals over or under.
import { observer } from 'mobx-react-lite';
import type { Json } from '../../../model/codec';
import type { Asia, Eu } from '../../../model/match_data';
import { CustomRoute, pageStack } from '../../../routers/page_stack';
import {
  Card,
  MatchTab,
  TableSwitch,
  tableHeaderTextStyle,
  tableRowBlack,
  tableRowGrey,
} from './competition_common';
import type { MatchData } from './match_data';
import { BasketballDataDetailPage } from './odds_changes_page';
import {
  ASIA,
  COMPANY_NAME,
  CURRENT,
  EUROPE,
  FLAG,
  GOALS,
  type OddsTable,
  cellText,
  europeColumns,
  getDataNowTs,
  getDataTableRowTs,
  statisticPositions,
} from './odds_tables';

/**
 * The switch hands back a position in this list as the table's number, so the order must stay that
 * of ASIA, EUROPE and GOALS.
 */
const TITLES = ['亚指', '欧指', '进球数'];
/** First values of the handicap and goals tables. */
const HANDICAP_VALUES = [2, 3, 4];

/** One page for both sports. */
export const BasketballDataPage = observer(function BasketballDataPage({ match }: { match: MatchData }) {
  // Built outside the callback below, so drawing the switch needs no loaded odds.
  const tables = <TableSwitch titles={TITLES} index={match.oddsTable} onSelect={match.showOddsTable} />;
  return (
    <MatchTab loaded={match.odds} header={tables}>
      {({ asia, eu, bs }) => {
        // The European table comes first because it has its own shape, with highest, lowest and
        // average values besides the list. A missing table and an empty list both end in null,
        // which MatchTab gets as having no content.
        if (match.oddsTable === EUROPE) return eu?.list.length ? <Europe match={match} eu={eu} /> : null;
        // With Europe dealt with, what isn't ASIA is the goals table. The two have rows of the
        // same layout and share Handicap.
        const table = match.oddsTable === ASIA ? asia : bs;
        return table?.list.length ? <Handicap match={match} table={table} /> : null;
      }}
    </MatchTab>
  );
});

/**
 * Passes on the whole list and not just the tapped row, because the detail page offers the other
 * bookmakers too; i tells it where to begin.
 */
function toDetail(match: MatchData, companies: Json[][], i: number, type: OddsTable): void {
  const route = CustomRoute(BasketballDataDetailPage, { match, companies, i, type });
  // isPublic stands after the spread, so it holds whatever the route itself says.
  pageStack.push({ ...route, isPublic: true });
}

/**
 * Draws the handicap and the goals table alike. For the first value at 2 the current one stands at
 * 2+3=5 and its flag at 5+3=8, and that flag, not a comparison of the two values, sets the colour.
 * A tap looks up which of the two tables is open at that moment.
 */
const Handicap = observer(function Handicap({ match, table }: { match: MatchData; table: Asia }) {
  const { list } = table;
  // The header and the rows are grids of their own and line up because they share these columns.
  // The last one is for the arrow; the header has three cells and leaves it empty.
  const columns = 'grid grid-cols-[1fr_2fr_2fr_0.4rem] items-center text-center';
  return (
    <Card className="pb-6">
      <div className={`${columns} h-[0.64rem] border-b border-[#f0f1f3] ${tableHeaderTextStyle}`}>
        <span>公司</span>
        <span>初盘</span>
        <span>即时盘（滚球）</span>
      </div>
      {list.map((row, index) => (
        <button
          key={cellText(row[0])}
          className={`${columns} min-h-[0.8rem] w-full active:bg-paper`}
          onClick={() => toDetail(match, list, index, match.oddsTable === ASIA ? ASIA : GOALS)}
        >
          <Company row={row} />
          <span className="flex justify-evenly">
            {HANDICAP_VALUES.map((position) => (
              <span key={position} className={tableRowGrey}>
                {cellText(row[position])}
              </span>
            ))}
          </span>
          <span className="flex justify-evenly">
            {HANDICAP_VALUES.map((position) => (
              <span key={position} className={getDataTableRowTs(row[position + CURRENT + FLAG])}>
                {cellText(row[position + CURRENT])}
              </span>
            ))}
          </span>
          <Arrow />
        </button>
      ))}
    </Card>
  );
});

/**
 * These rows carry no flags, so Value colours the current odds by comparing them with the first
 * ones. In a basketball row the home win is read from 4 and 7, the away win from 2 and 5.
 */
function Europe({ match, eu }: { match: MatchData; eu: Eu }) {
  const { list } = eu;
  const columns = europeColumns[match.ballType];
  // Shared by the header and the rows so that they line up: name, labels, one column per outcome,
  // then the arrow. Football gets 3+2=5 equal columns, basketball 2+2=4. The header fills the
  // labels' column with an empty span.
  const grid = {
    className: 'grid w-full items-center text-center',
    style: { gridTemplateColumns: `repeat(${columns.length + 2}, minmax(0, 1fr)) 0.4rem` },
  };
  return (
    <>
      <Card>
        <Statistic match={match} title="最高值" values={eu.max} />
        <Statistic match={match} title="最低值" values={eu.min} />
        <Statistic match={match} title="平均值" values={eu.average} />
      </Card>
      <Card>
        <div style={grid.style} className={`${grid.className} h-[0.64rem] ${tableHeaderTextStyle}`}>
          <span>公司</span>
          <span />
          {columns.map(({ title }) => (
            <span key={title}>{title}</span>
          ))}
        </div>
        {list.map((row, index) => (
          <button
            key={cellText(row[0])}
            style={grid.style}
            className={`${grid.className} border-t border-[#f0f1f3] py-8 active:bg-paper`}
            onClick={() => toDetail(match, list, index, EUROPE)}
          >
            <Company row={row} />
            <Labels />
            {columns.map(({ title, position }) => (
              <Value key={title} initial={row[position]} current={row[position + CURRENT]} />
            ))}
            <Arrow />
          </button>
        ))}
      </Card>
    </>
  );
}

/**
 * These values have neither id nor name in front, so positions start at 0 and not at 2. Football
 * pairs 0 with 3, 1 with 4 and 2 with 5; basketball leaves out the middle pair.
 */
function Statistic({ match, title, values }: { match: MatchData; title: string; values: string[] }) {
  return (
    <div className="flex border-t border-[#f0f1f3] py-8 text-center first:border-0">
      <span className={`flex flex-1 items-center justify-center ${tableRowBlack}`}>{title}</span>
      <span className="flex flex-2 justify-evenly *:flex-1">
        <Labels />
        {statisticPositions[match.ballType].map((position) => (
          <Value key={position} initial={values[position]} current={values[position + CURRENT]} />
        ))}
      </span>
    </div>
  );
}

/**
 * Stacks the first value above the current one. A missing value is drawn as an empty text and, not
 * being a number, leaves the current one black, as do equal numbers written differently, such as
 * 1.80 and 1.8.
 */
function Value({ initial, current }: { initial: Json | undefined; current: Json | undefined }) {
  return (
    <span className="flex min-w-0 flex-col gap-4">
      <span className={tableRowGrey}>{cellText(initial)}</span>
      <span className={getDataNowTs(initial, current)}>{cellText(current)}</span>
    </span>
  );
}

/**
 * Has the same column direction and gap as Value, which puts 初盘 beside the first values and 即盘
 * beside the current ones. Change the gap in both or the lines drift apart.
 */
const Labels = () => (
  <span className={`flex flex-col gap-4 ${tableRowGrey}`}>
    <span>初盘</span>
    <span>即盘</span>
  </span>
);

/**
 * A long name may break anywhere, even without spaces, and is cut after two lines, so it can't
 * push the odds aside.
 */
const Company = ({ row }: { row: Json[] }) => (
  <span className={`line-clamp-2 px-4 wrap-anywhere ${tableRowBlack}`}>{cellText(row[COMPANY_NAME])}</span>
);

/**
 * Mere decoration, hidden from screen readers: the button around it takes the tap.
 */
const Arrow = () => (
  <svg viewBox="0 0 8 14" className="h-10 w-6 fill-none stroke-[#c9ced4] stroke-2" aria-hidden>
    <path d="M1 1l6 6-6 6" />
  </svg>
);
