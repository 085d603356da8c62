// How the two sides of a match have played before: against one another, and lately.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../../constant/constant';
import type { AnalysisRecord } from '../../../model/match_data';
import { ownPicture } from '../../../utils/pictures';
import { ViImage } from '../../../widget/pictures/net_image';
import { Card, MatchTab } from './competition_common';
import type { MatchData } from './match_data';

interface Result {
  word: string;
  text: string;
  /**
   * Empty for an unknown result, which also leaves out the white text of the badge.
   */
  badge: string;
}

/** By the record's `result`. */
const results: Record<number, Result> = {
  2: { word: '胜', text: 'text-[#ff3f51]', badge: 'bg-linear-to-r from-[#ff3f51] to-[#ff7171]' },
  1: { word: '平', text: 'text-[#2196f3]', badge: 'bg-linear-to-r from-[#2196f3] to-[#40c4ff]' },
  0: { word: '负', text: 'text-[#28ad24]', badge: 'bg-linear-to-r from-[#28ad24] to-[#42d13e]' },
};
/**
 * Its empty classes let the word and the side's name inherit their colour.
 */
const unknown: Result = { word: '暂无', text: '', badge: '' };
/**
 * A null result becomes -1, which has no entry, so it ends as `unknown` just like a number outside
 * 0 to 2.
 */
const resultOf = (record: AnalysisRecord) => results[record.result ?? -1] ?? unknown;

/** Wins, draws and losses, and the wins of a hundred matches. */
function summary(records: readonly AnalysisRecord[]) {
  // Compares with the raw `result`, so a record without a known one counts as neither win, draw
  // nor loss.
  const count = (result: number) => records.filter((record) => record.result === result).length;
  const wins = count(2);
  // The rate is rounded down and divides by all records, even those without a known result: 4
  // wins, 3 draws, 1 loss and 2 unknown give 40, not 50. An empty list would give NaN, so callers
  // have to keep it out.
  return { wins, draws: count(1), losses: count(0), rate: Math.floor((wins * 100) / records.length) };
}

/** One page for both sports. */
export const BasketballAnalysisPage = observer(function BasketballAnalysisPage({
  match,
}: {
  match: MatchData;
}) {
  // The names serve twice, as titles and as the `side` that rows look for, so they must be spelled
  // as in the records. An empty `home` list leaves the tab without any of the three cards, while
  // an empty `history` or `away` drops only its own.
  const { homeName, awayName, homeLogo, awayLogo } = match.game;
  return (
    <MatchTab loaded={match.analysis}>
      {({ history, home, away }) =>
        home.length > 0 ? (
          <>
            <AnalysisCard title="历史交锋（近10场）" side={homeName} records={history} />
            <AnalysisCard title={homeName} logo={homeLogo} side={homeName} records={home} />
            <AnalysisCard title={awayName} logo={awayLogo} side={awayName} records={away} />
          </>
        ) : null
      }
    </MatchTab>
  );
});

interface CardProps {
  title: string | null;
  /** Of the side; without one, the app's own sign. */
  logo?: string | null;
  /** Whose results they are. */
  side: string | null;
  /**
   * Shown in the order they come; nothing here sorts or shortens them, and the summary counts
   * every one.
   */
  records: readonly AnalysisRecord[];
}

/**
 * A `logo` left out differs from a null one: undefined draws the app's sign, as for the history of
 * both teams, while null still goes to `ViImage` along with the default team picture.
 */
function AnalysisCard({ title, logo, side, records }: CardProps) {
  // Has to come before `summary`, which would divide by zero and put "NaN%" in the header.
  if (records.length === 0) return null;
  const { wins, draws, losses, rate } = summary(records);
  return (
    <Card>
      <header className="flex min-h-[0.88rem] flex-wrap items-center justify-between gap-x-10 border-b border-[#f0f1f3] px-12 py-6">
        <h2 className="flex min-w-0 items-center gap-6 text-[0.24rem] font-semibold">
          {logo === undefined ? (
            <img src={ownPicture('common/titleicon_rise')} alt="" className="size-[0.4rem]" />
          ) : (
            <ViImage url={logo} errorImagePath="competition/team_logo_default.jpg" size="0.4rem" />
          )}
          <span className="truncate">{title}</span>
        </h2>
        <p className="ml-auto text-[0.24rem]">
          主队，<span className="text-alert">{wins}胜</span>
          <span className="text-[#4caf50]">{losses}负</span>
          {draws}平，胜率<span className="text-alert">{rate}%</span>
        </p>
      </header>
      <div className="mx-12 mt-8 flex justify-between rounded-2 bg-paper px-8 py-6 text-[0.22rem] text-slate">
        <span>日期</span>
        <span>比赛</span>
        <span>{Constant.check ? '让分' : '盘路'}</span>
      </div>
      {records.map((record, index) => (
        <Row key={index} record={record} side={side} />
      ))}
    </Card>
  );
}

/**
 * One result colours three things: the side's name, the word and the badge. The badge holds the
 * quotation, so its colour tells how the match ended for the side, not anything about the
 * quotation. An empty quotation reads 暂无, just as a null one does.
 */
function Row({ record, side }: { record: AnalysisRecord; side: string | null }) {
  const result = resultOf(record);
  // Only the name equal to `side` takes the result's colour, at home or away. With side A and a
  // record of B against A whose result is 2, A turns red and B stays slate.
  const nameLooks = (name: string | null) => (name === side ? result.text : 'text-slate');
  return (
    <div className="mx-12 flex items-center border-t border-[#f0f1f3] py-10 text-[0.22rem] first-of-type:border-0">
      <div className="w-[1.5rem] shrink-0 text-slate">
        <p className="truncate">{record.competitionName}</p>
        <p className="truncate">{record.date}</p>
      </div>
      <div className="grid min-w-0 grow grid-cols-[1fr_auto_1fr] items-center gap-4 text-center">
        <Side name={record.homeName} score={record.homeScore} looks={nameLooks(record.homeName)} />
        <span className="text-slate">VS</span>
        <Side name={record.awayName} score={record.awayScore} looks={nameLooks(record.awayName)} />
      </div>
      <div className="flex w-[0.9rem] shrink-0 flex-col items-end gap-4">
        <span className={result.text}>{result.word}</span>
        <span
          className={clsx(
            'h-[0.32rem] max-w-full min-w-[0.65rem] truncate rounded-2 px-4 text-center leading-[0.32rem] font-semibold',
            result.badge && 'text-white',
            result.badge,
          )}
        >
          {record.quotation || '暂无'}
        </span>
      </div>
    </div>
  );
}

/**
 * A score of 0 is drawn as 0, while null leaves the place above the name empty. `looks` is a class
 * name that the row has already chosen.
 */
function Side({ name, score, looks }: { name: string | null; score: number | null; looks: string }) {
  return (
    <div className="min-w-0">
      <b className="text-[0.32rem] font-semibold text-[#1d2023]">{score}</b>
      <p className={`truncate ${looks}`}>{name}</p>
    </div>
  );
}
