import { useState } from 'react';
import { formatDate } from '../../utils/date_util';
import { MyPicker } from '../../widget/dialogs/date_picker';
import type { Exhibit } from '../exhibit';

function Chosen({ start }: { start: Date }) {
  const [date, setDate] = useState(start);
  return (
    <button
      className="mx-16 h-40 rounded-4 bg-gold px-16 text-white"
      onClick={() => MyPicker.showPicker({ initialDate: date, onConfirm: setDate })}
    >
      {formatDate('yyyy-MM-dd', date)}
    </button>
  );
}

export default {
  title: 'Date picker',
  states: {
    'From today': () => <Chosen start={new Date()} />,
    'From the last day of a long month': () => <Chosen start={new Date(2024, 2, 31)} />,
  },
} satisfies Exhibit;
