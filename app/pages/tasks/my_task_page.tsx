// The daily sign-in and the daily tasks.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Constant } from '../../constant/constant';
import { usePage, usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { LoadingDots } from '../../routers/loading_dots';
import { ownPicture } from '../../utils/pictures';
import { BigButton } from '../../widget/buttons/big_button';
import { RetryNotice } from '../../widget/lists/retry_notice';
import { Silver } from '../../widget/texts/silver';
import { SeekBar } from '../../widget/video_controls/seek_bar';
import { MyTaskPageState } from './my_task_page_state';
import { ShopListPage } from './pages';
import { fadingPicture } from './fading_picture';
import { SilverHead } from './silver_head';
import type { TaskRow } from './task_rows';

export function MyTaskPage() {
  const page = usePage();
  const state = usePageState(() => new MyTaskPageState(page));
  return (
    <div
      className="no-scrollbar h-full overflow-y-auto bg-paper pb-safe"
      style={{ background: fadingPicture('task/BG2', 0.586, 'var(--color-paper)', 'var(--color-gold)') }}
    >
      <SilverHead>
        <button
          className="pressable shrink-0"
          aria-label="去兑换"
          onClick={() => pageStack.replace(page, CustomRoute(ShopListPage, {}))}
        >
          <img src={ownPicture('task/button_exchange')} alt="" className="h-52 w-106" />
        </button>
      </SilverHead>
      <SignInCard state={state} />
      <TaskCard state={state} />
    </div>
  );
}

interface Props {
  state: MyTaskPageState;
}

function Card({ title, note, children }: { title: string; note: string; children: ReactNode }) {
  return (
    <section className="mx-12 mb-12 rounded-12 bg-white p-12 shadow-[0_2px_12px_rgb(0_0_0/5%)]">
      <header className="mb-12 flex flex-wrap items-baseline justify-between gap-x-8">
        <h2 className="text-16 font-semibold">{title}</h2>
        <p className="text-11 text-mist">{note}</p>
      </header>
      {children}
    </section>
  );
}

const SignInCard = observer(function SignInCard({ state }: Props) {
  const { canSignIn, isSigningIn, daysDone } = state;
  return (
    <Card title={`签到赢${Constant.check_str1}`} note="连续签到7天可领神秘礼包">
      <ol className="mb-16 grid grid-cols-7 gap-4">
        {state.dayRewards.map((silver, day) => (
          <Day
            key={day}
            day={day + 1}
            silver={silver}
            isDone={daysDone > day}
            isToday={canSignIn === true && daysDone === day}
          />
        ))}
      </ol>
      <BigButton
        size="h-44 w-full text-16"
        isEnabled={canSignIn === true && !isSigningIn}
        onTap={() => void state.doSignIn()}
      >
        {canSignIn === false ? '签到福利已领取' : '领取签到福利'}
      </BigButton>
    </Card>
  );
});

const BOX_DAY = 7;

interface DayProps {
  day: number;
  /** Null while it isn't known. */
  silver: number | null;
  isDone: boolean;
  isToday: boolean;
}

function Day({ day, silver, isDone, isToday }: DayProps) {
  const isBox = day === BOX_DAY;
  return (
    <li className="text-center text-10 text-mist">
      <div
        className={clsx(
          'relative mb-4 flex h-60 flex-col items-center justify-center gap-4 overflow-hidden rounded-6 text-11 font-semibold',
          isToday ? 'bg-[#ff6245] text-white' : 'bg-paper text-[#1d2023]',
        )}
        aria-current={isToday ? 'date' : undefined}
      >
        {isBox ? (
          <>
            <img
              src={ownPicture(isDone ? 'sign_in/present_open2' : 'sign_in/present')}
              alt={isDone ? '礼包已领取' : '神秘礼包'}
              className="mb-10 size-30"
            />
            <img src={ownPicture('task/label')} alt="" className="absolute inset-x-0 bottom-0 w-full" />
          </>
        ) : (
          <>
            {isDone ? (
              <img src={ownPicture('sign_in/icon_finished')} alt="已签到" className="size-24" />
            ) : (
              <Silver className="size-24" />
            )}
            {silver === null ? '' : `+${silver}`}
          </>
        )}
      </div>
      第{day}天
    </li>
  );
}

const TaskCard = observer(function TaskCard({ state }: Props) {
  const { progress, rules, rows } = state;
  const failed = [progress, rules].find(({ failure }) => failure);
  return (
    <Card title="每日任务" note={`未领取的${Constant.check_str1}会在次日消除`}>
      {failed && rows.length === 0 && (
        <RetryNotice text={failed.failure} onRetry={async () => state.reload()} />
      )}
      {!failed && (progress.isPending || rules.isPending) && (
        <div className="h-200">
          <LoadingDots />
        </div>
      )}
      {rows.map((row) => (
        <Task key={row.kind} row={row} state={state} />
      ))}
    </Card>
  );
});

const Task = observer(function Task({ row, state }: { row: TaskRow } & Props) {
  const { name, progress, reward, watch } = row;
  return (
    <article className="flex items-center gap-12 border-t-[0.5px] border-line py-12 first-of-type:border-0">
      <div className="min-w-0 grow">
        <h3 className="text-14 font-semibold">{name}</h3>
        <p className="mt-4 flex flex-wrap gap-x-10 text-12 text-slate">
          <span>{progress}</span>
          <span className="text-[#e0782f]">{reward}</span>
        </p>
        {watch && (
          <div className="mt-4 text-11 text-mist">
            已领{watch.received}
            {Constant.check_str1}
            <div className="h-12">
              <SeekBar
                label="观看时长"
                value={watch.percent}
                progresseight={4}
                trackColor="#f0f2f5"
                fillColor="#efb36e"
                indicatorRadius={0}
                isCanTouch={false}
              />
            </div>
            <p className="flex justify-between">
              <span>0</span>
              <span>{watch.minutes}分钟</span>
            </p>
          </div>
        )}
      </div>
      <TaskButton row={row} state={state} />
    </article>
  );
});

const TaskButton = observer(function TaskButton({ row, state }: { row: TaskRow } & Props) {
  const buttons = {
    open: { picture: 'button_GO', label: '去完成', tap: () => state.goTo(row.kind) },
    waiting: { picture: 'button_wait_for_taking', label: '领取', tap: () => void state.doReceiver(row) },
    done: { picture: 'button_finish_taking', label: '已领取', tap: () => {} },
  };
  const { picture, label, tap } = buttons[row.state];
  return (
    <button
      className={clsx('shrink-0 py-8', row.state !== 'done' && 'pressable')}
      aria-label={label}
      aria-disabled={row.state === 'done'}
      aria-busy={state.receiving.has(row.kind)}
      onClick={tap}
    >
      <img
        src={ownPicture(`task/${picture}`)}
        alt=""
        className={clsx('h-28 w-60', state.receiving.has(row.kind) && 'opacity-50')}
      />
    </button>
  );
});
