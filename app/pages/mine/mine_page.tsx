// The user centre: who is signed in, what they own, and the ways to all that is theirs.
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Constant } from '../../constant/constant';
import { signedIn } from '../../http/signed_in';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import {
  ContactUsPage,
  MyCreateList,
  MyTaskPage,
  PersonalInfoPage,
  SettingPage,
  UserLevelPage,
} from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { MenuRow } from '../../widget/bars/menu_row';
import { FaceImage } from '../../widget/pictures/face_image';
import { Diamond } from '../../widget/texts/diamond';
import { Silver } from '../../widget/texts/silver';
import { UserLevel } from '../../widget/texts/user_level';
import { ListKind } from '../people/list_kind';
import { ShopListPage } from '../tasks/pages';
import { MyConsumeHistoryPage, MyProphesyPage, RechargePage } from '../wallet/pages';
import { MinePageState } from './mine_page_state';
import { DistributionPage, MyCollectionPage, WatchHistoryPage } from './pages';

const FULL_RUN = 7;

export const MinePage = observer(function MinePage() {
  const state = usePageState(() => new MinePageState());
  return (
    <div className="flex h-full flex-col bg-paper">
      <header
        className="relative z-10 shrink-0 bg-night bg-cover bg-center pt-safe text-white"
        // The tiles stand half on the picture, half below it.
        style={{
          background: `linear-gradient(var(--color-paper) 0 0) bottom / 100% 44px no-repeat, url(${ownPicture('personal_center/bg')}) top / cover var(--color-night)`,
        }}
      >
        <Head state={state} />
        {Constant.check ? <div className="h-24" /> : <Balances />}
        <Tiles state={state} />
      </header>
      <div className="no-scrollbar min-h-0 grow overflow-y-auto overscroll-contain px-12 pt-12 pb-4">
        <Rows state={state} />
      </div>
    </div>
  );
});

interface Props {
  state: MinePageState;
}

const Head = observer(function Head({ state }: Props) {
  const { user } = signedIn;
  const face = 'size-56 shrink-0 rounded-full border-2 border-white/80 object-cover';
  return (
    <div className="relative flex items-center gap-12 pt-24 pl-16">
      <button
        className="pressable absolute inset-0"
        aria-label={user?.username ?? '注册/登录'}
        onClick={() => state.openOwn(PersonalInfoPage)}
      />
      {user ? (
        <FaceImage src={user.face} className={face} />
      ) : (
        <img src={ownPicture('personal_center/origin_profile')} alt="" className={face} />
      )}
      {user ? (
        <>
          <span className="min-w-0 grow">
            <span className="flex items-center gap-6">
              <UserLevel grade={user.userGrade} />
              <b className="truncate text-16 font-semibold">{user.username}</b>
            </span>
            <span className="mt-4 flex items-center text-12 text-white/90">
              <Count name="关注" count={user.follow} onTap={() => state.openList(ListKind.FOLLOWS)} />
              <i className="h-10 w-1 bg-white/40" />
              <Count name="粉丝" count={user.fans} onTap={() => state.openList(ListKind.FANS)} />
            </span>
          </span>
          <SignInStrip state={state} />
        </>
      ) : (
        <b className="text-18 font-semibold">注册/登录</b>
      )}
    </div>
  );
});

function Count({ name, count, onTap }: { name: string; count: number; onTap: () => void }) {
  return (
    <button className="pressable relative px-8 py-6 first:pl-0" onClick={onTap}>
      {name} {count}
    </button>
  );
}

const SignInStrip = observer(function SignInStrip({ state }: Props) {
  const days = state.signedInDays;
  const pill =
    'flex h-28 items-center rounded-l-full bg-white pr-10 pl-12 text-12 font-bold whitespace-nowrap text-bronze';
  return (
    <button className="pressable relative shrink-0 py-8" onClick={() => state.openOwn(MyTaskPage)}>
      {days === 0 ? (
        <img src={ownPicture('sign_in/button_sign_in2')} alt="签到" className="mr-12 h-28 w-76" />
      ) : (
        <span className="flex flex-col gap-6">
          <span className={pill}>连续签到{days}天</span>
          {days === FULL_RUN && <span className={pill}>已领取礼盒</span>}
        </span>
      )}
    </button>
  );
});

