// The daily tasks as rows, made of the rules and of today's progress.
import { Constant } from '../../constant/constant';
import type { DailyTask, DailyTaskType } from '../../model/daily_task';
import { type TaskKind, tasks } from './task_kinds';

type CountedKind = Exclude<TaskKind, 'watchVideo'>;

export interface TaskRow {
  kind: TaskKind;
  /** How the backend calls the kind. */
  type: number;
  name: string;
  progress: string;
  reward: string;
  state: 'open' | 'waiting' | 'done';
  watch?: { received: number; percent: number; minutes: number };
}

/** The step of the watch task that a day can reach. */
const LAST_STEP = 2;

export function taskRows(rules: DailyTaskType | null, today: DailyTask | null): TaskRow[] {
  if (!rules || !today) return [];
  return tasks.flatMap(({ kind, type, name }) => {
    if (!rules[kind]?.state) return [];
    const more = kind === 'watchVideo' ? watching(rules, today) : counted(kind, rules, today);
    return more ? { kind, type, name, ...more } : [];
  });
}

function counted(kind: CountedKind, rules: DailyTaskType, today: DailyTask) {
  const { total = 0, silver = 0 } = rules[kind] ?? {};
  const done = today[`${kind}Complete`];
  return {
    progress: `进度${done}/${total}`,
    reward: `${Constant.check_str1}+${silver}/次`,
    state: stateOf(done, total, today[`${kind}Received`], done),
  };
}

function watching({ watchVideo }: DailyTaskType, today: DailyTask) {
  const step = watchVideo?.items[LAST_STEP];
  if (!step) return null;
  const { watchVideoTime, watchVideoReward, watchVideoReceived } = today;
  return {
    progress: `最高可得${step.silverMax}${Constant.check_str1}`,
    reward: '',
    state: stateOf(watchVideoTime, step.time, watchVideoReceived, watchVideoReward),
    watch: {
      received: watchVideoReceived,
      percent: step.time > 0 ? Math.min(100, (watchVideoTime * 100) / step.time) : 100,
      minutes: Math.floor(step.time / 60),
    },
  };
}

function stateOf(done: number, total: number, received: number, earned: number): TaskRow['state'] {
  if (done === 0 || (done < total && received === earned)) return 'open';
  return received < earned ? 'waiting' : 'done';
}
