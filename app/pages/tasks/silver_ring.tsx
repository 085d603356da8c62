// The way to the tasks: a ring that fills around a red packet until the next silver for reading or watching.
import { observer } from 'mobx-react-lite';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { MyTaskPage } from '../../routers/pages';
import { VectorAnimation } from '../../widget/pictures/vector_animation';
import type { SilverReward } from './silver_reward';

const SIZE = 52;
const LINE = 2;

interface Props {
  reward: SilverReward;
  /** Where it lies over the page. */
  className: string;
}

export const SilverRing = observer(function SilverRing({ reward, className }: Props) {
  const { isOpen, won, progress } = reward;
  if (!isOpen) return null;
  return (
    <button
      className={`pressable size-52 rounded-full bg-white/90 shadow-[0_2px_8px_rgb(0_0_0/12%)] ${className}`}
      aria-label="任务中心"
      onClick={() => pageStack.push(CustomRoute(MyTaskPage, {}))}
    >
      <svg viewBox={`0 0 ${SIZE} ${SIZE}`} className="absolute inset-0 -rotate-90" aria-hidden>
        <circle
          cx={SIZE / 2}
          cy={SIZE / 2}
          r={(SIZE - LINE) / 2}
          fill="none"
          strokeWidth={LINE}
          className="stroke-gold"
          pathLength={1}
          strokeDasharray={`${progress} 1`}
        />
      </svg>
      <VectorAnimation
        name={won > 0 ? 'redpacket_open.zip' : 'redpacket_close.zip'}
        className="absolute inset-0 m-auto h-40 w-35"
      />
      {won > 0 && (
        <span
          className="absolute inset-x-0 bottom-2 mx-auto w-fit rounded-full bg-white/90 px-4 text-12 leading-14 font-semibold text-[#c8801f]"
          role="status"
        >
          +{won}
        </span>
      )}
    </button>
  );
});
