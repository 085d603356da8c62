// "我的创作": one's own videos, with what has become of them.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { Video } from '../../model/video';
import { usePageState } from '../../routers/page_context';
import { CustomScaleRoute, pageStack, showDialog } from '../../routers/page_stack';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { MyAppBar } from '../../widget/bars/my_app_bar';
import { IconButton } from '../../widget/buttons/icon_button';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';
import { LoadedView } from '../../widget/lists/loaded_view';
import { BlobImage } from '../../widget/pictures/blob_image';
import { NetImage } from '../../widget/pictures/net_image';
import type { PublishJob } from './create/publish_job';
import { publishing } from './create/publishing';
import { KINDS, MyCreateListController, STATES } from './my_create_list_controller';
import { MyCreateReasonDialog, MyCreateVideoPlay } from './pages';
import { getClassifyTitle } from './video_creation';

export const MyCreateList = observer(function MyCreateList() {
  const state = usePageState(() => new MyCreateListController());
  return (
    <div className="flex h-full flex-col bg-paper">
      <MyAppBar title="我的创作" actions={<Actions state={state} />} />
      {state.sift && (
        <div className="shrink-0 bg-white px-12 py-8">
          <Choices label="类型" of={KINDS} chosen={state.siftDataSelect1} onChoose={state.selectKind} />
          <Choices label="状态" of={STATES} chosen={state.siftDataSelect2} onChoose={state.selectState} />
        </div>
      )}
      <div className="no-scrollbar flex min-h-0 grow flex-col overflow-y-auto">
        {publishing.unfinished.map((job) => (
          <Unfinished key={job.id} job={job} />
        ))}
        <div className={clsx('grow transition-opacity', state.stories.isOutdated && 'opacity-50')}>
          <LoadedView of={state.stories}>
            {(stories) => (stories.length === 0 ? <Empty /> : <Grid stories={stories} state={state} />)}
          </LoadedView>
        </div>
      </div>
      {state.deleteSelect && state.stories.value?.length !== 0 && <DeleteBar state={state} />}
    </div>
  );
});

const Actions = observer(function Actions({ state }: { state: MyCreateListController }) {
  return (
    <div className="flex gap-16 pr-16">
      {state.canDelete && (
        <IconButton
          icon="video_message/combined_edit"
          label="删除视频"
          size="size-20 object-contain"
          isPressed={state.deleteSelect}
          onClick={state.toggleDeleteSelect}
        />
      )}
      <IconButton
        icon="video_message/combined_shape"
        label="筛选"
        size="size-20 object-contain"
        isPressed={state.sift}
        onClick={state.toggleSift}
      />
    </div>
  );
});

interface ChoicesProps {
  label: string;
  of: readonly { name: string }[];
  chosen: number;
  onChoose: (index: number) => void;
}

function Choices({ label, of, chosen, onChoose }: ChoicesProps) {
  return (
    <div className="flex items-baseline gap-12 py-4 text-12" role="radiogroup" aria-label={label}>
      <span className="shrink-0 text-mist">{label}</span>
      <div className="flex flex-wrap gap-x-[0.08rem] gap-y-4">
        {of.map(({ name }, index) => (
          <button
            key={name}
            role="radio"
            aria-checked={index === chosen}
            className="pressable rounded-4 px-[0.14rem] py-6 aria-checked:bg-[#fff4e6] aria-checked:text-gold"
            onClick={() => onChoose(index)}
          >
            {name}
          </button>
        ))}
      </div>
    </div>
  );
}

function Empty() {
  return (
    <div className="flex h-full min-h-200 flex-col items-center justify-center text-12 text-mist">
      <img src={ownPicture('home/img_blank')} alt="" className="size-120" />
      暂无相关内容~
    </div>
  );
}

/** Two columns, each as long as its cards. */
function Grid({ stories, state }: { stories: readonly Video[]; state: MyCreateListController }) {
  return (
    <div className="flex gap-6 p-12 pb-[calc(12px+var(--safe-bottom))]">
      {[0, 1].map((column) => (
        <div key={column} className="flex min-w-0 flex-1 flex-col gap-8">
          {stories
            .filter((_, index) => index % 2 === column)
            .map((video) => (
              <Card key={video.id} video={video} state={state} />
            ))}
        </div>
      ))}
    </div>
  );
}

const PASSED = 1;
const REFUSED = 2;

function badgeOf({ verify, state }: Video): [text: string, colour: string] {
  if (verify === 0) return ['待审核', 'bg-[#60a9ff]'];
  if (verify === PASSED) return state ? ['已发布', 'bg-gold'] : ['已下架', 'bg-[#3f535d]'];
  return verify === REFUSED ? ['审核失败', 'bg-[#ff3f51]'] : ['', 'hidden'];
}

