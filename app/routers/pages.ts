// The pages that more than one feature opens, each loaded when it is first needed. Those that only one feature
// opens stand in its own `pages.ts`.
import type { AnchorEntity } from '../model/anchor_entity';
import type { VerisonInfo } from '../model/config';
import type { GameModel } from '../model/game_model';
import type { News } from '../model/news';
import type { PrivateMessage } from '../model/private_message';
import type { WyWager } from '../model/prophesy';
import type { Reward } from '../model/reward';
import type { Video } from '../model/video';
import type { ModifyAnchorProps } from '../pages/broadcast/modify_anchor_page';
import type { ListKind } from '../pages/people/list_kind';
import type { OwnCardProps } from '../pages/people/person_page2_widget';
import type { MemberProps } from '../pages/people/person_page_widget';
import type { Reported } from '../pages/sharing/report';
import type { Shared } from '../pages/sharing/share';
import type { ChooseMoreLiveProps } from '../pages/livingroom/sheets/choose_more_live_widget';
import { type Page, lazyPage, publicPage } from './lazy_page';

export const IndexPage: Page = publicPage(async () => (await import('../pages/index_page')).IndexPage);

// Tabs
export const HomePage: Page = lazyPage(async () => (await import('../pages/home/home_page')).HomePage);
export const GamePageNew: Page = lazyPage(
  async () => (await import('../pages/game/game_page_new')).GamePageNew,
);
export const GoodLookingPage: Page = lazyPage(
  async () => (await import('../pages/video/good_looking_page')).GoodLookingPage,
);
export const MessagePage: Page = lazyPage(
  async () => (await import('../pages/message/lists/message_page')).MessagePage,
);
export const MinePage: Page = lazyPage(async () => (await import('../pages/mine/mine_page')).MinePage);

// Live rooms
export const LivingRoomVerticalPage: Page<{ anchor: AnchorEntity }> = publicPage(
  async () => (await import('../pages/livingroom/living_room_vertical_page')).LivingRoomVerticalPage,
);
export const LivingRoomWithProphesyPage: Page<{ anchor: AnchorEntity }> = publicPage(
  async () => (await import('../pages/livingroom/living_room_with_prophesy_page')).LivingRoomWithProphesyPage,
);

// Home and search
export const HomeSearchPage: Page<{ hint?: string }> = publicPage(
  async () => (await import('../pages/home/home_search_page')).HomeSearchPage,
);

// Match centre
export const GameDetailPage: Page<{ argument: GameModel }> = publicPage(
  async () => (await import('../pages/game/game_detail_page')).GameDetailPage,
);
export const GameScoreSelect: Page = publicPage(
  async () => (await import('../pages/game/game_score_select')).GameScoreSelect,
);

// Account and settings
export const LoginPage: Page = publicPage(
  async () => (await import('../pages/account/login_page')).LoginPage,
);
export const PersonalInfoPage: Page = lazyPage(
  async () => (await import('../pages/account/personal_info_page')).PersonalInfoPage,
);
export const SettingPage: Page = lazyPage(
  async () => (await import('../pages/account/setting_page')).SettingPage,
);
export const AgreementPage: Page<{ dictKey: string }> = publicPage(
  async () => (await import('../pages/account/agreement_page')).AgreementPage,
);
export const ContactUsPage: Page = publicPage(
  async () => (await import('../pages/account/contact_us_page')).ContactUsPage,
);
export const WebviewPage: Page<{ url: string; title: string }> = lazyPage(
  async () => (await import('../pages/account/webview_page')).WebviewPage,
);

// Messages
export const ChatRoomPage: Page<{ privateMessage: PrivateMessage }> = lazyPage(
  async () => (await import('../pages/message/chat/chat_pages')).ChatRoomPage,
);
export const PrivatemessageListWidget: Page = lazyPage(
  async () => (await import('../pages/message/lists/privatemessage_list_widget')).PrivatemessageListWidget,
);

// User centre
export const RechargeDetailPage: Page<{ reward: Reward }> = lazyPage(
  async () => (await import('../pages/wallet/recharge_detail_page')).RechargeDetailPage,
);
export const MyProphesyDetailPage: Page<{ wager: WyWager }> = lazyPage(
  async () => (await import('../pages/wallet/my_prophesy_detail_page')).MyProphesyDetailPage,
);
export const UserLevelPage: Page = lazyPage(
  async () => (await import('../pages/tasks/user_level_page')).UserLevelPage,
);
export const MyTaskPage: Page = lazyPage(
  async () => (await import('../pages/tasks/my_task_page')).MyTaskPage,
);

