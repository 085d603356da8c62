// The user's level, and how far it is to the next one.
import { observer } from 'mobx-react-lite';
import { signedIn } from '../../http/signed_in';
import { readList } from '../../model/codec';
import { UserGrade } from '../../model/config';
import { SpUtil } from '../../platform/sp_util';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { IconButton } from '../../widget/buttons/icon_button';
import { FaceImage } from '../../widget/pictures/face_image';
import { UserLevel } from '../../widget/texts/user_level';
import { fadingPicture } from './fading_picture';

/** Experience since the level began, and what is missing to the next one: nothing on the highest. */
export function experience(levels: Pick<UserGrade, 'exp'>[], grade: number, exp: number) {
  const start = levels[grade - 1]?.exp ?? 0;
  const next = levels[grade]?.exp ?? exp;
  return { gained: Math.max(0, exp - start), missing: Math.max(0, next - exp) };
}

export const UserLevelPage = observer(function UserLevelPage() {
  const page = usePage();
  const { userGrade = 1, userExp = 0, username = '', face = '' } = signedIn.user ?? {};
  const levels = readList(SpUtil.getObjectList('userGrade'), UserGrade.fromJson);
  const { gained, missing } = experience(levels, userGrade, userExp);
  return (
    <div
      className="no-scrollbar h-full overflow-y-auto pb-safe"
      style={{ background: fadingPicture('task/BG', 1.066, 'var(--color-midnight)') }}
    >
      <header className="relative z-10 pt-safe text-white">
        <div className="flex h-45 items-center px-12">
          <IconButton
            icon="video_message/icon_return_white"
            label="返回"
            size="size-28"
            onClick={page.close}
          />
          <h1 className="grow pr-28 text-center text-18 font-semibold">等级说明</h1>
        </div>
      </header>
      <section className="relative px-24 text-white">
        <div className="flex items-center gap-8">
          <FaceImage src={face} className="size-32 shrink-0 rounded-full" />
          <span className="min-w-0 truncate text-14">{username}</span>
          <UserLevel grade={userGrade} />
          <p className="ml-auto shrink-0 text-right text-11 leading-17 text-white/85 tabular-nums">
            当前经验：{gained}
            <br />
            距离升级：{missing}
          </p>
        </div>
        <div className="relative mx-auto -mt-34 -mb-50 size-250">
          <img src={ownPicture('task/level')} alt="" className="size-full" />
          <p className="absolute inset-0 flex flex-col items-center justify-center pb-4 text-gold">
            <b className="text-28 leading-30 font-semibold tabular-nums">{userGrade}</b>
            <span className="text-11">等级</span>
          </p>
        </div>
      </section>
      <img
        src={ownPicture('task/BG_level')}
        alt="等级代表您的活跃程度：签到、看直播、互动和送礼都能提升等级"
        className="relative aspect-[351/415] w-full px-12 py-20"
      />
    </div>
  );
});
