// The sheet in which a viewer picks the picture's definition, and an anchor that of the broadcast.
import { clsx } from 'clsx';
import { OnChooseLineEvent } from '../../../eventbus/events';
import { usePage } from '../../../routers/page_context';
import { HotEventBusUtils } from '../../../eventbus/event_bus_util';
import { SheetFrame } from '../../../widget/dialogs/sheet_frame';
import { HIGH_DEFINITION, STANDARD_DEFINITION } from '../stream_address';

const LINES = [
  { definition: HIGH_DEFINITION, name: '高清' },
  { definition: STANDARD_DEFINITION, name: '标清' },
];

interface Props {
  definition: number;
  /** The room that it is chosen for; the one on top, if left out. */
  roomId?: string;
}

export function ChooseLineWidget({ definition, roomId }: Props) {
  const page = usePage();
  const choose = (line: number) => {
    HotEventBusUtils.fire(new OnChooseLineEvent(line, roomId));
    page.close();
  };
  return (
    <SheetFrame label="线路" isBlack>
      <div className="flex">
        {LINES.map((line) => (
          <button
            key={line.definition}
            className="pressable flex h-96 flex-1 items-center justify-center text-14"
            aria-pressed={line.definition === definition}
            onClick={() => choose(line.definition)}
          >
            <span
              className={clsx(
                'flex h-32 w-96 items-center justify-center rounded-full border',
                line.definition === definition ? 'border-gold text-gold' : 'border-transparent text-mist',
              )}
            >
              {line.name}
            </span>
          </button>
        ))}
      </div>
    </SheetFrame>
  );
}
