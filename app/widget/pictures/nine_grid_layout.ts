// Where the pictures of a group's members stand in the group's own picture.

/**
 * The first three are grids as large as their cells; the others fill a square: small tiles, the parts of a
 * circle, and a ring of circles that bite into one another.
 */
export type NineGridType = 'normal' | 'weChat' | 'weiBo' | 'weChatGp' | 'dingTalkGp' | 'qqGp';

interface Cell {
  left: number;
  top: number;
  width: number;
  height: number;
  /** Outline in the cell's own units, as an SVG path. */
  clip?: string;
}

interface GridLayout {
  width: number;
  height: number;
  cells: Cell[];
  isRound?: boolean;
}

interface Measures {
  width: number;
  height: number;
  space: number;
}

export function nineGrid(type: NineGridType, members: number, box: Measures): GridLayout {
  switch (type) {
    case 'normal':
    case 'weChat':
    case 'weiBo':
      return plainGrid(type, Math.min(members, 9), box);
    case 'weChatGp':
      return { width: box.width, height: box.height, cells: tiles(Math.min(members, 9), box) };
    case 'dingTalkGp':
      return { width: box.width, height: box.height, cells: parts(Math.min(members, 4), box), isRound: true };
    case 'qqGp':
      return { width: box.width, height: box.height, cells: ring(Math.min(members, 5), box) };
  }
}

function square(left: number, top: number, size: number): Cell {
  return { left, top, width: size, height: size };
}

function plainGrid(type: NineGridType, count: number, { width, space }: Measures): GridLayout {
  const isHalf = type === 'weiBo' && [1, 2, 4].includes(count);
  const size = isHalf ? (width - space) / 2 : (width - 2 * space) / 3;
  const columns = count === 4 && type !== 'normal' ? 2 : 3;
  const step = size + space;
  const extent = (cells: number) => Math.max(0, cells * step - space);
  return {
    width: extent(Math.min(count, columns)),
    height: extent(Math.ceil(count / columns)),
    cells: Array.from({ length: count }, (_, index) =>
      square((index % columns) * step, Math.floor(index / columns) * step, size),
    ),
  };
}

/** The first row is the short one, and centred. */
function tiles(count: number, { width, space }: Measures): Cell[] {
  const columns = count > 4 ? 3 : 2;
  const rows = count < 3 ? 1 : Math.ceil(count / columns);
  const size = count === 1 ? width : (width - (columns - 1) * space) / columns;
  const step = size + space;
  const inFirst = count % columns || columns;
  const top = (width - rows * step + space) / 2;
  return Array.from({ length: count }, (_, index) => {
    if (index < inFirst) return square((width - inFirst * step + space) / 2 + index * step, top, size);
    const after = index - inFirst;
    return square((after % columns) * step, top + (1 + Math.floor(after / columns)) * step, size);
  });
}

/** One fills the circle, two halve it, of three the first has a half, four have a quarter each. */
function parts(count: number, { width, space }: Measures): Cell[] {
  const half = (width - space) / 2;
  return Array.from({ length: count }, (_, index) => {
    const isLastOfThree = count === 3 && index === 2;
    return {
      left: index % 2 === 1 || isLastOfThree ? half + space : 0,
      top: index > 1 ? half + space : 0,
      width: count === 1 ? width : half,
      height: count <= 2 || (count === 3 && index === 0) ? width : half,
    };
  });
}

const radians = (degrees: number) => (degrees * Math.PI) / 180;
const sin = (degrees: number) => Math.sin(radians(degrees));
const cos = (degrees: number) => Math.cos(radians(degrees));

/** By the number of members: the first one's place on the ring, and where its neighbour bites it. Up is 0°. */
const RINGS: Readonly<Record<number, { first: number; bite: number }>> = {
  2: { first: -45, bite: 135 },
  3: { first: 0, bite: 210 },
  4: { first: -45, bite: 180 },
  5: { first: 0, bite: 126 },
};

function ring(count: number, { width, space }: Measures): Cell[] {
  const start = RINGS[count];
  if (!start) return count === 1 ? [{ ...square(0, 0, width), clip: circle(width / 2) }] : [];

  // Neighbours touch: their centres lie two radii apart.
  const halfAngle = 180 / count;
  const angles = Array.from({ length: count }, (_, index) => start.first + 2 * halfAngle * index);
  const reach = 1 / sin(halfAngle);
  const widest = reach * Math.max(...angles.map(sin));
  const radius = width / (2 + 2 * widest);
  const distance = radius * reach;
  // A ring with an odd number is higher above its centre than below it.
  const centreY = width / 2 + (count % 2 ? (distance * (1 - cos(halfAngle))) / 2 : 0);

  return angles.map((angle, index) => {
    const left = width / 2 + distance * sin(angle) - radius;
    const top = centreY - distance * cos(angle) - radius;
    const isWhole = count === 2 && index === 1;
    return {
      ...square(left, top, 2 * radius),
      clip: isWhole ? circle(radius) : bitten(radius, start.bite + angle - start.first, space),
    };
  });
}

function circle(radius: number): string {
  const arc = `A${radius} ${radius} 0 1 1`;
  return `M${radius} 0${arc} ${radius} ${2 * radius}${arc} ${radius} 0Z`;
}

/** A circle with a notch where a touching neighbour of the same size stands in that direction. */
function bitten(radius: number, direction: number, space: number): string {
  const margin = Math.min(radius, space);
  const gap = (Math.acos((radius - margin) / radius) * 180) / Math.PI;
  const point = (angle: number) => `${radius + radius * sin(angle)} ${radius - radius * cos(angle)}`;
  const notch = Math.hypot(radius * sin(gap), radius + margin);
  return (
    `M${point(direction + gap)}A${radius} ${radius} 0 1 1 ${point(direction - gap)}` +
    `A${notch} ${notch} 0 0 0 ${point(direction + gap)}Z`
  );
}
