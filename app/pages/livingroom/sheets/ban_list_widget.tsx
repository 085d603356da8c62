// Whom the anchor has muted in the own room, and the way back.
import { clsx } from 'clsx';
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { ask, rowsOf } from '../../../http/ask';
import { ServiceUrl } from '../../../http/service_url';
import { RoomMessage } from '../../../model/room_message';
import { usePage, usePageState } from '../../../routers/page_context';
import { PagedList } from '../../../utils/paged_list';
import { ToastUtil } from '../../../utils/toast_util';
import { EmptyWidget } from '../../../widget/lists/empty_widget';
import { FaceImage } from '../../../widget/pictures/face_image';
import { RefreshList } from '../../../widget/lists/refresh_list';
import { SheetFrame } from '../../../widget/dialogs/sheet_frame';
import { openPersonCard } from '../../people/open_person_card';
import { ownRoom } from '../../people/person_card_state';
import { signedIn } from '../../../http/signed_in';

const PAGE_SIZE = 20;

export class BanListState {
  /** An anchor's room has the anchor's id. */
  readonly #roomId = signedIn.id;
  readonly users = new PagedList<RoomMessage>({
    load: (page) => this.#getBanList(page),
    id: ({ userId }) => userId,
    pageSize: PAGE_SIZE,
  });

  initState(): void {
    void this.users.refresh();
  }

  async doRemoveBanlist(user: RoomMessage): Promise<void> {
    const freed = await ownRoom.setMute(user.userId ?? '', false);
    if (freed.ok) runInAction(() => (user.isBan = false));
    else ToastUtil.show(freed.message);
  }

  async #getBanList(page: number) {
    const query = { page, num: PAGE_SIZE, roomId: this.#roomId };
    const users = await ask.get(ServiceUrl.GET_BAN_LIST, query, rowsOf(RoomMessage));
    return users.ok ? { ...users, value: users.value.map((user) => ({ ...user, isBan: true })) } : users;
  }
}

export function BanListWidget() {
  const state = usePageState(() => new BanListState());
  return (
    <SheetFrame label="禁言名单" isBlack={false} className="h-390">
      <h2 className="flex h-45 shrink-0 items-center justify-center border-b-[0.5px] border-line text-16 font-semibold">
        禁言名单
      </h2>
      <div className="min-h-0 grow">
        <RefreshList list={state.users} empty={<EmptyWidget image="home/img_blank" text="暂无禁言记录~" />}>
          {(user) => <BannedUser user={user} state={state} />}
        </RefreshList>
      </div>
    </SheetFrame>
  );
}

const BannedUser = observer(function BannedUser(props: { user: RoomMessage; state: BanListState }) {
  const { user, state } = props;
  const page = usePage();
  const openCard = () => {
    page.close();
    openPersonCard(user.userId, true);
  };
  return (
    <div className="flex h-56 items-center border-b-[0.5px] border-line pl-16">
      <button className="pressable flex h-full min-w-0 grow items-center gap-12 text-left" onClick={openCard}>
        <FaceImage src={user.face} className="size-36 shrink-0 rounded-full" />
        <span className="truncate">{user.username}</span>
      </button>
      <button
        className={clsx(
          'pressable h-full shrink-0 px-16 text-12',
          user.isBan ? 'font-semibold text-gold' : 'text-mist',
        )}
        onClick={() => state.doRemoveBanlist(user)}
      >
        {user.isBan ? '解除禁言' : '已解除'}
      </button>
    </div>
  );
});
