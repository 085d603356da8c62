// Tells a single tap on a full-screen video from a double one, which likes it: from the second tap of a row on,
// a heart floats up under the finger.
import { makeAutoObservable, observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { MouseEvent, ReactNode } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { usePage, usePageState } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { isBesideControls } from '../../widget/buttons/taps';

/** After the first tap of a row, and after each further one. */
const FIRST_WAIT = 600;
const NEXT_WAIT = 1200;
/** In radians, to either side. */
const MOST_TILT = Math.PI / 10;

interface Heart {
  id: number;
  x: number;
  y: number;
  tilt: number;
}

export class TapRow {
  readonly hearts = observable.array<Heart>([], { deep: false });
  #isOpen = false;
  /** The finger has come down while the row was open. */
  #isRepeated = false;
  #close = () => {};
  #serial = 0;
  readonly #life = new Lifetime();

  constructor(
    private readonly once: () => void,
    private readonly again: () => void,
  ) {
    makeAutoObservable<this, 'once' | 'again'>(
      this,
      { hearts: false, once: false, again: false },
      { autoBind: true },
    );
  }

  press(): void {
    this.#isRepeated = this.#isOpen;
  }

  tap(x: number, y: number): void {
    if (this.#isRepeated) {
      this.hearts.push({ id: ++this.#serial, x, y, tilt: MOST_TILT * (2 * Math.random() - 1) });
      this.again();
    }
    this.#close();
    this.#close = this.#life.after(this.#isOpen ? NEXT_WAIT : FIRST_WAIT, this.end);
    this.#isOpen = true;
  }

  removeHeart(heart: Heart): void {
    this.hearts.remove(heart);
  }

  dispose(): void {
    this.#life.end();
  }

  private end(): void {
    this.#isOpen = false;
    if (!this.#isRepeated) this.once();
  }
}

interface Props {
  /** For the second and every later tap of a row. */
  onAddFavourite: () => void;
  /** When a row has ended after one tap. */
  onSingleTap: () => void;
  children: ReactNode;
}

export const DoubleTapLikeLayer = observer(function DoubleTapLikeLayer(props: Props) {
  const page = usePage();
  const row = usePageState(() => new TapRow(props.onSingleTap, props.onAddFavourite));
  function tap(event: MouseEvent<HTMLElement>) {
    // The second tap of a double tap on what has opened the page isn't meant for the video.
    if (!page.isSettled || !isBesideControls(event)) return;
    const { left, top } = event.currentTarget.getBoundingClientRect();
    row.tap(event.clientX - left, event.clientY - top);
  }
  return (
    <div
      className="absolute inset-0 overflow-hidden"
      onPointerDown={(event) => isBesideControls(event) && row.press()}
      onClick={tap}
    >
      {props.children}
      {row.hearts.map((heart) => (
        <FloatingHeart key={heart.id} heart={heart} onEnd={() => row.removeHeart(heart)} />
      ))}
    </div>
  );
});

function FloatingHeart({ heart: { x, y, tilt }, onEnd }: { heart: Heart; onEnd: () => void }) {
  return (
    <div
      className="pointer-events-none absolute size-70"
      style={{ left: x - 50, top: y - 50, rotate: `${tilt}rad` }}
    >
      <div
        className="size-full origin-bottom animate-[float-heart_1s_linear_both] bg-[radial-gradient(circle_at_33%_33%,#fe5467,#ff9fb4_50%)]"
        style={{ mask: `url(${ownPicture('video_message/heart2')}) center / cover` }}
        onAnimationEnd={onEnd}
      />
    </div>
  );
}
