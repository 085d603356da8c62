// A small vocabulary to write vector animations in the common open JSON format, and their zipped files.
import { crc32, deflateRawSync } from 'node:zlib';

type Keyframe = [frame: number, value: number | number[]];
/** A fixed value, or one that changes over the frames. */
type Value = number | number[] | { at: Keyframe[]; even: boolean };

/** Moves from value to value, each time starting and ending gently. */
export const eased = (...at: Keyframe[]): Value => ({ at, even: false });
/** Moves from value to value at a steady pace. */
export const steady = (...at: Keyframe[]): Value => ({ at, even: true });

function property(value: Value) {
  if (typeof value === 'number' || Array.isArray(value)) return { a: 0, k: value };
  const ease = value.even ? [0.33, 0.33, 0.67, 0.67] : [0.4, 0, 0.6, 1];
  const k = value.at.map(([t, to]) => {
    const s = Array.isArray(to) ? to : [to];
    const handle = (x?: number, y?: number) => ({ x: s.map(() => x), y: s.map(() => y) });
    return { t, s, o: handle(ease[0], ease[1]), i: handle(ease[2], ease[3]) };
  });
  return { a: 1, k };
}

const channels = (hex: string) => [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16) / 255);

interface Placing {
  position?: Value;
  anchor?: number[];
  /** In per cent. */
  scale?: Value;
  /** In degrees. */
  turn?: Value;
  /** In per cent. */
  opacity?: Value;
}

const placed = ({
  position = [0, 0],
  anchor = [0, 0],
  scale = [100, 100],
  turn = 0,
  opacity = 100,
}: Placing) => ({
  p: property(position),
  a: property(anchor),
  s: property(scale),
  r: property(turn),
  o: property(opacity),
});

type Shape = Record<string, unknown>;

export const circle = (x: number, y: number, size: number): Shape => ({
  ty: 'el',
  p: property([x, y]),
  s: property([size, size]),
});

/** `x`, `y` is the middle. */
export const box = (x: number, y: number, width: number, height: number, radius: number): Shape => ({
  ty: 'rc',
  p: property([x, y]),
  s: property([width, height]),
  r: property(radius),
});

/** One outline in SVG's notation, of absolute M, L, C and Z. */
export function outline(d: string): Shape {
  const v: number[][] = [];
  const i: number[][] = [];
  const o: number[][] = [];
  const add = (x: number, y: number) => {
    v.push([x, y]);
    i.push([0, 0]);
    o.push([0, 0]);
  };
  for (const [, command, text] of d.matchAll(/([MLCZ])([^MLCZ]*)/g)) {
    const numbers = (text!.match(/-?[\d.]+/g) ?? []).map(Number);
    const size = command === 'C' ? 6 : 2;
    for (let at = 0; at + size <= numbers.length; at += size) {
      const [a, b, c, e, x, y] = numbers.slice(at, at + size) as [
        number,
        number,
        number,
        number,
        number,
        number,
      ];
      if (command !== 'C') {
        add(a, b);
        continue;
      }
      const from = v.at(-1)!;
      o[o.length - 1] = [a - from[0]!, b - from[1]!];
      add(x, y);
      i[i.length - 1] = [c - x, e - y];
    }
  }
  return { ty: 'sh', ks: { a: 0, k: { v, i, o, c: d.trimEnd().endsWith('Z') } } };
}

export const fill = (hex: string): Shape => ({
  ty: 'fl',
  c: property([...channels(hex), 1]),
  o: property(100),
  r: 1,
});

export const gradient = (from: string, to: string, start: number[], end: number[]): Shape => ({
  ty: 'gf',
  t: 1,
  o: property(100),
  r: 1,
  s: property(start),
  e: property(end),
  g: { p: 2, k: property([0, ...channels(from), 1, ...channels(to)]) },
});

export const stroke = (hex: string, width: number, opacity: Value = 100): Shape => ({
  ty: 'st',
  c: property([...channels(hex), 1]),
  o: property(opacity),
  w: property(width),
  lc: 2,
  lj: 2,
});

/** Shows only a part of the outlines before it, in per cent. */
export const part = (start: Value, end: Value): Shape => ({
  ty: 'tm',
  s: property(start),
  e: property(end),
  o: property(0),
  m: 1,
});

/** Shapes that belong together; the first lies on top. */
export const group = (shapes: Shape[], placing: Placing = {}): Shape => ({
  ty: 'gr',
  it: [...shapes, { ty: 'tr', ...placed(placing) }],
});

interface Layer extends Placing {
  shapes: Shape[];
}

/** The first layer lies on top. */
export function animation(size: { width: number; height: number }, frames: number, layers: Layer[]) {
  const shared = { ddd: 0, ty: 4, sr: 1, ao: 0, ip: 0, op: frames, st: 0, bm: 0 };
  return {
    v: '5.7.4',
    fr: 30,
    ip: 0,
    op: frames,
    w: size.width,
    h: size.height,
    ddd: 0,
    assets: [],
    layers: layers.map((layer, index) => ({
      ...shared,
      ind: index + 1,
      ks: placed(layer),
      shapes: layer.shapes,
    })),
  };
}

/** A zip archive that holds one file. */
export function zipped(name: string, content: Buffer): Buffer {
  const packed = deflateRawSync(content, { level: 9 });
  const fileName = Buffer.from(name);
  const common = Buffer.alloc(26);
  common.writeUInt16LE(20, 0);
  common.writeUInt16LE(8, 4);
  common.writeUInt16LE(0x21, 8);
  common.writeUInt32LE(crc32(content), 10);
  common.writeUInt32LE(packed.length, 14);
  common.writeUInt32LE(content.length, 18);
  common.writeUInt16LE(fileName.length, 22);
  const local = Buffer.concat([Buffer.from('PK\x03\x04', 'latin1'), common, fileName, packed]);
  const entry = Buffer.concat([
    Buffer.from('PK\x01\x02\x14\x00', 'latin1'),
    common,
    Buffer.alloc(14),
    fileName,
  ]);
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06', 'latin1');
  end.writeUInt16LE(1, 8);
  end.writeUInt16LE(1, 10);
  end.writeUInt32LE(entry.length, 12);
  end.writeUInt32LE(local.length, 16);
  return Buffer.concat([local, entry, end]);
}
