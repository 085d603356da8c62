// Reports anything: a tap on a reason sends it.
import { usePage } from '../../routers/page_context';
import { SheetFrame } from '../../widget/dialogs/sheet_frame';
import { REASONS, type Reported, sendReport } from './report';

export function ReportVerticalWidget({ isBlack, ...reported }: Reported & { isBlack: boolean }) {
  const page = usePage();
  const row = 'pressable h-50 w-full shrink-0 border-b-[0.5px] border-line night:border-midnight';
  return (
    <SheetFrame label="举报" isBlack={isBlack}>
      <h2 className="flex h-44 shrink-0 items-center justify-center border-b-[0.5px] border-line text-12 text-mist night:border-midnight">
        请选择举报原因
      </h2>
      <div className="min-h-0 overflow-y-auto">
        {REASONS.map((reason) => (
          <button key={reason} className={row} onClick={() => sendReport(page, reason, reported)}>
            {reason}
          </button>
        ))}
      </div>
      <div className="h-8 shrink-0 bg-paper night:bg-midnight" />
      <button className="pressable h-50 shrink-0" onClick={page.close}>
        取消
      </button>
    </SheetFrame>
  );
}
