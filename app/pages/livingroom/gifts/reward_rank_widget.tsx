// The sheet with a room's givers and its present members.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { VList } from 'virtua';
import type { RewardRank } from '../../../model/reward';
import { usePageState } from '../../../routers/page_context';
import type { PageEntry } from '../../../routers/page_stack';
import { Loaded } from '../../../utils/loaded';
import { ToastUtil } from '../../../utils/toast_util';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { LoadedScroll } from '../../../widget/lists/loaded_scroll';
import { SheetFrame } from '../../../widget/dialogs/sheet_frame';
import { Tabs } from '../../../widget/bars/tabs';
import { openPersonCard } from '../../people/open_person_card';
import type { RoomChat } from '../chat/room_chat';
import { PersonRow } from '../person_row';
import { giverOf, loadRewardRank } from './reward_rank';

const RANKING = 0;

class RewardRankState {
  tab = RANKING;
  readonly ranking: Loaded<RewardRank[]>;
  readonly #page: PageEntry;
  readonly #roomId: string;

  constructor(page: PageEntry, roomId: string) {
    this.#page = page;
    this.#roomId = roomId;
    this.ranking = new Loaded(() => this.getRewardRank());
    makeAutoObservable(this, { ranking: false }, { autoBind: true });
  }

  initState(): void {
    void this.ranking.load();
  }

  /** Each tap on the ranking's title loads it again. */
  showTab(tab: number): void {
    this.tab = tab;
    if (tab === RANKING) void this.ranking.load();
  }

  openPerson(userid: string | null): void {
    this.#page.close();
    openPersonCard(userid);
  }

  private async getRewardRank() {
    const ranking = await loadRewardRank(this.#roomId);
    // The rows from before stay, and say nothing of it.
    if (!ranking.ok && this.ranking.value?.length && !this.#page.isClosing) ToastUtil.show(ranking.message);
    return ranking;
  }
}

interface Props {
  chat: RoomChat;
  roomId: string;
}

export const RewardRankWidget = observer(function RewardRankWidget({ chat, roomId }: Props) {
  const userOnline = chat.mListDistinctUsers;
  const state = usePageState((page) => new RewardRankState(page, roomId));
  return (
    <SheetFrame label="房间排行" isBlack={false} className="h-400">
      <Tabs
        titles={['礼物排行', '在线用户']}
        index={state.tab}
        onSelect={state.showTab}
        className="h-45 border-b-[0.5px] border-line"
        tabClassName={(isSelected) => (isSelected ? 'text-14 font-semibold text-gold' : 'text-14 text-ink')}
      >
        <LoadedScroll loaded={state.ranking} className="h-full">
          {(ranking) =>
            ranking.length > 0 &&
            ranking.map((row, index) => (
              <PersonRow
                key={row.userId}
                person={giverOf(row)}
                rank={{ index, gold: row.gold }}
                onTap={() => state.openPerson(row.userId)}
              />
            ))
          }
        </LoadedScroll>
        {userOnline.length > 0 ? (
          <VList data={userOnline} className="overscroll-contain">
            {(person) => (
              <PersonRow key={person.userid} person={person} onTap={() => state.openPerson(person.userid)} />
            )}
          </VList>
        ) : (
          <EmptyWidget />
        )}
      </Tabs>
    </SheetFrame>
  );
});
