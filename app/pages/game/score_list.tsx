// Draws a list of matches. A reload changes nothing of where the user is reading, even when matches above have gone.
import { observer } from 'mobx-react-lite';
import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import type { GameScoreList } from '../../model/game_score';
import { LoadedScroll } from '../../widget/lists/loaded_scroll';
import { getItem } from './game_score_item';
import type { ScoreListState } from './score_list_state';
import { isHeading, rowKey } from './score_rows';

export const ScoreList = observer(function ScoreList({
  state,
  empty,
}: {
  state: ScoreListState;
  empty?: ReactNode;
}) {
  const scroller = useRef<HTMLDivElement>(null);
  const { list } = state;
  return (
    <LoadedScroll
      loaded={list}
      scrollRef={scroller}
      onRefresh={state.refresh}
      empty={empty}
      className="bg-paper"
    >
      {() =>
        state.rows.length > 0 && (
          <div className={list.isOutdated ? 'opacity-40' : undefined}>
            <Rows rows={state.rows} scroller={scroller} />
          </div>
        )
      }
    </LoadedScroll>
  );
});

const TOP = 7;

function Rows({ rows, scroller }: { rows: GameScoreList[]; scroller: RefObject<HTMLDivElement | null> }) {
  const virtualizer = useRef<VirtualizerHandle>(null);
  /** The row at the upper edge, how far it is out of sight, and the rows that it stood among. */
  const reading = useRef({ index: 0, hidden: 0, rows });

  function remember(offset: number) {
    const { current } = virtualizer;
    if (!current) return;
    const index = current.findItemIndex(offset);
    reading.current = { index, hidden: offset - current.getItemOffset(index), rows };
  }

  useLayoutEffect(() => {
    const { index, hidden, rows: before } = reading.current;
    const { current } = virtualizer;
    if (before === rows || !current || !scroller.current) return;
    reading.current = { index, hidden, rows };
    if (scroller.current.scrollTop <= TOP) return;
    const places = new Map(rows.map((row, place) => [rowKey(row), place]));
    const place = before
      .slice(index)
      .map((row) => places.get(rowKey(row)))
      .find((each) => each !== undefined);
    if (place !== undefined && place !== index) current.scrollTo(current.getItemOffset(place) + hidden);
  }, [rows, scroller]);

  return (
    <div style={{ paddingTop: TOP }} className="px-[0.24rem] pb-10">
      <Virtualizer ref={virtualizer} scrollRef={scroller} startMargin={TOP} data={rows} onScroll={remember}>
        {(row) => (
          <div key={rowKey(row)}>
            {isHeading(row) ? (
              <h2 className="mb-[0.06rem] flex h-[0.48rem] items-center justify-center text-[0.24rem] text-slate">
                {row.homeName}
              </h2>
            ) : (
              getItem(row)
            )}
          </div>
        )}
      </Virtualizer>
    </div>
  );
}
