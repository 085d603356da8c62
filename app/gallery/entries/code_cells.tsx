import { ToastUtil } from '../../utils/toast_util';
import { CellInputWidget } from '../../widget/inputs/cell_input';
import type { Exhibit } from '../exhibit';

export default {
  title: 'Code cells',
  states: {
    'Four digits': () => (
      <div className="px-16">
        <CellInputWidget inputCompleteCallback={ToastUtil.show} />
      </div>
    ),
  },
} satisfies Exhibit;
