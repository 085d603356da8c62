// The pages that only this feature opens; `routers/pages.ts` has those that others open too.
import type { AnchorEntity } from '../../model/anchor_entity';
import type { Gift } from '../../model/gift';
import type { ProphesyData } from '../../model/prophesy';
import type { RoomChat } from './chat/room_chat';
import type { ChooseMoreProps } from './sheets/choose_more_widget';
import type { RoomSession } from './room_session';
import { type Page, lazyPage, publicPage } from '../../routers/lazy_page';

export const FullLivingRoomPage: Page<{ session: RoomSession }> = publicPage(
  async () => (await import('./full/full_living_room_page')).FullLivingRoomPage,
);

export const LivingroomAnchorIntro: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('./tabs/livingroom_anchor_intro')).LivingroomAnchorIntro,
);

export const LivingroomRewardRank: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('./tabs/livingroom_reward_rank')).LivingroomRewardRank,
);

export const LivingroomProphesy: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('./predictions/livingroom_prophesy')).LivingroomProphesy,
);

export const LivingroomProgramme: Page<{ session: RoomSession }> = lazyPage(
  async () => (await import('./tabs/livingroom_programme')).LivingroomProgramme,
);

export const GiftWidget: Page<{ mListGifts: readonly Gift[]; roomId: string; canChangeMode: boolean }> =
  lazyPage(async () => (await import('./gifts/gift_widget')).GiftWidget);

export const ChooseMoreWidget: Page<ChooseMoreProps> = lazyPage(
  async () => (await import('./sheets/choose_more_widget')).ChooseMoreWidget,
);

export const ChooseMoreModeWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('./sheets/choose_more_mode_widget')).ChooseMoreModeWidget,
);

export const ChooseLineWidget: Page<{ definition: number; roomId?: string }> = lazyPage(
  async () => (await import('./sheets/choose_line_widget')).ChooseLineWidget,
);

export const RewardRankWidget: Page<{ chat: RoomChat; roomId: string }> = lazyPage(
  async () => (await import('./gifts/reward_rank_widget')).RewardRankWidget,
);

export const ScreenProjectionWidget: Page<{ anchorEntity: AnchorEntity }> = lazyPage(
  async () => (await import('./sheets/screen_projection_widget')).ScreenProjectionWidget,
);

export const ProphesyResultDialog: Page<{ prophesy: ProphesyData }> = lazyPage(
  async () => (await import('./predictions/prophesy_result_dialog')).ProphesyResultDialog,
);

export const ProphesyWidget: Page<{ prophesy: ProphesyData; answer: 1 | 2; roomId: string }> = lazyPage(
  async () => (await import('./predictions/prophesy_widget')).ProphesyWidget,
);

export const MyProphesyDialog: Page<{ list: readonly ProphesyData[] }> = lazyPage(
  async () => (await import('./predictions/my_prophesy_dialog')).MyProphesyDialog,
);

export const ProphesySuccessDialog: Page<{ title: string; content: string }> = lazyPage(
  async () => (await import('./predictions/prophesy_success_dialog')).ProphesySuccessDialog,
);

export const CompetitionPage: Page<{ matchId: number; ballType: number }> = lazyPage(
  async () => (await import('./competition/competition_page')).CompetitionPage,
);

export const BanListWidget: Page = lazyPage(
  async () => (await import('./sheets/ban_list_widget')).BanListWidget,
);
