// A sheet with a calendar in which one taps a day.
import { clsx } from 'clsx';
import { usePage } from '../../routers/page_context';
import { type PageEntry, showSheet } from '../../routers/page_stack';
import { formatDate } from '../../utils/date_util';
import { today } from '../../utils/passing_time';

interface Props {
  /** Midnights; both ends can be chosen. */
  first: Date;
  last: Date;
  chosen: Date;
  onChoose: (day: Date) => void;
}

export const showDayPicker = (props: Props): PageEntry => showSheet(DayPicker, props);

/** Whole weeks, from Sunday to Saturday, that hold all days from first to last. */
function weeksBetween(first: Date, last: Date): Date[][] {
  const weeks: Date[][] = [];
  const sunday = new Date(first);
  sunday.setDate(first.getDate() - first.getDay());
  while (sunday <= last) {
    weeks.push(
      Array.from(
        { length: 7 },
        (_, day) => new Date(sunday.getFullYear(), sunday.getMonth(), sunday.getDate() + day),
      ),
    );
    sunday.setDate(sunday.getDate() + 7);
  }
  return weeks;
}

function DayPicker({ first, last, chosen, onChoose }: Props) {
  const page = usePage();
  const weeks = weeksBetween(first, last);
  const midnight = today.start * 1000;
  const choose = (day: Date) => {
    page.close();
    onChoose(day);
  };
  return (
    <section className="rounded-t-8 bg-white pb-safe" role="dialog" aria-label="选择日期">
      <header className="grid h-48 grid-cols-[1fr_auto_1fr] items-center text-16">
        <button className="pressable h-full justify-self-start px-16 text-slate" onClick={page.close}>
          取消
        </button>
        <h2 className="font-semibold text-midnight">选择日期</h2>
      </header>
      <div className="grid grid-cols-7 px-12 pb-16 text-center">
        {weeks[0]!.map((day) => (
          <span key={day.getDay()} className="py-6 text-12 text-mist">
            {formatDate('EEE', day).slice(1)}
          </span>
        ))}
        {weeks.flat().map((day) => {
          const isChosen = day.getTime() === chosen.getTime();
          const startsMonth = day.getDate() === 1 || day.getTime() === first.getTime();
          return (
            <button
              key={day.getTime()}
              disabled={day < first || day > last}
              aria-label={formatDate('MM月dd日 EEEE', day)}
              aria-pressed={isChosen}
              className="pressable flex h-46 flex-col items-center justify-center text-15 disabled:text-[#d5d9de]"
              onClick={() => choose(day)}
            >
              <span
                className={clsx(
                  'flex size-38 flex-col items-center justify-center rounded-full leading-none',
                  isChosen ? 'bg-gold font-semibold text-white' : day.getTime() === midnight && 'text-gold',
                )}
              >
                {day.getDate()}
                <small className="mt-2 text-9">
                  {day.getTime() === midnight ? '今天' : startsMonth && `${day.getMonth() + 1}月`}
                </small>
              </span>
            </button>
          );
        })}
      </div>
    </section>
  );
}
