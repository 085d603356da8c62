// Every page that others open. Each is fetched on its own; its type stands here, so that pages
// that open one another don't depend on each other's code.
import type { AnchorEntity } from '../model/anchor_entity';
import type { GameModel } from '../model/game_model';
import type { Gift } from '../model/gift';
import type { Group } from '../model/group';
import type { News } from '../model/news';
import type { PrivateMessage } from '../model/private_message';
import type { ProphesyData, WyWager } from '../model/prophesy';
import type { Reward } from '../model/reward';
import type { RoomUserInfo } from '../model/user_info';
import type { Video } from '../model/video';
import type { ListKind } from '../pages/people/list_kind';
import type { OwnCardProps } from '../pages/people/person_page2_widget';
import type { MemberProps, PersonProps } from '../pages/people/person_page_widget';
import type { ModifyPasswordProps } from '../pages/account/modify_password_page';
import type { SMSVerficationProps } from '../pages/account/sms_verfication_page';
import type { WechatToken } from '../platform/wechat';
import type { Reported } from '../pages/sharing/report';
import type { Shared } from '../pages/sharing/share';
import type { ChooseMoreProps } from '../pages/livingroom/sheets/choose_more_widget';
import type { ChooseMoreLiveProps } from '../pages/livingroom/sheets/choose_more_live_widget';
import type { RoomSession } from '../pages/livingroom/room_session';
import { type Page, lazyPage } from './lazy_page';

const unbuilt = () => import('../pages/unbuilt');

export const IndexPage: Page = lazyPage(async () => (await import('../pages/index_page')).IndexPage);

// Tabs
export const HomePage: Page = lazyPage(async () => (await import('../pages/home/home_page')).HomePage);
export const GamePageNew: Page = lazyPage(
  async () => (await import('../pages/game/game_page_new')).GamePageNew,
);
export const GoodLookingPage: Page = lazyPage(async () => (await unbuilt()).GoodLookingPage);
export const MessagePage: Page = lazyPage(
  async () => (await import('../pages/message/lists/message_page')).MessagePage,
);
export const MinePage: Page = lazyPage(async () => (await import('../pages/mine/mine_page')).MinePage);

// Live rooms
export const LivingRoomVerticalPage: Page<{ anchor: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/livingroom/living_room_vertical_page')).LivingRoomVerticalPage,
);
export const LivingRoomWithProphesyPage: Page<{ anchor: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/livingroom/living_room_with_prophesy_page')).LivingRoomWithProphesyPage,
);
export const FullLivingRoomPage: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('../pages/livingroom/full/full_living_room_page')).FullLivingRoomPage,
);

// Home and search
export const HomeSearchPage: Page<{ hint?: string }> = lazyPage(
  async () => (await import('../pages/home/home_search_page')).HomeSearchPage,
);
export const HomeLivingRoomRecommendPage: Page = lazyPage(
  async () => (await import('../pages/home/home_living_room_recommend_page')).HomeLivingRoomRecommendPage,
);
export const AnchorListPage: Page = lazyPage(
  async () => (await import('../pages/home/anchor_list_page')).AnchorListPage,
);

// Match centre
export const GameDetailPage: Page<{ argument: GameModel }> = lazyPage(
  async () => (await import('../pages/game/game_detail_page')).GameDetailPage,
);
export const GameScoreSelect: Page = lazyPage(
  async () => (await import('../pages/game/game_score_select')).GameScoreSelect,
);

// Account and settings
export const LoginPage: Page = lazyPage(async () => (await import('../pages/account/login_page')).LoginPage);
export const LoginPage2: Page = lazyPage(
  async () => (await import('../pages/account/phone_page')).LoginPage2,
);
export const LoginWxPage: Page<WechatToken> = lazyPage(
  async () => (await import('../pages/account/phone_page')).LoginWxPage,
);
export const SMSVerficationPage: Page<SMSVerficationProps> = lazyPage(
  async () => (await import('../pages/account/sms_verfication_page')).SMSVerficationPage,
);
export const CountryPage: Page<{ onChoose: (code: string) => void }> = lazyPage(
  async () => (await import('../pages/account/country/country_page')).CountryPage,
);
export const PersonalInfoPage: Page = lazyPage(
  async () => (await import('../pages/account/personal_info_page')).PersonalInfoPage,
);
export const ModifyPasswordPage: Page<ModifyPasswordProps> = lazyPage(
  async () => (await import('../pages/account/modify_password_page')).ModifyPasswordPage,
);
export const ModifyUsernamePage: Page = lazyPage(
  async () => (await import('../pages/account/modify_username_page')).ModifyUsernamePage,
);
export const SettingPage: Page = lazyPage(
  async () => (await import('../pages/account/setting_page')).SettingPage,
);
export const AgreementPage: Page<{ dictKey: string }> = lazyPage(
  async () => (await import('../pages/account/agreement_page')).AgreementPage,
);
export const ContactUsPage: Page = lazyPage(
  async () => (await import('../pages/account/contact_us_page')).ContactUsPage,
);
export const WebviewPage: Page<{ url: string; title: string }> = lazyPage(
  async () => (await import('../pages/account/webview_page')).WebviewPage,
);