const Card = observer(function Card({ video, state }: { video: Video; state: MyCreateListController }) {
  const [badge, colour] = badgeOf(video);
  const isTakenDown = video.verify === PASSED && !video.state;
  const isTicked = state.ticked.has(video.id);

  function open() {
    if (state.deleteSelect) state.tick(video);
    else if (video.verify === REFUSED) showDialog(MyCreateReasonDialog, { video });
    else if (!isTakenDown) pageStack.push(CustomScaleRoute(MyCreateVideoPlay, { source: video.video }));
  }

  return (
    <button
      className={clsx(
        'relative rounded-4 bg-white text-left',
        !(isTakenDown && !state.deleteSelect) && 'pressable',
      )}
      aria-pressed={state.deleteSelect ? isTicked : undefined}
      onClick={open}
    >
      <NetImage
        src={video.videoCover}
        fallback="cover.jpg"
        className="block h-[4.6rem] w-full rounded-t-4 object-cover"
      />
      <span
        className={clsx('absolute top-[0.16rem] left-0 rounded-r-4 px-6 py-2 text-10 text-white', colour)}
      >
        {badge}
      </span>
      {state.deleteSelect && (
        <img
          src={ownPicture(`video_message/${isTicked ? 'deleteSelectCheck' : 'deleteSelect'}`)}
          alt=""
          className="absolute top-[0.08rem] right-[0.08rem] size-[0.48rem]"
        />
      )}
      <span className="block p-8">
        <span className="line-clamp-2 text-12 wrap-anywhere">{video.title}</span>
        <span className="mt-6 block text-10 whitespace-pre text-mist">
          {`${getClassifyTitle(video.classifyId)}    ${DateUtil.getFormartData('HH:mm:ss', video.createTime)}`}
        </span>
      </span>
      {(video.verify === REFUSED || isTakenDown) && (
        <span className="flex items-start gap-6 border-t border-line px-8 py-6 text-[0.24rem] text-[#ff3f51]">
          <img
            src={ownPicture('video_message/icon_warning')}
            alt=""
            className="mt-[0.03rem] size-[0.28rem]"
          />
          <span className="min-w-0 wrap-anywhere">{video.reason}</span>
        </span>
      )}
    </button>
  );
});

/** Still on this phone: on its way, or stopped. */
const Unfinished = observer(function Unfinished({ job }: { job: PublishJob }) {
  const { cover } = job.files;
  const isStopped = job.progress === 'failed';
  const giveUp = () => askFirst('视频删除后不可恢复，您确认删除该视频？', () => publishing.giveUp(job));
  return (
    <div className="mx-12 mt-12 flex shrink-0 items-center gap-12 rounded-4 bg-white p-8 text-12">
      {cover && <BlobImage file={cover} className="size-48 shrink-0 rounded-4 object-cover" />}
      <div className="min-w-0 grow">
        <p className="truncate">{job.told.title}</p>
        <p className={clsx('mt-4 text-10', isStopped ? 'text-alert' : 'text-mist')}>
          {isStopped ? '尚未上传完成' : '视频上传中...'}
        </p>
      </div>
      {isStopped && (
        <>
          <TextButton onClick={giveUp}>删除</TextButton>
          <TextButton isMain onClick={() => publishing.retry(job)}>
            重新上传
          </TextButton>
        </>
      )}
    </div>
  );
});

function TextButton({
  isMain = false,
  onClick,
  children,
}: {
  isMain?: boolean;
  onClick: () => void;
  children: ReactNode;
}) {
  return (
    <button
      className={clsx(
        'pressable h-30 shrink-0 rounded-4 px-10',
        isMain ? 'bg-gold font-semibold text-white' : 'text-slate',
      )}
      onClick={onClick}
    >
      {children}
    </button>
  );
}

const DeleteBar = observer(function DeleteBar({ state }: { state: MyCreateListController }) {
  const count = state.chosen.length;
  return (
    <div className="shrink-0 border-t-[0.5px] border-line bg-white pb-safe text-14">
      <div className="flex h-49 items-center justify-between pl-16">
        已选中{count}项
        <button
          className="pressable h-full px-16 text-alert disabled:text-line"
          disabled={count === 0}
          onClick={() => askFirst('视频删除后不可恢复，您确认删除该视频？', state.deleteStory)}
        >
          删除
        </button>
      </div>
    </div>
  );
});
