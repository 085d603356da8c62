// More to do in a room without tabs, and in full screen.
import { usePage } from '../../../routers/page_context';
import { showLightSheet } from '../../../routers/page_stack';
import { ReportVerticalWidget, ReportWidget, ShareWidget } from '../../../routers/pages';
import { ChooseLineWidget } from '../pages';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { IconTile } from '../../../widget/buttons/icon_tile';
import { SheetFrame } from '../../../widget/dialogs/sheet_frame';
import { signedIn } from '../../../http/signed_in';

export interface ChooseMoreProps {
  text: string;
  title: string;
  url: string;
  cover: string;
  anchorEntity: AnchorEntity;
  isBlack: boolean;
  /** Opened from an upright room. */
  video: boolean;
  definition: number;
}

export function ChooseMoreWidget(props: ChooseMoreProps) {
  const { anchorEntity, isBlack, video, definition, ...shared } = props;
  const page = usePage();
  const id = anchorEntity.id;
  const goOn = (open: () => void) => () => {
    page.close();
    open();
  };
  const report = () => {
    if (video)
      showLightSheet(ReportVerticalWidget, { selectId: id, anchorId: id, isBlack: true, type: 'live' });
    else showLightSheet(ReportWidget, { anchorEntity });
  };
  return (
    <SheetFrame label="更多" isBlack={isBlack}>
      <div className="flex px-8 py-12">
        <IconTile
          icon="live/icon_share"
          name="分享"
          onClick={goOn(() =>
            showLightSheet(ShareWidget, { ...shared, isBlack: true, targetId: id, type: 'live' }),
          )}
        />
        <IconTile
          icon="live/icon_line"
          name="线路"
          onClick={goOn(() => showLightSheet(ChooseLineWidget, { definition }))}
        />
        {id !== signedIn.id && <IconTile icon="live/icon_imform" name="举报" onClick={goOn(report)} />}
      </div>
    </SheetFrame>
  );
}
