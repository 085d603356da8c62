// What the cards of users and anchors are put together from.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Constant } from '../../constant/constant';
import type { RoomUserInfo } from '../../model/user_info';
import { SubStringUtil } from '../../utils/sub_string_util';
import { Diamond } from '../../widget/texts/diamond';
import { FaceImage } from '../../widget/pictures/face_image';
import { SheetFrame } from '../../widget/dialogs/sheet_frame';
import { Silver } from '../../widget/texts/silver';

export function Card({ label, children }: { label: string; children: ReactNode }) {
  return (
    <SheetFrame label={label} isBlack={false}>
      {children}
    </SheetFrame>
  );
}

/** The small texts at the top, each a control. The line stays where there are none. */
export function CardActions({ children }: { children: ReactNode }) {
  return <div className="flex h-40 shrink-0 items-center px-8 text-12 text-slate">{children}</div>;
}

export function CardAction({ children, onClick }: { children: ReactNode; onClick: () => void }) {
  return (
    <button className="pressable h-full px-8" onClick={onClick}>
      {children}
    </button>
  );
}

interface HeaderProps {
  face: string | null;
  name: string | null;
  /** Shows the face large. */
  onFace?: () => void;
  /** Under the name. */
  children: ReactNode;
  /** At the right end. */
  action?: ReactNode;
}

export function CardHeader({ face, name, onFace, children, action }: HeaderProps) {
  const picture = <FaceImage src={face} className="size-60 shrink-0 rounded-full border border-line" />;
  return (
    <header className="flex shrink-0 items-center gap-12 px-16 pb-16">
      {onFace && face ? (
        <button className="pressable shrink-0 rounded-full" aria-label="查看头像" onClick={onFace}>
          {picture}
        </button>
      ) : (
        picture
      )}
      <div className="flex min-w-0 grow flex-col items-start gap-6">
        <h2 className="min-h-22 max-w-full truncate text-16 leading-22 font-semibold">{name}</h2>
        {children}
      </div>
      {action}
    </header>
  );
}

export function Chip({ children }: { children: ReactNode }) {
  if (!children) return null;
  return (
    <span className="truncate rounded-2 bg-[#f1f2f4] px-6 text-10 leading-18 text-slate">{children}</span>
  );
}

interface Count {
  value: number | null;
  label: string;
  icon?: ReactNode;
}

export function Counts({ counts }: { counts: readonly Count[] }) {
  return (
    <dl className="flex shrink-0 px-4 pb-20 text-center">
      {counts.map(({ value, label, icon }) => {
        const count = SubStringUtil.formatSubString(value);
        return (
          <div key={label} className="flex min-w-0 flex-1 flex-col-reverse gap-4 px-3">
            <dt className="truncate text-12 text-mist">{label}</dt>
            <dd
              className={clsx(
                'flex items-center justify-center gap-3 leading-24 font-semibold tabular-nums',
                count.length > 5 ? 'text-13' : 'text-18',
              )}
            >
              <span className="truncate">{count}</span>
              {icon}
            </dd>
          </div>
        );
      })}
    </dl>
  );
}

/** Whom a user follows, who follows back, and what the user has given. */
export const UserCounts = observer(function UserCounts({ user }: { user: RoomUserInfo }) {
  return (
    <Counts
      counts={[
        { value: user.follow, label: '关注' },
        { value: user.fans, label: '粉丝' },
        { value: user.silverSend, label: `送出${Constant.check_str1}`, icon: <Silver /> },
        { value: user.goldSend, label: '送出钻石', icon: <Diamond /> },
      ]}
    />
  );
});

interface BarProps {
  /** Nobody knows yet whose card it is. */
  isWaiting?: boolean;
  /** Left out where there is no home page. */
  openHome?: () => void;
  openChat: () => void;
  isFollow: boolean | null;
  onFollow: () => void;
}

export function CardBar({ isWaiting = false, openHome, openChat, isFollow, onFollow }: BarProps) {
  const cell = 'pressable h-50 min-w-0 flex-1 text-15 font-semibold';
  return (
    <footer
      className="flex shrink-0 divide-x-[0.5px] divide-line border-t-[0.5px] border-line transition-opacity inert:opacity-50"
      inert={isWaiting}
    >
      {openHome && (
        <button className={`${cell} text-gold`} onClick={openHome}>
          个人主页
        </button>
      )}
      <button className={`${cell} text-gold`} onClick={openChat}>
        私信
      </button>
      <button className={`${cell} bg-gold text-white`} aria-pressed={isFollow === true} onClick={onFollow}>
        {isFollow ? '取消关注' : '+关注'}
      </button>
    </footer>
  );
}
