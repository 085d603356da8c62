// The days of schedule and results: six as tabs, the others by the calendar.
import { makeAutoObservable } from 'mobx';
import { ServiceUrl } from '../../http/service_url';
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

const today = () => new Date(new Date().setHours(0, 0, 0, 0));

export class GameDaysState {
  /** The midnight at which each day begins. They stay for as long as the app runs. */
  days: Date[];
  tab: number;

  readonly #kind: Kind;

  constructor(kind: Kind) {
    this.#kind = kind;
    this.days = Array.from({ length: DAYS }, (_, index) => dayAfter(today(), kind.firstDay + index));
    this.tab = -kind.firstDay;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  showTab(index: number): void {
    this.tab = index;
  }

  chooseDay(): void {
    const [from, to] = this.#kind.calendar;
    showDayPicker({
      first: dayAfter(today(), from),
      last: dayAfter(today(), to),
      chosen: this.days[this.tab]!,
      onChoose: this.showDay,
    });
  }

  /** A day without a tab takes the place of the one farthest from today. */
  showDay(day: Date): void {
    const tab = this.days.findIndex((each) => each.getTime() === day.getTime());
    if (tab < 0) this.days[this.#kind.spareTab] = day;
    this.showTab(tab < 0 ? this.#kind.spareTab : tab);
  }

  stretchOf(index: number) {
    const startTime = this.days[index]!.getTime() / 1000;
    return { startTime, endTime: startTime + 86_400 };
  }
}
