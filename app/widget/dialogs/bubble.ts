// The outline of a speech bubble: a rounded body with an arrow on one side.

export type ArrowLocation = 'left' | 'top' | 'right' | 'bottom';

interface Bubble {
  width: number;
  height: number;
  radius: number;
  arrowLocation: ArrowLocation;
  /** Extent of the arrow along its edge, and from there to its tip. */
  arrowWidth: number;
  arrowHeight: number;
  /** Where the arrow begins on its edge; left out, it stands in the middle. */
  arrowPosition?: number;
}

/** As an SVG path. */
export function bubblePath(bubble: Bubble): string {
  const { width, height, radius, arrowLocation: side, arrowWidth, arrowHeight } = bubble;
  const isUpright = side === 'top' || side === 'bottom';
  const start = bubble.arrowPosition ?? ((isUpright ? width : height) - arrowWidth) / 2;

  const left = side === 'left' ? arrowHeight : 0;
  const top = side === 'top' ? arrowHeight : 0;
  const bodyWidth = width - (isUpright ? 0 : arrowHeight);
  const bodyHeight = height - (isUpright ? arrowHeight : 0);
  const corner = (x: number, y: number) => `a${radius} ${radius} 0 0 1 ${x * radius} ${y * radius}`;
  const body =
    `M${left + radius} ${top}h${bodyWidth - 2 * radius}${corner(1, 1)}v${bodyHeight - 2 * radius}` +
    `${corner(-1, 1)}h${2 * radius - bodyWidth}${corner(-1, -1)}v${2 * radius - bodyHeight}${corner(1, -1)}z`;

  const base = { left, top, right: width - arrowHeight, bottom: height - arrowHeight }[side];
  const tip = { left: 0, top: 0, right: width, bottom: height }[side];
  const point = (along: number, across: number) => (isUpright ? `${along} ${across}` : `${across} ${along}`);
  const arrow = [point(start, base), point(start + arrowWidth / 2, tip), point(start + arrowWidth, base)];
  return `${body}M${arrow.join('L')}z`;
}

const ARROW = 10;

/** Where a menu bubble stands that points down at `x`: inside the screen, its arrow still under `x`. */
export function placeBubble(
  { x, y, width, height }: { x: number; y: number; width: number; height: number },
  screen: { width: number; height: number },
): { left: number; top: number; arrowPosition?: number } {
  const wanted = x - width / 2;
  const left = Math.max(0, Math.min(wanted, screen.width - width));
  const top = Math.max(0, Math.min(y, screen.height - height));
  if (left === wanted) return { left, top };
  const under = x - left - ARROW / 2;
  if (under < 6) return { left, top, arrowPosition: 8 };
  // The arrow ends before the rounded corner.
  return { left, top, arrowPosition: Math.min(under, width - ARROW - 8) };
}
