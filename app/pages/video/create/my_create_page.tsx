// The recorder: the camera full screen, then the take, which plays until it is used or given up.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type Camera, cameraHelp } from '../../../platform/camera';
import type { Clip } from '../../../platform/clip_recorder';
import { useBack, usePage, usePageState } from '../../../routers/page_context';
import { DateUtil } from '../../../utils/date_util';
import { ownPicture } from '../../../utils/pictures';
import { ButtonDefault } from '../../../widget/buttons/button_default';
import { IconButton } from '../../../widget/buttons/icon_button';
import { askFirst } from '../../../widget/dialogs/show_confirm_dialog';
import { CameraPreview } from '../../../widget/pictures/camera_preview';
import { VectorAnimation } from '../../../widget/pictures/vector_animation';
import { PlayerScreen, useLoopingPlayer } from './looping_player';
import { MyCreateController } from './my_create_controller';

const closeRecord = (state: MyCreateController) => askFirst(state.loss, state.discardTake);

export const MyCreatePage = observer(function MyCreatePage({ camera }: { camera: Camera }) {
  const state = usePageState((page) => new MyCreateController(page, camera));
  useBack(() => {
    const isBusy = state.recordType !== 'ready' || state.countdown > 0;
    if (state.countdown > 0) state.cancelCountdown();
    else if (state.recordType === 'start') state.pressRecord();
    else if (state.recordType === 'end') closeRecord(state);
    return isBusy;
  });
  return (
    <div className="relative h-full overflow-hidden bg-black text-white">
      {state.take ? (
        <Take take={state.take} state={state} />
      ) : (
        <>
          <CameraPreview camera={camera} />
          {camera.problem && <Missing problem={camera.problem} />}
          <RecordButton state={state} />
          {state.recordType === 'start' ? <Recording state={state} /> : <Tools state={state} />}
        </>
      )}
      {state.countdown > 0 && <Countdown state={state} />}
    </div>
  );
});

function Missing({ problem }: { problem: keyof typeof cameraHelp }) {
  return (
    <p
      className="absolute inset-x-40 top-1/3 text-center text-balance text-14 leading-22 text-white/80"
      role="status"
    >
      {cameraHelp[problem]}
      <br />
      您仍可以上传手机里的视频
    </p>
  );
}

const RecordButton = observer(function RecordButton({ state }: { state: MyCreateController }) {
  const isRecording = state.recordType === 'start';
  if (!state.camera.stream && !isRecording) return null;
  return (
    <button
      className="pressable absolute bottom-[calc(var(--safe-bottom)+30px)] left-1/2 size-85 -translate-x-1/2"
      aria-label={isRecording ? '停止录制' : '开始录制'}
      onClick={state.pressRecord}
    >
      {isRecording ? (
        <VectorAnimation name="record.json" className="block size-full" />
      ) : (
        <img src={ownPicture('video_message/button_camera')} alt="" className="size-full" />
      )}
    </button>
  );
});

const Recording = observer(function Recording({ state }: { state: MyCreateController }) {
  const { recordCount, shootDuration } = state;
  return (
    <>
      <Progress
        value={recordCount / shootDuration}
        className="absolute inset-x-20 top-[calc(var(--safe-top)+30px)]"
      />
      <p className="absolute inset-x-0 bottom-[calc(var(--safe-bottom)+135px)] text-center text-14 tabular-nums">
        {elapsedText(recordCount, shootDuration)}
      </p>
    </>
  );
});

/** "7s/01:00", from a minute on "01:05/01:30". */
export function elapsedText(seconds: number, limit: number): string {
  const clock = DateUtil.durationTransform;
  return `${seconds <= 59 ? `${seconds}s` : clock(seconds)}/${clock(limit)}`;
}

