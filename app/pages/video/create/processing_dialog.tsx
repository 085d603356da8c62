// Covers the recorder while a clip is looked at.
import { FunctionUtil, type PageEntry } from '../../../routers/page_stack';
import { VectorAnimation } from '../../../widget/pictures/vector_animation';

export function showProcessing(): PageEntry {
  return FunctionUtil.popDialog2(ProcessingDialog, {});
}

function ProcessingDialog() {
  return (
    <div
      className="flex h-185 w-156 flex-col items-center justify-center gap-12 rounded-4 bg-white text-14"
      role="progressbar"
      aria-label="视频处理中"
    >
      <VectorAnimation name="dealVideo.zip" className="size-100" />
      视频处理中...
    </div>
  );
}
