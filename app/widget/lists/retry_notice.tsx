// In place of what couldn't be loaded: the reason, and another try.
import { EmptyWidget } from './empty_widget';
import { useRetry } from './use_retry';

export function RetryNotice({ text, onRetry }: { text: string; onRetry: () => Promise<unknown> }) {
  useRetry(() => void onRetry());
  return (
    <div className="flex flex-col items-center gap-20 pb-40">
      <EmptyWidget text={text} />
      <button
        className="pressable h-36 w-96 rounded-4 bg-gold text-14 text-white"
        onClick={() => void onRetry()}
      >
        重试
      </button>
    </div>
  );
}
