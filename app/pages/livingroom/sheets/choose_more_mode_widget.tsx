// More to do in the tabbed room: its look, and a report.
import type { AnchorEntity } from '../../../model/anchor_entity';
import { usePage } from '../../../routers/page_context';
import { showLightSheet } from '../../../routers/page_stack';
import { ReportVerticalWidget } from '../../../routers/pages';
import { roomLook } from '../../../utils/room_look';
import { IconTile } from '../../../widget/buttons/icon_tile';
import { SheetFrame } from '../../../widget/dialogs/sheet_frame';

export function ChooseMoreModeWidget({ anchorEntity }: { anchorEntity: AnchorEntity }) {
  const page = usePage();
  const { isBlack } = roomLook;
  const id = anchorEntity.id;
  const switchLook = () => {
    page.close();
    roomLook.isBlack = !isBlack;
  };
  const report = () => {
    page.close();
    showLightSheet(ReportVerticalWidget, { selectId: id, anchorId: id, isBlack, type: 'live' });
  };
  return (
    <SheetFrame label="更多" isBlack={false}>
      <div className="flex justify-center px-40 py-12">
        <IconTile
          icon={isBlack ? 'live_Horizontal/icon_light' : 'live_Horizontal/icon_dark'}
          name={isBlack ? '明亮模式' : '深夜模式'}
          onClick={switchLook}
        />
        <IconTile icon="video_message/icon_report" name="举报" onClick={report} />
      </div>
    </SheetFrame>
  );
}
