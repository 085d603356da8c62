// A list whose news leave what one reads where it is. WebKit doesn't see to that, and no browser does where only the rows
// in sight exist. Who is at the top sees them come.
import { clsx } from 'clsx';
import { Component, type ReactElement, createRef } from 'react';

/** So long after its last movement a list rests. */
const RESTS_AFTER = 150;

interface Props {
  className?: string;
  /** Its own elements are the rows. */
  children: ReactElement;
}

export class SteadyScroll extends Component<Props> {
  readonly #scroller = createRef<HTMLDivElement>();
  /** The timer that waits for the list to rest; 0 once it does. */
  #moving = 0;

  /** News wait until the list rests: to set its place would end a glide in WebKit. */
  override shouldComponentUpdate(): boolean {
    return this.#moving === 0;
  }

  /** Where the rows stand. */
  override getSnapshotBeforeUpdate(): Map<Element, number> {
    const scroller = this.#scroller.current;
    const rows = scroller && scroller.scrollTop > 0 ? scroller.firstElementChild?.children : [];
    return new Map(Array.from(rows ?? [], (row) => [row, topOf(row)]));
  }

  override componentDidUpdate(_props: Props, _state: unknown, before: Map<Element, number>): void {
    const moves = [...before].flatMap(([row, top]) => (row.isConnected ? topOf(row) - top : []));
    // As most of them have moved: one may have gone to the top itself.
    const move = moves.sort((one, other) => one - other)[Math.floor(moves.length / 2)];
    if (move) this.#scroller.current?.scrollBy(0, move);
  }

  override componentWillUnmount(): void {
    clearTimeout(this.#moving);
  }

  readonly #move = () => {
    clearTimeout(this.#moving);
    this.#moving = window.setTimeout(() => {
      this.#moving = 0;
      this.forceUpdate();
    }, RESTS_AFTER);
  };

  override render() {
    const { className, children } = this.props;
    return (
      <div
        ref={this.#scroller}
        className={clsx('overflow-y-auto overscroll-contain', className)}
        onScroll={this.#move}
      >
        {children}
      </div>
    );
  }
}

const topOf = (row: Element) => row.getBoundingClientRect().top;
