// The month that a page shows, and the button that lets one choose another.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { serviceTime } from '../../platform/service_time';
import { formatDate } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { MyPicker, type PickerTexts } from './date_picker';

const toUnix = (date: Date) => date.getTime() / 1000;

export class ChosenMonth {
  date = new Date(serviceTime.present());
  /** Nothing is older; 0 while that isn't known. */
  firstYear = 0;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get label(): string {
    return `${this.date.getFullYear()}年${this.date.getMonth() + 1}月`;
  }

  /** From its first second up to the first of the next month, by the phone's time. */
  get range() {
    const [year, month] = [this.date.getFullYear(), this.date.getMonth()];
    return { startTime: toUnix(new Date(year, month)), endTime: toUnix(new Date(year, month + 1)) };
  }

  choose(date: Date): void {
    this.date = date;
  }

  openPicker(texts?: PickerTexts): void {
    const { date, firstYear, choose } = this;
    MyPicker.showPicker({ initialDate: date, firstYear, texts, onConfirm: choose });
  }
}

interface Props {
  month: ChosenMonth;
  /** How the button writes the month, and what its picker says, where a page has its own way. */
  pattern?: string;
  texts?: PickerTexts;
}

export const MonthButton = observer(function MonthButton({ month, pattern, texts }: Props) {
  return (
    <button
      className="pressable flex h-44 items-center gap-6 px-16 text-14 text-slate"
      onClick={() => month.openPicker(texts)}
    >
      {pattern ? formatDate(pattern, month.date) : month.label}
      <img src={ownPicture('personal_center/icon_down')} alt="选择月份" className="size-10 object-contain" />
    </button>
  );
});