/** All that is offered while nothing is recorded. */
const Tools = observer(function Tools({ state }: { state: MyCreateController }) {
  const page = usePage();
  const { camera, countdown } = state;
  return (
    <>
      <div className="absolute top-[calc(var(--safe-top)+18px)] left-16">
        <IconButton icon="common/icon_return" label="返回" size="size-24" onClick={page.close} />
      </div>
      {camera.stream && (
        <div className="absolute top-[calc(var(--safe-top)+25px)] right-16 flex w-50 flex-col gap-24">
          <Tool
            name="倒计时"
            icon={countdown > 0 ? 'icon_countdown_pressed' : 'icon_countdown'}
            onClick={state.startCountdown}
          />
          {camera.canTorch && (
            <Tool
              name="闪光灯"
              icon={camera.isTorchOn ? 'icon_flash' : 'icon_flash_closed'}
              onClick={camera.toggleTorch}
              isPressed={camera.isTorchOn}
            />
          )}
          {camera.canFlip && <Tool name="翻转镜头" icon="icon_flip" onClick={camera.flip} />}
        </div>
      )}
      <button
        className={clsx(
          'pressable absolute bottom-[calc(var(--safe-bottom)+42px)] flex flex-col items-center gap-6 text-10',
          camera.stream ? 'right-42' : 'left-1/2 -translate-x-1/2',
        )}
        onClick={state.pickVideo}
      >
        <span
          className="flex size-42 items-center justify-center bg-size-[100%_100%] text-28 leading-none font-light"
          style={{ backgroundImage: `url(${ownPicture('video_message/icon_back')})` }}
        >
          +
        </span>
        上传视频
      </button>
    </>
  );
});

interface ToolProps {
  name: string;
  icon: string;
  onClick: () => void;
  isPressed?: boolean;
}

function Tool({ name, icon, onClick, isPressed }: ToolProps) {
  return (
    <button
      className="pressable flex flex-col items-center gap-6 text-10 drop-shadow-[0_1px_2px_rgb(0_0_0/50%)]"
      aria-pressed={isPressed}
      onClick={onClick}
    >
      <img src={ownPicture(`video_message/${icon}`)} alt="" className="size-32" />
      {name}
    </button>
  );
}

/** A tap anywhere stops it. */
const Countdown = observer(function Countdown({ state }: { state: MyCreateController }) {
  return (
    <button
      className="absolute inset-0 flex items-center justify-center text-[120px] font-bold"
      aria-label="取消倒计时"
      onClick={state.cancelCountdown}
    >
      <span key={state.countdown} role="timer" className="animate-[grow-in_1s_both]">
        {state.countdown}
      </span>
    </button>
  );
});

const Take = observer(function Take({ take, state }: { take: Clip; state: MyCreateController }) {
  const player = useLoopingPlayer(take.file);
  return (
    <>
      <PlayerScreen player={player} className="size-full *:size-full *:object-cover" />
      <div className="absolute inset-x-20 top-[calc(var(--safe-top)+30px)] flex items-center gap-12">
        <IconButton
          icon="common/icon_delete_white"
          label="删除视频"
          size="size-24"
          onClick={() => closeRecord(state)}
        />
        <Progress value={player.currentPosition / (player.duration || take.seconds)} className="grow" />
      </div>
      <div className="absolute inset-x-20 bottom-[calc(var(--safe-bottom)+30px)] flex gap-12">
        <button
          className="pressable h-[0.88rem] w-107 shrink-0 rounded-8 bg-white text-15 font-bold text-gold"
          onClick={state.discardTake}
        >
          重拍
        </button>
        <ButtonDefault text="下一步" fontSize={15} height="0.88rem" minWidth={0} onTap={state.useTake} />
      </div>
    </>
  );
});

function Progress({ value, className }: { value: number; className: string }) {
  return (
    <div className={clsx('h-4 overflow-hidden rounded-2 bg-white', className)} role="progressbar">
      <i
        className="block h-full origin-left bg-gold transition-transform duration-250 ease-linear"
        style={{ transform: `scaleX(${Math.min(1, value)})` }}
      />
    </div>
  );
}
