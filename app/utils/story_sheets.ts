// The sheets about a short video that several screens open.
import { Constant } from '../constant/constant';
import type { Video } from '../model/video';
import { showLightSheet, showSheet } from '../routers/page_stack';
import { ReportVerticalWidget, ShareWidget } from '../routers/pages';

export const StorySheets = {
  share({ id, title, videoCover }: Video): void {
    showSheet(ShareWidget, {
      isBlack: false,
      text: title,
      title,
      url: `${Constant.webUrl}video/${id}`,
      cover: videoCover,
      targetId: id,
      type: 'story',
    });
  },

  report({ id, userId }: Video): void {
    showLightSheet(ReportVerticalWidget, { isBlack: false, selectId: id, anchorId: userId, type: 'story' });
  },
};
