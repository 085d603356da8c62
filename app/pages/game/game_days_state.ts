// The days of schedule and results: six as tabs, the others by the calendar.
import { makeAutoObservable } from 'mobx';
import { ServiceUrl } from '../../http/service_url';
import { today } from '../../utils/passing_time';
import { showDayPicker } from './day_picker';
import type { ScoreListOptions } from './score_list_state';
import { matchRow, rowsOfResults } from './score_rows';

const DAYS = 6;
/** How far the calendar reaches. */
const REACH = 30;

export interface Kind {
  url: string;
  arrange: ScoreListOptions['arrange'];
  /** From today. */
  firstDay: number;
  calendar: [from: number, to: number];
  /** The tab that takes a day that has none. */
  spareTab: number;
}
export const schedule: Kind = {
  url: ServiceUrl.GET_GAME_SCHEDULE,
  arrange: (games) => games.map(matchRow),
  firstDay: 0,
  calendar: [0, REACH],
  spareTab: DAYS - 1,
};
export const results: Kind = {
  url: ServiceUrl.GET_GAME_FINISH,
  arrange: rowsOfResults,
  firstDay: 1 - DAYS,
  calendar: [-REACH, 0],
  spareTab: 0,
};

/** The same time of day, so many days later. */
function dayAfter(date: Date, days: number): Date {
  const day = new Date(date);
  day.setDate(day.getDate() + days);
  return day;
}

const isSameDay = (a: Date, b: Date) => a.getTime() === b.getTime();

export class GameDaysState {
  /** None is today, also when another day has begun. */
  private chosen: Date | null = null;
  private spareDay: Date | null = null;
  readonly #kind: Kind;

  constructor(kind: Kind) {
    this.#kind = kind;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  private get today(): Date {
    return new Date(today.start * 1000);
  }

  /** The midnight at which each day begins. */
  get days(): Date[] {
    const { firstDay, spareTab } = this.#kind;
    const days = Array.from({ length: DAYS }, (_, index) => dayAfter(this.today, firstDay + index));
    const { spareDay } = this;
    if (spareDay && !days.some((day) => isSameDay(day, spareDay))) days[spareTab] = spareDay;
    return days;
  }

  get tab(): number {
    const { chosen } = this;
    const tab = chosen ? this.days.findIndex((day) => isSameDay(day, chosen)) : -1;
    return tab < 0 ? 0 - this.#kind.firstDay : tab;
  }

  showTab(index: number): void {
    this.showDay(this.days[index]!);
  }

  chooseDay(): void {
    const [from, to] = this.#kind.calendar;
    showDayPicker({
      first: dayAfter(this.today, from),
      last: dayAfter(this.today, to),
      chosen: this.days[this.tab]!,
      onChoose: this.showDay,
    });
  }

  /** A day without a tab takes the place of the one farthest from today. */
  showDay(day: Date): void {
    if (!this.days.some((each) => isSameDay(each, day))) this.spareDay = day;
    this.chosen = isSameDay(day, this.today) ? null : day;
  }

  stretchOf(index: number) {
    const day = this.days[index]!;
    // Some days have 23 or 25 hours.
    return { startTime: day.getTime() / 1000, endTime: dayAfter(day, 1).getTime() / 1000 };
  }
}
