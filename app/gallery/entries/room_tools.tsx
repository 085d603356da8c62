import { AnchorEntity } from '../../model/anchor_entity';
import { FunctionUtil, showSheet } from '../../routers/page_stack';
import { ChooseMoreLiveWidget, ReportVerticalWidget, ReportWidget, ShareWidget } from '../../routers/pages';
import { ChooseMoreModeWidget, ChooseMoreWidget } from '../../pages/livingroom/pages';
import { ApplyPlayDialog } from '../../pages/broadcast/apply_play_dialog';
import { DoRecordDialog } from '../../pages/message/chat/do_record_dialog';
import { ToastUtil } from '../../utils/toast_util';
import type { Exhibit } from '../exhibit';
import { opener } from '../opener';

const anchorEntity = AnchorEntity.create({ id: '100001', notice: '<p>今晚八点见</p>' });
const shared = { text: '今晚八点', title: '德比之夜', url: 'https://example.com/live/1', cover: '' };
const tell = (value: unknown) => ToastUtil.show(`Called back with ${value}`);
const reported = { type: 'live', selectId: '1', anchorId: '1' };

export default {
  title: 'Room tools',
  states: {
    Share: opener(() => showSheet(ShareWidget, { ...shared, targetId: '1', type: 'live', isBlack: false })),
    'Share, dark': opener(() =>
      showSheet(ShareWidget, { ...shared, targetId: '1', type: 'live', isBlack: true }),
    ),
    Report: opener(() => showSheet(ReportVerticalWidget, { ...reported, isBlack: false })),
    'Report, dark': opener(() => showSheet(ReportVerticalWidget, { ...reported, isBlack: true })),
    'Report in full screen': opener(() => showSheet(ReportWidget, { anchorEntity })),
    'More in an upright room': opener(() =>
      showSheet(ChooseMoreWidget, { ...shared, anchorEntity, isBlack: true, video: true, definition: 0 }),
    ),
    'More in a tabbed room': opener(() => showSheet(ChooseMoreModeWidget, { anchorEntity })),
    "An anchor's tools": opener(() =>
      showSheet(ChooseMoreLiveWidget, {
        anchorEntity,
        enableAudio: true,
        pauseLive: false,
        refreshAudio: tell,
        refreshInfo: tell,
        refreshLiveStatus: tell,
      }),
    ),
    'Real name first': opener(() => FunctionUtil.popDialog(ApplyPlayDialog, {})),
    'Speaking a message': () => (
      <div className="relative h-200">
        <DoRecordDialog />
      </div>
    ),
  },
} satisfies Exhibit;
