// The tools of an anchor on the air. It tells the broadcast what to be from now on, and does nothing itself.
import { useState } from 'react';
import type { AnchorEntity } from '../../../model/anchor_entity';
import { usePage } from '../../../routers/page_context';
import { CustomRoute, pageStack, showLightSheet } from '../../../routers/page_stack';
import { ModifyAnchorPage } from '../../../routers/pages';
import { BanListWidget } from '../pages';
import { IconTile } from '../../../widget/buttons/icon_tile';
import { SheetFrame, SheetHeader, SheetTitle } from '../../../widget/dialogs/sheet_frame';

export interface ChooseMoreLiveProps {
  anchorEntity: AnchorEntity;
  enableAudio: boolean;
  pauseLive: boolean;
  refreshAudio: (isOn: boolean) => void;
  /** Once the new notice is stored. */
  refreshInfo: (notice: string) => void;
  refreshLiveStatus: (isPaused: boolean) => void;
}

export function ChooseMoreLiveWidget(props: ChooseMoreLiveProps) {
  const { anchorEntity, pauseLive, refreshAudio, refreshInfo, refreshLiveStatus } = props;
  const page = usePage();
  const [hasSound, setSound] = useState(props.enableAudio);
  const editNotice = () =>
    pageStack.push(
      CustomRoute(ModifyAnchorPage, {
        kind: 'roomNotice',
        content: anchorEntity.notice,
        id: anchorEntity.id,
        callback: refreshInfo,
      }),
    );
  return (
    <SheetFrame label="更多" isBlack>
      <SheetHeader>
        <SheetTitle icon="mobile_Live/icon_more2">更多</SheetTitle>
      </SheetHeader>
      <div className="flex px-8 py-12">
        <IconTile
          icon={pauseLive ? 'mobile_Live/icon_begin' : 'mobile_Live/icon_pause'}
          name={pauseLive ? '继续直播' : '暂停直播'}
          onClick={() => {
            refreshLiveStatus(!pauseLive);
            page.close();
          }}
        />
        <IconTile icon="mobile_Live/icon_announcement" name="修改公告" onClick={editNotice} />
        <IconTile
          icon="mobile_Live/icon_forbidlist"
          name="禁言名单"
          onClick={() => {
            page.close();
            showLightSheet(BanListWidget, {});
          }}
        />
        <IconTile
          icon={hasSound ? 'mobile_Live/icon_voice_forbid' : 'mobile_Live/icon_voice'}
          name={hasSound ? '关闭声音' : '开启声音'}
          onClick={() => {
            refreshAudio(!hasSound);
            setSound(!hasSound);
          }}
        />
      </div>
    </SheetFrame>
  );
}
