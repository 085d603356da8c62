// Tells viewers with a stake how a prediction ended, and goes by itself.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Lifetime } from '../../../eventbus/lifetime';
import type { ProphesyData } from '../../../model/prophesy';
import { usePageState } from '../../../routers/page_context';
import { ownPicture } from '../../../utils/pictures';
import { BigButton } from '../../../widget/buttons/big_button';
import { Diamond } from '../../../widget/texts/diamond';
import { ownWinnings, resultText } from './prophesy_arithmetic';

class ResultCountDown {
  seconds = 3;
  readonly #life = new Lifetime();

  constructor(readonly close: () => void) {
    makeAutoObservable(this, { close: false }, { autoBind: true });
  }

  initState(): void {
    this.#life.every(1000, this.refreshSecond);
  }

  dispose(): void {
    this.#life.end();
  }

  private refreshSecond(): void {
    if (this.seconds > 1) this.seconds -= 1;
    else this.close();
  }
}

export const ProphesyResultDialog = observer(function ProphesyResultDialog(props: {
  prophesy: ProphesyData;
}) {
  const { prophesy } = props;
  const countDown = usePageState((page) => new ResultCountDown(page.close));
  const winnings = ownWinnings(prophesy);
  return (
    <section
      role="dialog"
      aria-label="预言结果"
      className="flex h-200 w-280 flex-col rounded-8 bg-[#fff3e0] bg-size-[100%_100%] p-20 pb-16 text-bronze"
      style={{ backgroundImage: `url(${ownPicture('live_Horizontal/popup_prediction')})` }}
    >
      <h2 className="line-clamp-3 pr-52 text-16 font-semibold wrap-anywhere">{prophesy.title}</h2>
      <p className="my-auto flex items-center gap-4 text-14">
        <span className="line-clamp-2 min-w-0 grow wrap-anywhere">结果：{resultText(prophesy)}</span>
        {winnings !== null && (
          <>
            <b className="shrink-0 text-18 font-semibold text-[#f4662f] tabular-nums">+{winnings}</b>
            <Diamond className="size-16" />
          </>
        )}
      </p>
      <BigButton size="h-40 w-full text-14" onTap={countDown.close}>
        我知道了({countDown.seconds}s)
      </BigButton>
    </section>
  );
});
