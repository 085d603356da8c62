// Every page that others open. Each is fetched on its own; its type stands here, so that pages
// that open one another don't depend on each other's code.
import type { AnchorEntity } from '../model/anchor_entity';
import type { News } from '../model/news';
import type { RoomUserInfo } from '../model/user_info';
import type { Video } from '../model/video';
import { type Page, lazyPage } from './lazy_page';

const unbuilt = () => import('../pages/unbuilt');

export const IndexPage: Page = lazyPage(async () => (await import('../pages/index_page')).IndexPage);

// Tabs
export const HomePage: Page = lazyPage(async () => (await unbuilt()).HomePage);
export const GamePageNew: Page = lazyPage(async () => (await unbuilt()).GamePageNew);
export const GoodLookingPage: Page = lazyPage(async () => (await unbuilt()).GoodLookingPage);
export const MessagePage: Page = lazyPage(async () => (await unbuilt()).MessagePage);
export const MinePage: Page = lazyPage(async () => (await unbuilt()).MinePage);

// Live rooms
export const LivingRoomVerticalPage: Page<{ anchor: AnchorEntity }> = lazyPage(
  async () => (await unbuilt()).LivingRoomVerticalPage,
);
export const LivingRoomWithProphesyPage: Page<{ anchor: AnchorEntity }> = lazyPage(
  async () => (await unbuilt()).LivingRoomWithProphesyPage,
);

// Home and search
export const HomeSearchPage: Page<{ hint?: string }> = lazyPage(async () => (await unbuilt()).HomeSearchPage);

// Match centre
export const GameDetailPage: Page<{ argument: unknown }> = lazyPage(
  async () => (await unbuilt()).GameDetailPage,
);
export const GameScoreSelect: Page = lazyPage(async () => (await unbuilt()).GameScoreSelect);

// Account and settings
export const LoginPage: Page = lazyPage(async () => (await unbuilt()).LoginPage);
export const SettingPage: Page = lazyPage(async () => (await unbuilt()).SettingPage);

// User centre
export const MyTaskPage: Page = lazyPage(async () => (await unbuilt()).MyTaskPage);

// People
export const AnchorInfoPage: Page<{ anchor: AnchorEntity }> = lazyPage(
  async () => (await unbuilt()).AnchorInfoPage,
);
export const PersonPageWidget: Page<{ roomUserInfo: RoomUserInfo; ban: boolean }> = lazyPage(
  async () => (await unbuilt()).PersonPageWidget,
);

// Short videos and news
export const GoodLookingDetailPage: Page<{ video: Video; initialTab: number }> = lazyPage(
  async () => (await unbuilt()).GoodLookingDetailPage,
);
export const NewsDetailPage: Page<{ news: News }> = lazyPage(async () => (await unbuilt()).NewsDetailPage);
