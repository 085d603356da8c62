// Offers a newer release of the app.
import type { VerisonInfo } from '../../model/config';
import { update } from '../../platform/update';
import { useBack, usePage } from '../../routers/page_context';

export function UpdateDialog({ release }: { release: VerisonInfo }) {
  const page = usePage();
  useBack(() => release.force === true);
  return (
    <div className="w-280 overflow-hidden rounded-12 bg-white" role="dialog" aria-label="版本更新">
      <div className="bg-linear-to-br from-[#ffe2bd] to-gold px-20 pt-22 pb-16 text-bronze">
        <h2 className="text-20 font-semibold">发现新版本</h2>
        <p className="mt-2 text-13">{release.title}</p>
      </div>
      <p className="no-scrollbar max-h-180 overflow-y-auto mask-[linear-gradient(black_calc(100%-28px),transparent)] px-20 pt-16 pb-28 text-14 whitespace-pre-line text-slate">
        {release.content}
      </p>
      <div className="flex gap-10 px-20 pb-20 text-14 font-semibold">
        {!release.force && (
          <button className="pressable h-40 flex-1 rounded-4 bg-[#f0f2f5] text-slate" onClick={page.close}>
            以后再说
          </button>
        )}
        <button
          className="pressable h-40 flex-1 rounded-4 bg-gold text-white"
          onClick={() => void update.start(release).then(page.close)}
        >
          立即更新
        </button>
      </div>
    </div>
  );
}
