// The sheet in which one chooses a year and a month.
import { useState } from 'react';
import { serviceTime } from '../../platform/service_time';
import { usePage } from '../../routers/page_context';
import { type PageEntry, showSheet } from '../../routers/page_stack';
import { Wheel } from './wheel';

/** The year wheel reaches as far back and ahead. */
const YEARS_AROUND = 100;
const TEXTS = { year: '年', month: '月', confirm: '确认' };

/** What stands behind each year and month, and on the button that takes the choice. */
export type PickerTexts = typeof TEXTS;

interface Props {
  /** Left out: now. */
  initialDate?: Date;
  /** Left out or 0: as many years back and ahead as one may want. Otherwise none before it, nor after this one. */
  firstYear?: number;
  texts?: PickerTexts;
  onConfirm: (date: Date) => void;
}

export const MyPicker = {
  showPicker(props: Props): PageEntry {
    return showSheet(MyDatePicker, props);
  },
};

export const MyDate = {
  /** How many days the date's month has. */
  daysInMonth(date: Date): number {
    return new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate();
  },

  /** The same day and time in another month, or its last day where it is shorter. */
  inMonth(date: Date, year: number, month: number): Date {
    const moved = new Date(date);
    moved.setFullYear(year, month, Math.min(date.getDate(), MyDate.daysInMonth(new Date(year, month))));
    return moved;
  },
};

function MyDatePicker({ initialDate, firstYear: earliest, texts = TEXTS, onConfirm }: Props) {
  const page = usePage();
  const [now] = useState(() => new Date(serviceTime.present()));
  const initial = initialDate ?? now;
  const thisYear = now.getFullYear();
  const firstYear = earliest ? Math.min(earliest, thisYear) : thisYear - YEARS_AROUND;
  const lastYear = earliest ? thisYear : thisYear + YEARS_AROUND;
  const [year, setYear] = useState(initial.getFullYear());
  const [month, setMonth] = useState(initial.getMonth());
  const years = Array.from(
    { length: lastYear - firstYear + 1 },
    (_, index) => firstYear + index + texts.year,
  );
  const months = Array.from({ length: 12 }, (_, index) => index + 1 + texts.month);

  const confirm = () => {
    page.close();
    onConfirm(MyDate.inMonth(initial, year, month));
  };

  return (
    <div className="rounded-t-8 bg-white pb-safe" role="dialog" aria-label="选择日期">
      <header className="flex h-48 items-center justify-between text-16">
        <button className="pressable h-full px-16 text-slate" onClick={page.close}>
          取消
        </button>
        <h2 className="font-semibold text-midnight">选择日期</h2>
        <button className="pressable h-full px-16 text-gold" onClick={confirm}>
          {texts.confirm}
        </button>
      </header>
      <div className="relative flex gap-12 p-6">
        <div className="absolute inset-x-12 top-1/2 h-36 -translate-y-1/2 rounded-8 bg-gold/12" />
        <Wheel
          name="年"
          labels={years}
          index={year - firstYear}
          onChange={(row) => setYear(firstYear + row)}
        />
        <Wheel name="月" labels={months} index={month} onChange={setMonth} />
      </div>
    </div>
  );
}
