// How far the publishing of a video is, over whatever page is open.
import { observer } from 'mobx-react-lite';
import { createPortal } from 'react-dom';
import { KeySingle } from '../../../utils/key_single';
import { ownPicture } from '../../../utils/pictures';
import type { PublishJob } from './publish_job';
import { publishing } from './publishing';

/** Elsewhere than over the clips, the upper edge has what one reads and taps. */
function place(): string {
  const main = KeySingle.instance.indexPageKey.currentState;
  if (main?.showsClips) return 'top-[calc(var(--safe-top)+96px)]';
  return main?.finishedTask
    ? 'bottom-[calc(124px+var(--safe-bottom))]'
    : 'bottom-[calc(80px+var(--safe-bottom))]';
}

export const PublishBars = observer(function PublishBars() {
  if (publishing.bars.length === 0) return null;
  return createPortal(
    <div
      className={`pointer-events-none absolute inset-x-12 z-40 flex flex-col gap-8 sideways:hidden ${place()}`}
    >
      {publishing.bars.map((job) => (
        <Bar key={job.id} job={job} />
      ))}
    </div>,
    document.getElementById('app') ?? document.body,
  );
});

const ICONS = ['icon_waiting', 'icon_complete', 'icon_fail'];

const Bar = observer(function Bar({ job }: { job: PublishJob }) {
  const { text, icon } = job.news;
  return (
    <div
      className="relative flex h-40 animate-[fade-in_.2s] items-center justify-center gap-5 overflow-hidden rounded-8 bg-white px-12 text-12 shadow-[0_2px_12px_rgb(0_0_0/18%)]"
      role="status"
    >
      {/* All from the beginning on: when the network fails, it is too late to fetch one. */}
      {ICONS.map((each) => (
        <img
          key={each}
          src={ownPicture(`video_message/${each}`)}
          alt=""
          hidden={each !== icon}
          className="size-14"
        />
      ))}
      <span className="truncate">{text}</span>
      <i
        className={`absolute inset-x-0 bottom-0 h-3 origin-left transition-transform duration-300 ${
          job.progress === 'failed' ? 'bg-alert' : 'bg-gold'
        }`}
        style={{ transform: `scaleX(${job.sent / job.total})` }}
      />
    </div>
  );
});
