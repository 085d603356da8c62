// What a page shows while its data is on its way. Answers that come at once aren't preceded by a flicker.
import { Spinner } from '../../routers/loading_dots';

export function LoadingWidget() {
  return (
    <div
      className="flex h-full animate-[fade-in_.2s_.15s_both] flex-col items-center justify-center gap-20 text-[0.24rem] text-slate"
      role="status"
    >
      <Spinner />
      玩命加载中...
    </div>
  );
}