// People
export const ListPage: Page<{ listKind: ListKind }> = lazyPage(
  async () => (await import('../pages/people/list_page')).ListPage,
);
export const AnchorInfoPage: Page<{ anchor: AnchorEntity }> = publicPage(
  async () => (await import('../pages/people/anchor_info_page')).AnchorInfoPage,
);
export const PersonPageGroupWidget: Page<MemberProps> = lazyPage(
  async () => (await import('../pages/people/person_page_widget')).PersonPageGroupWidget,
);
export const AnchorPageWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/people/anchor_page_widget')).AnchorPageWidget,
);
export const PersonPage2Widget: Page<OwnCardProps> = lazyPage(
  async () => (await import('../pages/people/person_page2_widget')).PersonPage2Widget,
);

// Short videos and news
/** One's own videos; for the signed-in only. */
export const MyCreateList: Page = lazyPage(
  async () => (await import('../pages/video/my_create_list')).MyCreateList,
);
export const GoodLookingDetailPage: Page<{ video: Video; initialTab: number }> = publicPage(
  async () => (await import('../pages/video/good_looking_detail_page')).GoodLookingDetailPage,
);
export const NewsPage: Page = publicPage(async () => (await import('../pages/news/news_page')).NewsPage);
export const NewsDetailPage: Page<{ news: News }> = publicPage(
  async () => (await import('../pages/news/news_detail_page')).NewsDetailPage,
);

// Pictures
export const PictureCropPage: Page<{ picture: Blob; onCrop: (cropped: Blob) => void; aspect?: number }> =
  lazyPage(async () => (await import('../widget/pictures/picture_crop_page')).PictureCropPage);
export const PreviewImagesWidget: Page<{ images: readonly string[]; index?: number }> = lazyPage(
  async () => (await import('../widget/pictures/preview_images_widget')).PreviewImagesWidget,
);
export const NinePictureAllScreenShow: Page<{ picList: readonly string[]; index?: number }> = lazyPage(
  async () => (await import('../widget/pictures/nine_picture_all_screen_show')).NinePictureAllScreenShow,
);

// Sheets of a live room
export const RechargeWidget: Page<{ isBlack: boolean }> = lazyPage(
  async () => (await import('../pages/wallet/recharge_widget')).RechargeWidget,
);

// Broadcasting
/** Where an anchor goes on the air, on Android phones and on all others. */
export const LiveBroadcastPage: Page = lazyPage(
  async () => (await import('../pages/broadcast/live_broadcast_page')).LiveBroadcastPage,
);
export const LiveBroadcastPage2: Page = lazyPage(
  async () => (await import('../pages/broadcast/live_broadcast_page')).LiveBroadcastPage2,
);
/** For who isn't an anchor yet. */
export const ApplyPlayPage: Page = lazyPage(
  async () => (await import('../pages/broadcast/apply_play_page')).ApplyPlayPage,
);
/** An anchor's settings of the own room; the callback gets the place of a newly picked room type. */
export const AnchorInfoEditPage: Page<{ anchorEntity: AnchorEntity; callback?: (roomType: number) => void }> =
  lazyPage(async () => (await import('../pages/broadcast/anchor_info_edit_page')).AnchorInfoEditPage);
export const ChooseMoreLiveWidget: Page<ChooseMoreLiveProps> = lazyPage(
  async () => (await import('../pages/livingroom/sheets/choose_more_live_widget')).ChooseMoreLiveWidget,
);
export const ModifyAnchorPage: Page<ModifyAnchorProps> = lazyPage(
  async () => (await import('../pages/broadcast/modify_anchor_page')).ModifyAnchorPage,
);

// Sheets and dialogs that any page opens
export const ShareWidget: Page<Shared & { isBlack: boolean }> = lazyPage(
  async () => (await import('../pages/sharing/share_widget')).ShareWidget,
);
export const ReportWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/sharing/report_widget')).ReportWidget,
);
export const ReportVerticalWidget: Page<Reported & { isBlack: boolean }> = lazyPage(
  async () => (await import('../pages/sharing/report_vertical_widget')).ReportVerticalWidget,
);
export const UpdateDialog: Page<{ release: VerisonInfo }> = publicPage(
  async () => (await import('../widget/dialogs/update_dialog')).UpdateDialog,
);
