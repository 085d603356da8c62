// One picture made of the pictures of a group's members.
import { clsx } from 'clsx';
import type { CSSProperties, ReactNode } from 'react';
import { type NineGridType, nineGrid } from './nine_grid_layout';

interface Props {
  type: NineGridType;
  width: number;
  height: number;
  space?: number;
  itemCount: number;
  itemBuilder: (index: number) => ReactNode;
  /** Background and corners. */
  className?: string;
}

export function NineGridView({ type, width, height, space = 1, itemCount, itemBuilder, className }: Props) {
  const grid = nineGrid(type, itemCount, { width, height, space });
  return (
    <div
      className={clsx('relative shrink-0 overflow-hidden', grid.isRound && 'rounded-full', className)}
      style={{ width: grid.width, height: grid.height }}
    >
      {grid.cells.map(({ clip, ...place }, index) => {
        const style: CSSProperties = { ...place, clipPath: clip && `path('${clip}')` };
        return (
          <div key={index} className="absolute overflow-hidden" style={style}>
            {itemBuilder(index)}
          </div>
        );
      })}
    </div>
  );
}