// Messages
export const ChatRoomPage: Page<{ privateMessage: PrivateMessage }> = lazyPage(
  async () => (await import('../pages/message/chat/chat_pages')).ChatRoomPage,
);
/** `isNew`: the user has just created the group. */
export const ChatRoomGroupPage: Page<{ group: Group; isNew: boolean }> = lazyPage(
  async () => (await import('../pages/message/chat/chat_pages')).ChatRoomGroupPage,
);
export const PrivatemessageChatroomWidget: Page<{ privateMessage: PrivateMessage }> = lazyPage(
  async () => (await import('../pages/message/chat/chat_pages')).PrivatemessageChatroomWidget,
);
export const PrivatemessageGroupChatroomWidget: Page<{ group: Group; isNew: boolean }> = lazyPage(
  async () => (await import('../pages/message/chat/chat_pages')).PrivatemessageGroupChatroomWidget,
);
export const PrivatemessageListWidget: Page = lazyPage(
  async () => (await import('../pages/message/lists/privatemessage_list_widget')).PrivatemessageListWidget,
);
export const SystemPage: Page = lazyPage(
  async () => (await import('../pages/message/lists/system_page')).SystemPage,
);
/** `title` says what it is for: "创建群聊", "添加群成员" or "移除粉丝". */
export const AddFriendPage: Page<{ title: string; group?: Group }> = lazyPage(
  async () => (await import('../pages/message/group/add_friend_page')).AddFriendPage,
);
export const GroupDetailPage: Page<{ group: Group }> = lazyPage(
  async () => (await import('../pages/message/group/group_detail_page')).GroupDetailPage,
);
export const GroupNoticePage: Page<{ group: Group }> = lazyPage(
  async () => (await import('../pages/message/group/group_notice_page')).GroupNoticePage,
);
/** `address`: on the network, or the path of a file on this phone. */
export const VideoPlayPage: Page<{ address: string }> = lazyPage(
  async () => (await import('../pages/message/chat/video_play')).VideoPlayPage,
);

// User centre
export const RechargeDetailPage: Page<{ reward: Reward }> = lazyPage(
  async () => (await unbuilt()).RechargeDetailPage,
);
export const MyProphesyDetailPage: Page<{ wager: WyWager }> = lazyPage(
  async () => (await unbuilt()).MyProphesyDetailPage,
);
export const UserLevelPage: Page = lazyPage(async () => (await unbuilt()).UserLevelPage);
export const MyTaskPage: Page = lazyPage(async () => (await unbuilt()).MyTaskPage);

// People
export const ListPage: Page<{ listKind: ListKind }> = lazyPage(
  async () => (await import('../pages/people/list_page')).ListPage,
);
export const AnchorInfoPage: Page<{ anchor: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/people/anchor_info_page')).AnchorInfoPage,
);
/** An anchor's settings of the own room; the callback gets the place of a newly picked room type. */
export const AnchorInfoEditPage: Page<{ anchorEntity: AnchorEntity; callback: (roomType: number) => void }> =
  lazyPage(async () => (await unbuilt()).AnchorInfoEditPage);
