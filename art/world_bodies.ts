// Solid shapes for the covers: limbs, balls, boxes and rings, melted together into bodies.
import { type Vec, type Rgb, add, minus, times, dot, cross, length, unit, clamp } from './world_space';

/** A place with its own right, up and forward. */
export interface Frame {
  origin: Vec;
  right: Vec;
  up: Vec;
  forward: Vec;
}

export const inFrame = (frame: Frame, [right, up, forward]: Vec): Vec =>
  add(frame.origin, add(times(frame.right, right), add(times(frame.up, up), times(frame.forward, forward))));

/** Colour at a point of the surface, told in the part's own frame. */
export interface Surface {
  colour: (right: number, up: number, forward: number) => Rgb;
  /** 0 is cloth, 1 is polished. */
  shine?: number;
  /** How much cloth is creased. */
  folds?: number;
  /** Shines by itself. */
  glows?: boolean;
}

export const plain = (colour: Rgb, more: Omit<Surface, 'colour'> = {}): Surface => ({
  colour: () => colour,
  ...more,
});

type Kind = 'limb' | 'ball' | 'box' | 'ring';

export interface Part {
  kind: Kind;
  frame: Frame;
  /** Half sizes of a ball or box. For a ring: its radius and its thickness. */
  size: Vec;
  /** The other end of a limb, with the radius at both ends; or the rounding of a box. */
  end: Vec;
  radius: number;
  endRadius: number;
  surface: Surface;
}

const upright: Frame = { origin: [0, 0, 0], right: [1, 0, 0], up: [0, 1, 0], forward: [0, 0, 1] };
const nowhere: Vec = [0, 0, 0];

/** A frame at `origin` whose up points along `along`, its front as near to `front` as can be. */
export function frameAlong(origin: Vec, along: Vec, front: Vec): Frame {
  const up = unit(along);
  const right = unit(cross(up, front));
  return { origin, right, up, forward: cross(right, up) };
}

export const limb = (
  from: Vec,
  to: Vec,
  radius: number,
  endRadius: number,
  surface: Surface,
  frame?: Frame,
): Part => ({
  kind: 'limb',
  size: nowhere,
  end: to,
  radius,
  endRadius,
  surface,
  frame: { ...(frame ?? upright), origin: from },
});

export const ball = (frame: Frame, size: Vec, surface: Surface): Part => ({
  kind: 'ball',
  frame,
  size,
  end: nowhere,
  radius: 0,
  endRadius: 0,
  surface,
});

export const box = (frame: Frame, size: Vec, rounding: number, surface: Surface): Part => ({
  kind: 'box',
  frame,
  size,
  end: nowhere,
  radius: rounding,
  endRadius: 0,
  surface,
});

/** Lies flat in its frame, around its up. */
export const ring = (frame: Frame, radius: number, thickness: number, surface: Surface): Part => ({
  kind: 'ring',
  frame,
  size: [radius, thickness, radius],
  end: nowhere,
  radius,
  endRadius: thickness,
  surface,
});

export const frameAt = (origin: Vec, heading = 0): Frame => ({
  origin,
  right: [Math.cos(heading), 0, -Math.sin(heading)],
  up: [0, 1, 0],
  forward: [Math.sin(heading), 0, Math.cos(heading)],
});

/**
 * A part in plain numbers: distances are asked for many millions of times a picture, and most parts are
 * ruled out by the sphere around them.
 */
class Solid {
  private readonly kind: Kind;
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly reach: number;
  private readonly from: Vec;
  private readonly along: Vec;
  private readonly span: number;
  private readonly slant: number;
  private readonly right: Vec;
  private readonly up: Vec;
  private readonly forward: Vec;
  private readonly size: Vec;
  private readonly radius: number;
  private readonly endRadius: number;

  constructor(readonly part: Part) {
    const { kind, frame, end, size, radius, endRadius } = part;
    this.kind = kind;
    this.from = frame.origin;
    this.along = kind === 'limb' ? minus(end, frame.origin) : nowhere;
    this.span = dot(this.along, this.along);
    this.slant = this.span - (radius - endRadius) ** 2;
    [this.right, this.up, this.forward] = [frame.right, frame.up, frame.forward];
    [this.size, this.radius, this.endRadius] = [size, radius, endRadius];
    const middle = kind === 'limb' ? add(frame.origin, times(this.along, 0.5)) : frame.origin;
    [this.x, this.y, this.z] = middle;
    if (kind === 'limb') this.reach = Math.sqrt(this.span) / 2 + Math.max(radius, endRadius);
    else if (kind === 'ball') this.reach = Math.max(...size);
    else this.reach = kind === 'box' ? length(size) : radius + endRadius;
  }

