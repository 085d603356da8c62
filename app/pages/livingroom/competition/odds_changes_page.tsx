// How the odds of one bookmaker moved, with the other bookmakers of the table to choose from.
import { clsx } from 'clsx';
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../../eventbus/lifetime';
import { ask } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import type { Json } from '../../../model/codec';
import { network } from '../../../platform/network';
import { usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { Loaded } from '../../../utils/loaded';
import { LoadedScroll } from '../../../widget/lists/loaded_scroll';
import { TitleBar } from '../../../widget/bars/title_bar';
import { tableRowGrey } from './competition_common';
import type { MatchData } from './match_data';
import {
  CHANGE_TIME,
  COMPANY_ID,
  COMPANY_NAME,
  FLAG,
  GOALS,
  type OddsTable,
  cellText,
  changeColumns,
  getDataTableRowTs,
} from './odds_tables';

/**
 * The list and the index belong together: i counts within companies as they were when the page was
 * opened.
 */
interface OddsChangesProps {
  match: MatchData;
  /** Rows of the table that it was opened from. */
  companies: Json[][];
  /** The one to begin with. */
  i: number;
  /**
   * Serves as the index into the titles and the columns as well as a parameter of the request.
   */
  type: OddsTable;
}

/**
 * In the order of ASIA, EUROPE and GOALS, since the table's number is the index.
 */
const TITLES = ['亚指变化', '欧指变化', '进球数变化'];

/**
 * Holds which bookmaker is chosen and the changes loaded for it. initState starts the first load
 * and the two sources of later ones; choose moves to another bookmaker; dispose ends what
 * initState hung on the lifetime.
 */
export class OddsChanges {
  /**
   * A position in companies, not a bookmaker's id. It is read when a request is built, so it has
   * to be set before loading.
   */
  currentIndex: number;
  /**
   * The arrow function calls ask anew at each load, which lets one Loaded serve whichever
   * bookmaker is chosen at that time.
   */
  readonly changes = new Loaded(() => this.ask());
  readonly #life = new Lifetime();
  readonly #props: OddsChangesProps;
  readonly #page: Pick<PageEntry, 'isCovered'>;

  constructor(props: OddsChangesProps, page: Pick<PageEntry, 'isCovered'>) {
    this.#props = props;
    this.#page = page;
    this.currentIndex = props.i;
    // MobX leaves changes alone, and it can't see the # fields, so a render follows currentIndex
    // but not those. autoBind keeps this intact when a method is passed on as a callback.
    makeAutoObservable(this, { changes: false }, { autoBind: true });
  }

  initState(): void {
    void this.changes.load();
    // The condition and the target are functions, so they can be evaluated later: a page that gets
    // covered after mounting is noticed.
    this.#props.match.followWhile(
      this.#life,
      () => !this.#page.isCovered,
      () => this.changes,
    );
    // What onReturn gives back is put on the lifetime, so that dispose also ends the listening for
    // the network.
    this.#life.add(network.onReturn(() => void this.changes.retry()));
  }

  dispose(): void {
    this.#life.end();
  }

  /**
   * Tapping the chosen bookmaker again loads its changes once more. For another one the index has
   * to change first: from 0, choose(2) makes ask read the id in companies[2], while loading first
   * would ask for the old bookmaker again.
   */
  choose(index: number): void {
    if (index === this.currentIndex) return void this.changes.load();
    this.currentIndex = index;
    void this.changes.loadAnother();
  }

  private ask() {
    const { match, companies, type } = this.#props;
    const url = match.isBasketball
      ? ServiceUrl.GET_DATA_DETAIL_BASKETBALL
      : ServiceUrl.GET_DATA_DETAIL_FOOTBALL;
    // Ids may arrive as numbers or text; cellText makes both text. An index without a row gives an
    // empty text instead of throwing.
    const companyId = cellText(companies[this.currentIndex]?.[COMPANY_ID]);
    return ask.get(url, { id: match.matchId, type, companyId }, readChanges);
  }
}

/**
 * Checks the outer shape, a list of lists, and not the cells, which cellText and the flag lookup
 * accept whatever they hold. An empty list passes and draws no rows; anything else throws, so that
 * it isn't taken for changes.
 */
function readChanges(json: unknown): Json[][] {
  if (!Array.isArray(json) || !json.every(Array.isArray)) throw new TypeError('not a list of changes');
  return json;
}

export const BasketballDataDetailPage = observer(function BasketballDataDetailPage(props: OddsChangesProps) {
  const state = usePageState((page) => new OddsChanges(props, page));
  const { match, companies, type } = props;
  const columns = changeColumns[type][match.ballType];
  // Header and body are separate grids and must add up to the same fractions. With three columns
  // the header is 2+1+1+1+2 and the body 2 to 5; with two, 2+1+1+2 and 2 to 4. The minimum of 0
  // keeps a long text from widening its column.
  const values = `repeat(${columns.length}, minmax(0, 1fr)) minmax(0, 2fr)`;
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar title={TITLES[type]} />
      <div
        className={`grid h-[0.64rem] shrink-0 items-center text-center ${tableRowGrey}`}
        style={{ gridTemplateColumns: `minmax(0, 2fr) ${values}` }}
      >
        <span>公司</span>
        {columns.map(({ title }) => (
          <span key={title}>{title}</span>
        ))}
        <span>{type === GOALS ? '变化时间' : '变盘时间'}</span>
      </div>
      <div
        className="grid min-h-0 grow grid-rows-1"
        style={{ gridTemplateColumns: `minmax(0, 2fr) minmax(0, ${columns.length + 2}fr)` }}
      >
        <div className="no-scrollbar overflow-y-auto overscroll-none pb-safe">
          {companies.map((company, index) => (
            <button
              key={cellText(company[COMPANY_ID])}
              className={clsx(
                'flex h-[0.8rem] w-full items-center justify-center px-4',
                tableRowGrey,
                index === state.currentIndex && 'bg-white',
              )}
              aria-pressed={index === state.currentIndex}
              onClick={() => state.choose(index)}
            >
              <span className="line-clamp-2 wrap-anywhere">{cellText(company[COMPANY_NAME])}</span>
            </button>
          ))}
        </div>
        <LoadedScroll loaded={state.changes}>
          {(changes) =>
            changes.length > 0 && (
              <div className={clsx('pb-safe transition-opacity', state.changes.isOutdated && 'opacity-40')}>
                {changes.map((change, index) => (
                  <div
                    key={index}
                    className="grid h-[0.8rem] items-center bg-white text-center text-[0.24rem] even:bg-[#fcfcfd]"
                    style={{ gridTemplateColumns: values }}
                  >
                    {columns.map(({ title, position }) => (
                      <span key={title} className={getDataTableRowTs(change[position + FLAG])}>
                        {cellText(change[position])}
                      </span>
                    ))}
                    <span className={tableRowGrey}>{cellText(change[CHANGE_TIME])}</span>
                  </div>
                ))}
              </div>
            )
          }
        </LoadedScroll>
      </div>
    </div>
  );
});
