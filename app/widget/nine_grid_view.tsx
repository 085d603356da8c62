// One picture made of the pictures of a group's members.
import { clsx } from 'clsx';
import type { CSSProperties, ReactNode } from 'react';
import { FaceImage } from './face_image';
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

export const NineGridUtils = {
  /** A member's picture by its address, or by its name among the app's pictures. */
  getWidget(text: string): ReactNode {
    if (!text.startsWith('http')) {
      return <img src={`/assets/images/${text}.png`} alt="" className="size-full object-cover" />;
    }
    return <FaceImage src={text} className="size-full" />;
  },
};
