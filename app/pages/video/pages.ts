// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { Video } from '../../model/video';
import type { Camera } from '../../platform/camera';
import { type Page, lazyPage, publicPage } from '../../routers/lazy_page';
import type { SelectCoverProps } from './create/my_create_select_cover_page';
import type { PlayedClip } from './create/my_create_video_play';
import type { Draft } from './create/my_create_edit_controller';
import type { StoryPlayer } from './story_player';

export const MyCreatePage: Page<{ camera: Camera }> = lazyPage(
  async () => (await import('./create/my_create_page')).MyCreatePage,
);
export const MyCreateEditPage: Page<{ draft: Draft }> = lazyPage(
  async () => (await import('./create/my_create_edit_page')).MyCreateEditPage,
);
export const MyCreateSelectCoverPage: Page<SelectCoverProps> = lazyPage(
  async () => (await import('./create/my_create_select_cover_page')).MyCreateSelectCoverPage,
);
export const MyCreateVideoPlay: Page<PlayedClip> = lazyPage(
  async () => (await import('./create/my_create_video_play')).MyCreateVideoPlay,
);
export const MyCreateReasonDialog: Page<{ video: Video }> = lazyPage(
  async () => (await import('./my_create_reason_dialog')).MyCreateReasonDialog,
);
export const FullVideoVerticalPage: Page<{ listVideoAll: Video[] }> = publicPage(
  async () => (await import('./full_video_vertical_page')).FullVideoVerticalPage,
);
/** On its side; the player is that of the page below. */
export const FullVideoPage2: Page<{ stories: StoryPlayer; video: Video }> = publicPage(
  async () => (await import('./full_video_page2')).FullVideoPage2,
);
/** The comments on a video that one goes on watching. */
export const FullVideoCommentWidget: Page<{ video: Video }> = lazyPage(
  async () => (await import('./full_video_comment_widget')).FullVideoCommentWidget,
);
