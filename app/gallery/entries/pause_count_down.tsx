import { CountDownWidget } from '../../pages/broadcast/count_down_widget';
import type { Exhibit } from '../exhibit';

export default {
  title: 'Pause countdown',
  states: {
    Counting: () => (
      <div className="relative h-480 bg-linear-to-br from-gold to-bronze">
        <CountDownWidget onFinish={() => {}} />
      </div>
    ),
  },
} satisfies Exhibit;
