// A sheet of actions: `showSheet(ListDialogWidget, …)`.
import { clsx } from 'clsx';
import { usePage } from '../../routers/page_context';

interface Props {
  list: readonly (string | number)[];
  onItemClick: (index: number) => void;
  isBlack?: boolean;
}

const MOST_VISIBLE = 7;
const ROW = 50;

export function ListDialogWidget({ list, onItemClick, isBlack = false }: Props) {
  const page = usePage();

  function tap(index: number) {
    if (page.isClosing) return;
    page.close();
    onItemClick(index);
  }

  const row = 'flex h-50 w-full shrink-0 items-center justify-center text-16 active:opacity-60';
  const strip = isBlack ? 'bg-midnight' : 'bg-paper';
  return (
    <div
      role="dialog"
      className={clsx(
        'flex max-h-[calc(100dvh-24px)] flex-col overflow-hidden rounded-t-8 pb-safe',
        isBlack ? 'bg-night text-white' : 'bg-white text-[#1d2023]',
      )}
    >
      <div
        className="no-scrollbar min-h-0 overflow-y-auto overscroll-contain"
        style={{ height: Math.min(list.length, MOST_VISIBLE) * ROW }}
      >
        {list.map((entry, index) => (
          <button
            key={index}
            className={clsx(row, 'border-b-[0.5px]', isBlack ? 'border-midnight' : 'border-paper')}
            onClick={() => tap(index)}
          >
            {entry}
          </button>
        ))}
      </div>
      <div className={clsx('h-10 shrink-0', strip)} />
      <button className={row} onClick={page.close}>
        取消
      </button>
    </div>
  );
}
