// Asks something and tells which of its buttons was tapped: `FunctionUtil.popDialog(ShowConfirmDialog, …)`.
import { usePage } from '../../routers/page_context';
import { FunctionUtil } from '../../routers/page_stack';

interface Props {
  content: string;
  /** Labels of the buttons, from left to right. */
  items: readonly string[];
  onTap: (index: number) => void;
}

/** Does what the user confirms. */
export function askFirst(content: string, act: () => void, yes = '确认'): void {
  FunctionUtil.popDialog(ShowConfirmDialog, {
    content,
    items: ['取消', yes],
    onTap: (index) => index === 1 && act(),
  });
}

export function ShowConfirmDialog({ content, items, onTap }: Props) {
  const page = usePage();

  function tap(index: number) {
    if (page.isClosing) return;
    try {
      onTap(index);
    } finally {
      page.close();
    }
  }

  return (
    <div
      role="alertdialog"
      aria-label={content}
      className="flex w-264 flex-col items-center rounded-4 bg-white pt-30 pb-20"
    >
      <h2 className="text-18 font-semibold">提示</h2>
      <p className="mx-15 mt-10 mb-30 overflow-clip text-center text-14 wrap-anywhere text-slate">
        {content}
      </p>
      <div className="flex gap-8 text-14 font-semibold text-slate">
        {items.map((label, index) => (
          <button
            key={index}
            className="h-40 w-110 rounded-4 bg-[#f0f2f5] active:bg-line"
            onClick={() => tap(index)}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  );
}
