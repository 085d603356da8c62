// Reports the room in full screen: a flat sheet, whose reasons lie beside one another.
import { clsx } from 'clsx';
import { useState } from 'react';
import type { AnchorEntity } from '../../model/anchor_entity';
import { usePage } from '../../routers/page_context';
import { SheetClose, SheetFrame, SheetHeader, SheetTitle } from '../../widget/dialogs/sheet_frame';
import { REASONS, sendReport } from './report';

export function ReportWidget({ anchorEntity }: { anchorEntity: AnchorEntity }) {
  const page = usePage();
  const [reason, choose] = useState(REASONS[0]);
  const id = anchorEntity.id;
  return (
    <SheetFrame label="举报" isBlack>
      <SheetHeader>
        <SheetTitle>请选择举报原因</SheetTitle>
        <button
          className="pressable h-28 rounded-full bg-white/10 px-16 text-12 text-gold"
          onClick={() => sendReport(page, reason, { type: 'live', selectId: id, anchorId: id })}
        >
          提交
        </button>
        <SheetClose />
      </SheetHeader>
      <div className="flex gap-12 overflow-x-auto px-12 py-20" role="radiogroup" aria-label="举报原因">
        {REASONS.map((each) => (
          <button
            key={each}
            role="radio"
            aria-checked={each === reason}
            className={clsx(
              'pressable h-32 shrink-0 rounded-full border px-16 text-12',
              each === reason ? 'border-gold text-gold' : 'border-white/60',
            )}
            onClick={() => choose(each)}
          >
            {each}
          </button>
        ))}
      </div>
    </SheetFrame>
  );
}
