// How long ago something was. It goes on by itself while it is in sight.
import { createAtom } from 'mobx';
import { observer } from 'mobx-react-lite';
import { DateUtil } from '../../utils/date_util';

const BEAT = 5000;
let timer: ReturnType<typeof setInterval>;
const beat = createAtom(
  'beat',
  () => (timer = setInterval(() => beat.reportChanged(), BEAT)),
  () => clearInterval(timer),
);

interface Props {
  /** In seconds. */
  time: number;
  /** For days further away. */
  pattern?: string;
}

export const AboutTime = observer(function AboutTime({ time, pattern = 'yyyy-MM-dd HH:mm' }: Props) {
  beat.reportObserved();
  return <time>{DateUtil.getAboutDate(pattern, time)}</time>;
});