export const PersonPageWidget: Page<PersonProps> = lazyPage(
  async () => (await import('../pages/people/person_page_widget')).PersonPageWidget,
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
export const GoodLookingDetailPage: Page<{ video: Video; initialTab: number }> = lazyPage(
  async () => (await unbuilt()).GoodLookingDetailPage,
);
export const NewsDetailPage: Page<{ news: News }> = lazyPage(async () => (await unbuilt()).NewsDetailPage);

// Pictures
export const PictureCropPage: Page<{ picture: Blob; onCrop: (cropped: Blob) => void }> = lazyPage(
  async () => (await import('../widget/pictures/picture_crop_page')).PictureCropPage,
);
export const PreviewImagesWidget: Page<{ images: readonly string[]; index?: number }> = lazyPage(
  async () => (await import('../widget/pictures/preview_images_widget')).PreviewImagesWidget,
);
export const NinePictureAllScreenShow: Page<{ picList: readonly string[]; index?: number }> = lazyPage(
  async () => (await import('../widget/pictures/nine_picture_all_screen_show')).NinePictureAllScreenShow,
);

// Tabs of a live room, beside its chat
export const LivingroomAnchorIntro: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('../pages/livingroom/tabs/livingroom_anchor_intro')).LivingroomAnchorIntro,
);
export const LivingroomRewardRank: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('../pages/livingroom/tabs/livingroom_reward_rank')).LivingroomRewardRank,
);
export const LivingroomProphesy: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('../pages/livingroom/predictions/livingroom_prophesy')).LivingroomProphesy,
);
export const LivingroomProgramme: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('../pages/livingroom/tabs/livingroom_programme')).LivingroomProgramme,
);

// Sheets of a live room
export const GiftWidget: Page<{ mListGifts: readonly Gift[]; roomId: string; canChangeMode: boolean }> =
  lazyPage(async () => (await import('../pages/livingroom/gifts/gift_widget')).GiftWidget);
export const RechargeWidget: Page<{ isBlack: boolean }> = lazyPage(
  async () => (await import('../pages/wallet/recharge_widget')).RechargeWidget,
);
export const ChooseMoreWidget: Page<ChooseMoreProps> = lazyPage(
  async () => (await import('../pages/livingroom/sheets/choose_more_widget')).ChooseMoreWidget,
);
export const ChooseMoreModeWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/livingroom/sheets/choose_more_mode_widget')).ChooseMoreModeWidget,
);
export const ChooseLineWidget: Page<{ definition: number }> = lazyPage(
  async () => (await import('../pages/livingroom/sheets/choose_line_widget')).ChooseLineWidget,
);
export const RewardRankWidget: Page<{ userOnline: readonly RoomUserInfo[]; roomId: string }> = lazyPage(
  async () => (await import('../pages/livingroom/gifts/reward_rank_widget')).RewardRankWidget,
);
export const ScreenProjectionWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/livingroom/sheets/screen_projection_widget')).ScreenProjectionWidget,
);
export const ProphesyResultDialog: Page<{ prophesy: ProphesyData }> = lazyPage(
  async () => (await import('../pages/livingroom/predictions/prophesy_result_dialog')).ProphesyResultDialog,
);
export const ProphesyWidget: Page<{ prophesy: ProphesyData; answer: 1 | 2 }> = lazyPage(
  async () => (await import('../pages/livingroom/predictions/prophesy_widget')).ProphesyWidget,
);
export const MyProphesyDialog: Page<{ list: readonly ProphesyData[] }> = lazyPage(
  async () => (await import('../pages/livingroom/predictions/my_prophesy_dialog')).MyProphesyDialog,
);
export const ProphesySuccessDialog: Page<{ title: string; content: string }> = lazyPage(
  async () => (await import('../pages/livingroom/predictions/prophesy_success_dialog')).ProphesySuccessDialog,
);
export const CompetitionPage: Page<{ matchId: number; ballType: number }> = lazyPage(
  async () => (await import('../pages/livingroom/competition/competition_page')).CompetitionPage,
);

// Sheets of an anchor on the air
export const ChooseMoreLiveWidget: Page<ChooseMoreLiveProps> = lazyPage(
  async () => (await import('../pages/livingroom/sheets/choose_more_live_widget')).ChooseMoreLiveWidget,
);
export const BanListWidget: Page = lazyPage(
  async () => (await import('../pages/livingroom/sheets/ban_list_widget')).BanListWidget,
);
export const ModifyAnchorPage: Page<{
  title: string;
  content: string;
  id: string;
  callback: (text: string) => void;
}> = lazyPage(async () => (await import('../pages/broadcast/modify_anchor_page')).ModifyAnchorPage);

// Sheets that any page opens
export const ShareWidget: Page<Shared & { isBlack: boolean }> = lazyPage(
  async () => (await import('../pages/sharing/share_widget')).ShareWidget,
);
export const ReportWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('../pages/sharing/report_widget')).ReportWidget,
);
export const ReportVerticalWidget: Page<Reported & { isBlack: boolean }> = lazyPage(
  async () => (await import('../pages/sharing/report_vertical_widget')).ReportVerticalWidget,
);
