// Lies over the camera's picture while the anchor pauses: the broadcast ends unless it goes on in time.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { countDown } from '../../utils/count_down';
import { DateUtil } from '../../utils/date_util';
import { ownPicture } from '../../utils/pictures';
import { Lifetime } from '../../eventbus/lifetime';
import { LONGEST_PAUSE } from '../livingroom/live_state';

/** Told true when the time is up, false when the anchor wants to go on. */
type OnFinish = (isTimeUp: boolean) => void;

export class PauseCountDown {
  count = LONGEST_PAUSE;
  readonly #life = new Lifetime();
  readonly #onFinish: OnFinish;

  constructor(onFinish: OnFinish) {
    this.#onFinish = onFinish;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get timeText(): string {
    return DateUtil.durationTransform(this.count);
  }

  /** Returns what ends the counting. */
  recordTime(): () => void {
    // 00:00 is to be seen as well.
    return countDown(this.#life, LONGEST_PAUSE + 1, this.takeLeft);
  }

  private takeLeft(seconds: number): void {
    if (seconds === 0) this.#onFinish(true);
    else this.count = seconds - 1;
  }
}

export const CountDownWidget = observer(function CountDownWidget({ onFinish }: { onFinish: OnFinish }) {
  const [countDown] = useState(() => new PauseCountDown(onFinish));
  useEffect(countDown.recordTime, [countDown]);
  return (
    <div className="absolute inset-0 flex flex-col items-center bg-black/80 pt-160 text-white backdrop-blur-[10px]">
      <p className="text-16 font-semibold">直播暂停中~观众将无法看到画面</p>
      <p className="mt-15 text-[36px] leading-none font-semibold tabular-nums" role="timer">
        {countDown.timeText}
      </p>
      <p className="mt-6 text-12 text-white/60">后将自动关闭直播</p>
      <button className="pressable mt-12" aria-label="继续直播" onClick={() => onFinish(false)}>
        <img src={ownPicture('mobile_Live/go_on_live')} alt="" className="h-40 w-210" />
      </button>
    </div>
  );
});
