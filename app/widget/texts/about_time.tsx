// How long ago something was. It goes on by itself while it is in sight.
import { observer } from 'mobx-react-lite';
import { DateUtil } from '../../utils/date_util';
import { passingTime } from '../../utils/passing_time';

interface Props {
  /** In seconds. */
  time: number;
  /** For days further away. */
  pattern?: string;
}

export const AboutTime = observer(function AboutTime({ time, pattern = 'yyyy-MM-dd HH:mm' }: Props) {
  // By a clock that is behind, what was just now is still to come.
  const past = Math.min(time, passingTime() / 1000);
  return <time>{DateUtil.getAboutDate(pattern, past)}</time>;
});