  /** How far a point lies from the surface; negative inside. */
  distance(x: number, y: number, z: number): number {
    const px = x - this.from[0];
    const py = y - this.from[1];
    const pz = z - this.from[2];
    if (this.kind === 'limb') {
      const { span, slant, radius, endRadius } = this;
      const taper = radius - endRadius;
      const along = px * this.along[0] + py * this.along[1] + pz * this.along[2];
      const past = along - span;
      const x2 = span * ((px * px + py * py + pz * pz) * span - along * along);
      const k = Math.sign(taper) * taper * taper * x2;
      if (Math.sign(past) * slant * past * past * span > k) {
        return Math.sqrt(x2 + past * past * span) / span - endRadius;
      }
      if (Math.sign(along) * slant * along * along * span < k) {
        return Math.sqrt(x2 + along * along * span) / span - radius;
      }
      return (Math.sqrt(Math.max(0, (x2 * slant) / span)) + along * taper) / span - radius;
    }
    const u = px * this.right[0] + py * this.right[1] + pz * this.right[2];
    const v = px * this.up[0] + py * this.up[1] + pz * this.up[2];
    const w = px * this.forward[0] + py * this.forward[1] + pz * this.forward[2];
    const [a, b, c] = this.size;
    if (this.kind === 'ball') {
      const [ua, vb, wc] = [u / a, v / b, w / c];
      const far = Math.sqrt(ua * ua + vb * vb + wc * wc);
      const slope = Math.sqrt((ua / a) * (ua / a) + (vb / b) * (vb / b) + (wc / c) * (wc / c));
      return slope < 1e-9 ? -Math.min(a, b, c) : (far * (far - 1)) / slope;
    }
    if (this.kind === 'ring') {
      const out = Math.sqrt(u * u + w * w) - this.radius;
      return Math.sqrt(out * out + v * v) - this.endRadius;
    }
    const qx = Math.abs(u) - a + this.radius;
    const qy = Math.abs(v) - b + this.radius;
    const qz = Math.abs(w) - c + this.radius;
    const [ox, oy, oz] = [Math.max(qx, 0), Math.max(qy, 0), Math.max(qz, 0)];
    return Math.sqrt(ox * ox + oy * oy + oz * oz) + Math.min(Math.max(qx, qy, qz), 0) - this.radius;
  }
}

/** Parts that belong together, with the sphere around them. */
export class Body {
  readonly centre: Vec;
  readonly radius: number;
  private readonly solids: Solid[];

  constructor(
    parts: Part[],
    /** How softly the parts flow into each other. */
    private readonly melt = 0.025,
  ) {
    this.solids = parts.map((part) => new Solid(part));
    const side = (axis: 'x' | 'y' | 'z') => {
      const low = Math.min(...this.solids.map((solid) => solid[axis] - solid.reach));
      const high = Math.max(...this.solids.map((solid) => solid[axis] + solid.reach));
      return (low + high) / 2;
    };
    this.centre = [side('x'), side('y'), side('z')];
    const far = ({ x, y, z, reach }: Solid) => length(minus([x, y, z], this.centre)) + reach;
    this.radius = Math.max(...this.solids.map(far)) + 0.02;
  }

  distance(x: number, y: number, z: number): number {
    let nearest = 1e9;
    const { melt, solids } = this;
    for (let index = 0; index < solids.length; index++) {
      const solid = solids[index]!;
      const dx = x - solid.x;
      const dy = y - solid.y;
      const dz = z - solid.z;
      const limit = nearest + melt + solid.reach;
      if (limit <= 0 || dx * dx + dy * dy + dz * dz > limit * limit) continue;
      const other = solid.distance(x, y, z);
      const gap = Math.abs(nearest - other);
      if (other < nearest) nearest = other;
      if (gap < melt) nearest -= ((melt - gap) * (melt - gap)) / (4 * melt);
    }
    return nearest;
  }

  /** The part that a point of the surface belongs to. */
  partAt([x, y, z]: Vec): Part {
    let found = this.solids[0]!;
    let nearest = Infinity;
    for (const solid of this.solids) {
      const other = solid.distance(x, y, z);
      if (other < nearest) [found, nearest] = [solid, other];
    }
    return found.part;
  }

  /** Where a ray enters and leaves the sphere around this body. */
  span(origin: Vec, direction: Vec): [enter: number, leave: number] | undefined {
    const to = minus(this.centre, origin);
    const along = dot(to, direction);
    const half = this.radius * this.radius - (dot(to, to) - along * along);
    if (half <= 0) return undefined;
    const reach = Math.sqrt(half);
    return along + reach < 0 ? undefined : [Math.max(0, along - reach), along + reach];
  }

  /** The distance at which a ray meets the surface. */
  hit(origin: Vec, direction: Vec, before = Infinity): number | undefined {
    const span = this.span(origin, direction);
    if (!span || span[0] > before) return undefined;
    let far = span[0];
    for (let step = 0; step < 70 && far < span[1]; step++) {
      const gap = this.distance(
        origin[0] + direction[0] * far,
        origin[1] + direction[1] * far,
        origin[2] + direction[2] * far,
      );
      if (gap < 0.0007 + far * 0.00006) return far < before ? far : undefined;
      far += gap * 0.9;
    }
    return undefined;
  }

  /** How much light passes this body towards `direction`: 0 is full shadow. */
  lightPast(origin: Vec, direction: Vec, softness: number): number {
    const span = this.span(origin, direction);
    if (!span) return 1;
    let light = 1;
    let far = Math.max(span[0], 0.03);
    for (let step = 0; step < 28 && far < span[1]; step++) {
      const gap = this.distance(
        origin[0] + direction[0] * far,
        origin[1] + direction[1] * far,
        origin[2] + direction[2] * far,
      );
      light = Math.min(light, (gap * softness) / far);
      if (light < 0.02) return 0;
      far += clamp(gap, 0.02, 0.4);
    }
    return clamp(light);
  }

  normal([x, y, z]: Vec): Vec {
    const e = 0.0015;
    const a = this.distance(x + e, y - e, z - e);
    const b = this.distance(x - e, y - e, z + e);
    const c = this.distance(x - e, y + e, z - e);
    const d = this.distance(x + e, y + e, z + e);
    return unit([a - b - c + d, -a - b + c + d, -a + b - c + d]);
  }
}
