// The frame of comments and replies: who wrote it, what, when, and the heart.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { openPersonCard } from '../people/open_person_card';
import type { Reported } from '../sharing/report';
import { showSheet } from '../../routers/page_stack';
import { ReportVerticalWidget } from '../../routers/pages';
import { FaceImage } from '../../widget/pictures/face_image';
import { AboutTime } from '../../widget/texts/about_time';

/** A ground of the style sheet: an image of its own for each row would cost a long conversation frames. */
const ICON = 'size-24 bg-contain';

interface Props {
  remark: {
    userId: string;
    username: string;
    userface: string;
    addTime: number;
    good: number;
    isGood: boolean;
  };
  reported: Reported;
  onLike: () => void;
  /** The number of likes turns red with the heart. */
  isCountMarked?: boolean;
  /** A tap on what isn't a button. */
  onTap?: () => void;
  /** Behind the likes. */
  foot?: ReactNode;
  children: ReactNode;
}

export const RemarkRow = observer(function RemarkRow(props: Props) {
  const { remark, reported, onLike, isCountMarked, onTap, foot, children } = props;
  const { userId, username, userface, addTime, good, isGood } = remark;
  return (
    <article
      className="flex gap-8 bg-white pt-12 pl-12"
      onClick={({ target }) => target instanceof Element && !target.closest('button') && onTap?.()}
    >
      <button
        className="pressable size-22 shrink-0"
        aria-label={`${username}的名片`}
        onClick={() => openPersonCard(userId)}
      >
        <FaceImage src={userface} className="size-full rounded-full" />
      </button>
      <div className="min-w-0 grow border-b-[0.5px] border-line pr-12 pb-8 [&>p]:overflow-clip">
        <header className="flex h-22 items-center gap-8 text-12 text-slate">
          <span className="min-w-0 grow truncate">{username}</span>
          <button
            className={clsx('pressable shrink-0', ICON, 'bg-[url(/assets/images/gold/NEWS/icon_more.png)]')}
            aria-label="举报"
            onClick={() => showSheet(ReportVerticalWidget, { ...reported, isBlack: false })}
          />
        </header>
        {children}
        <footer className="mt-4 flex h-24 items-center text-10 text-mist">
          <span className="grow">
            <AboutTime time={addTime} pattern="yyyy-MM-dd HH:mm:ss" />
          </span>
          <button
            className={clsx('pressable flex items-center', isGood && isCountMarked && 'text-alert')}
            aria-label="点赞"
            aria-pressed={isGood}
            onClick={onLike}
          >
            <i
              className={clsx(
                ICON,
                isGood
                  ? 'bg-[url(/assets/images/gold/NEWS/icon_heart_selected.png)]'
                  : 'bg-[url(/assets/images/gold/NEWS/icon_heart.png)]',
              )}
            />
            {good}
          </button>
          {foot}
        </footer>
      </div>
    </article>
  );
});

/** How many replies there are, behind the likes of a comment. */
export function ReplyCount({ count }: { count: number }) {
  return (
    <span className="ml-12 flex items-center">
      <i
        role="img"
        aria-label="回复"
        className={clsx(ICON, 'bg-[url(/assets/images/gold/NEWS/icon_comment2.png)]')}
      />
      {count}
    </span>
  );
}