const Balances = observer(function Balances() {
  const { silver = 0, gold = 0 } = signedIn.user ?? {};
  return (
    <div
      role="group"
      aria-label="余额"
      className="flex h-44 items-center gap-24 px-16 text-14 font-bold tabular-nums"
    >
      <span className="flex items-center gap-6">
        <Silver className="size-14" />
        {silver}
      </span>
      <span className="flex items-center gap-6">
        <Diamond className="size-14" />
        {gold}
      </span>
    </div>
  );
});

const Tiles = observer(function Tiles({ state }: Props) {
  return (
    <nav className="mx-12 flex h-88 rounded-12 bg-white text-slate shadow-[0_4px_16px_rgb(0_0_0/7%)]">
      <Tile icon="icon_level" name="等级" onTap={() => state.openOwn(UserLevelPage)} />
      <Tile
        icon="icon_task"
        name="任务"
        badge={signedIn.user?.receive}
        onTap={() => state.openOwn(MyTaskPage)}
      />
      {!Constant.check && (
        <Tile icon="icon_recharge2" name="充值" onTap={() => state.openOwn(RechargePage)} />
      )}
      <Tile
        icon="icon_store"
        name={Constant.check ? '积分' : '商城'}
        onTap={() => state.openOwn(ShopListPage)}
      />
    </nav>
  );
});

interface TileProps {
  icon: string;
  name: string;
  badge?: number;
  onTap: () => void;
}

function Tile({ icon, name, badge = 0, onTap }: TileProps) {
  return (
    <button
      className="pressable flex min-w-0 flex-1 flex-col items-center justify-center gap-6 text-12"
      aria-label={badge > 0 ? `${name} ${badge}` : name}
      onClick={onTap}
    >
      <span className="relative">
        <img src={ownPicture(`personal_center/${icon}`)} alt="" className="size-32" />
        {badge > 0 && (
          <span className="absolute -top-6 -right-10 flex h-18 min-w-18 items-center justify-center rounded-full border-2 border-white bg-alert px-3 text-10 leading-none font-semibold text-white">
            {badge}
          </span>
        )}
      </span>
      {name}
    </button>
  );
}

const Rows = observer(function Rows({ state }: Props) {
  const { isAnchor = false, isAgent = false } = signedIn.user ?? {};
  const icon = (name: string) => `personal_center/${name}`;
  return (
    <>
      <Card>
        <MenuRow
          icon={icon('icon_remind')}
          label="开播提醒"
          onTap={() => state.openList(ListKind.REMINDERS)}
        />
        <MenuRow icon={icon('icon_history')} label="观看历史" onTap={() => state.openOwn(WatchHistoryPage)} />
        <MenuRow icon={icon('icon_collect')} label="我的收藏" onTap={() => state.openOwn(MyCollectionPage)} />
        <MenuRow
          icon={icon('icon_prediction')}
          label="我的预言"
          onTap={() => state.openOwn(MyProphesyPage)}
        />
        {isAnchor && <MenuRow icon={icon('icon_home')} label="我的主页" onTap={state.openHome} />}
        {!Constant.check && (
          <MenuRow
            icon={icon('icon_paylist')}
            label="消费记录"
            onTap={() => state.openOwn(MyConsumeHistoryPage)}
          />
        )}
      </Card>
      <Card>
        <MenuRow icon={icon('icon_apply')} label="我要开播" onTap={() => void state.goLive()} />
        <MenuRow icon={icon('icon_anchor')} label="主播中心" onTap={() => void state.openAnchorCentre()} />
        <MenuRow icon={icon('mycreate')} label="我的创作" onTap={() => state.openOwn(MyCreateList)} />
      </Card>
      {isAgent && (
        <Card>
          <MenuRow icon={icon('icon_apply')} label="我的推广" onTap={() => state.openOwn(DistributionPage)} />
        </Card>
      )}
      <Card>
        <MenuRow
          icon={icon('icon_service')}
          label="联系客服"
          onTap={() => pageStack.push(CustomRoute(ContactUsPage, {}))}
        />
        <MenuRow
          icon={icon('icon_setting')}
          label="设置"
          onTap={() => pageStack.push(CustomRoute(SettingPage, {}))}
        />
      </Card>
    </>
  );
});

function Card({ children }: { children: ReactNode }) {
  return (
    <div className="mb-12 overflow-hidden rounded-12 bg-white shadow-[0_2px_12px_rgb(0_0_0/5%)]">
      {children}
    </div>
  );
}
