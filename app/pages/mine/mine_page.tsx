// The user centre: who is signed in, and the ways to the account pages.
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { ContactUsPage, ListPage, LoginPage, PersonalInfoPage, SettingPage } from '../../routers/pages';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';
import { signedIn } from '../../http/signed_in';
import { UserInfoUtil } from '../../utils/user_info_util';
import { FaceImage } from '../../widget/pictures/face_image';
import { UserLevel } from '../../widget/texts/user_level';
import { MenuRow } from '../../widget/bars/menu_row';
import { ListKind } from '../people/list_kind';

export class MinePageState {
  initState(): void {
    if (!signedIn.user) void LoginPage.preload();
  }

  openPersonalInfo = (): void => {
    if (UserInfoUtil.isLoginOrGotoLogin()) pageStack.push(CustomRoute(PersonalInfoPage, {}));
  };

  openList = (listKind: ListKind): void => {
    if (UserInfoUtil.isLoginOrGotoLogin()) pageStack.push(CustomRoute(ListPage, { listKind }));
  };

  openContact = (): void => {
    pageStack.push(CustomRoute(ContactUsPage, {}));
  };

  openSettings = (): void => {
    pageStack.push(CustomRoute(SettingPage, {}));
  };
}

const CARD = 'mx-16 mb-12 overflow-hidden rounded-12 bg-white shadow-[0_2px_12px_rgb(0_0_0/6%)]';

export const MinePage = observer(function MinePage() {
  const state = usePageState(() => new MinePageState());
  return (
    <div className="no-scrollbar h-full overflow-y-auto bg-paper">
      <header
        className="mb-12 bg-night bg-cover bg-center pt-safe text-white"
        style={{ backgroundImage: `url(${ownPicture('personal_center/bg')})` }}
      >
        <div className="relative flex items-center gap-14 px-16 pt-48 pb-20">
          <button
            className="pressable absolute inset-0"
            aria-label={signedIn.user?.username ?? '注册/登录'}
            onClick={state.openPersonalInfo}
          />
          <Face />
          <Who openList={state.openList} />
        </div>
        {!Constant.check && <Balances />}
      </header>
      <div className={CARD}>
        <MenuRow icon="home/tabar_mine_normal" label="个人资料" onTap={state.openPersonalInfo} />
        <MenuRow
          icon="personal_center/icon_remind"
          label="开播提醒"
          onTap={() => state.openList(ListKind.REMINDERS)}
        />
        <MenuRow icon="personal_center/icon_service" label="联系客服" onTap={state.openContact} />
        <MenuRow icon="personal_center/icon_setting" label="设置" onTap={state.openSettings} />
      </div>
    </div>
  );
});

const Face = observer(function Face() {
  const face = 'size-56 shrink-0 rounded-full border-2 border-white/80 object-cover';
  if (!signedIn.user)
    return <img src={ownPicture('personal_center/origin_profile')} alt="" className={face} />;
  return <FaceImage src={signedIn.user.face} className={face} />;
});

const Who = observer(function Who({ openList }: { openList: (listKind: ListKind) => void }) {
  const { user } = signedIn;
  if (!user) return <b className="text-18 font-semibold">注册/登录</b>;
  return (
    <span className="min-w-0">
      <span className="flex items-center gap-6">
        <UserLevel grade={user.userGrade} />
        <b className="truncate text-16 font-semibold">{user.username}</b>
      </span>
      <span className="mt-8 flex gap-10 text-12 text-white/90">
        <button className="pressable relative -my-8 py-8" onClick={() => openList(ListKind.FOLLOWS)}>
          关注 {SubStringUtil.formatSubString(user.follow)}
        </button>
        <i className="w-1 bg-white/30" />
        <button className="pressable relative -my-8 py-8" onClick={() => openList(ListKind.FANS)}>
          粉丝 {SubStringUtil.formatSubString(user.fans)}
        </button>
      </span>
    </span>
  );
});

const Balances = observer(function Balances() {
  const balances = [
    { icon: 'sign_in/icon_coin', name: Constant.check_str1, amount: signedIn.user?.silver },
    { icon: 'live_Horizontal/icon_diamond', name: '钻石', amount: signedIn.user?.gold },
  ];
  return (
    <dl className="flex gap-24 px-16 pb-20 text-14">
      {balances.map(({ icon, name, amount }) => (
        <div key={name} className="flex items-center gap-6">
          <dt>
            <img src={ownPicture(icon)} alt={name} className="size-14" />
          </dt>
          <dd className="font-semibold tabular-nums">{amount ?? 0}</dd>
        </div>
      ))}
    </dl>
  );
});
