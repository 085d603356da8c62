// Writes PNG files as small as they get without losing a pixel.
import { crc32, deflateSync } from 'node:zlib';

/** `pixels` are red, green, blue and opacity, row by row. */
export function encodePng(width: number, height: number, pixels: Uint8Array): Buffer {
  // A palette is tried first, as one index of at most a byte then replaces four bytes per pixel.
  // null means more than 256 colours.
  const indexed = paletteOf(pixels);
  if (indexed) {
    const { indices, colours } = indexed;
    // PNG allows palette indices of 1, 2, 4 or 8 bits, so 3 colours take 2 bits and 17 take 8.
    const bits = colours.length <= 2 ? 1 : colours.length <= 4 ? 2 : colours.length <= 16 ? 4 : 8;
    return file(width, height, bits, 3, smallest(packed(indices, width, height, bits), height, 1), colours);
  }
  // Opacity is every fourth byte. If all of them are 255 they are dropped, and kind 2 (RGB)
  // replaces kind 6 (RGBA), with a step of 3 instead of 4.
  const opaque = pixels.every((value, i) => i % 4 !== 3 || value === 255);
  const data = opaque ? pixels.filter((_, i) => i % 4 !== 3) : pixels;
  return file(width, height, 8, opaque ? 2 : 6, smallest(data, height, opaque ? 3 : 4));
}

function paletteOf(pixels: Uint8Array): { indices: Uint8Array; colours: number[] } | null {
  // The offset and length matter because pixels may be a view into a larger buffer.
  const words = new DataView(pixels.buffer, pixels.byteOffset, pixels.byteLength);
  const known = new Map<number, number>();
  const indices = new Uint8Array(pixels.length / 4);
  for (let i = 0; i < indices.length; i++) {
    // getUint32 reads the high byte first, so a colour becomes 0xRRGGBBAA; file() takes it apart
    // in that order.
    const colour = words.getUint32(i * 4);
    let index = known.get(colour);
    if (index === undefined) {
      if (known.size === 256) return null;
      // The size is read before the entry is added, so the first colour gets 0. A Map keeps the
      // order of insertion, so each index matches its place in the returned list.
      known.set(colour, (index = known.size));
    }
    indices[i] = index;
  }
  return { indices, colours: [...known.keys()] };
}

function packed(indices: Uint8Array, width: number, height: number, bits: number): Uint8Array {
  if (bits === 8) return indices;
  // Each row starts on a new byte: 5 pixels of 2 bits need 10 bits and take 2 bytes.
  const rowLength = Math.ceil((width * bits) / 8);
  const rows = new Uint8Array(rowLength * height);
  indices.forEach((index, i) => {
    const bit = (i % width) * bits;
    // The leftmost pixel goes into the highest bits. With 2 bits, the second pixel of a row is
    // shifted by 8 - 2 - 2 = 4.
    rows[Math.floor(i / width) * rowLength + (bit >> 3)]! |= index << (8 - bits - (bit & 7));
  });
  return rows;
}

/** Each row may be stored as its difference from its neighbours; the best of five ways is kept. */
function smallest(data: Uint8Array, height: number, step: number): Buffer {
  const length = data.length / height;
  // Neighbours are read from the unfiltered data, since a decoder has restored those bytes by the
  // time it needs them. Outside the picture they count as 0.
  const filtered = (kind: number, y: number): Uint8Array => {
    const row = new Uint8Array(length + 1);
    row[0] = kind;
    for (let x = 0; x < length; x++) {
      const at = y * length + x;
      const left = x >= step ? data[at - step]! : 0;
      const up = y > 0 ? data[at - length]! : 0;
      const corner = x >= step && y > 0 ? data[at - length - step]! : 0;
      const guess = [0, left, up, (left + up) >> 1, kind === 4 ? paeth(left, up, corner) : 0][kind]!;
      // The byte array wraps the difference modulo 256, so 3 - 5 is stored as 254 and a decoder's
      // addition gives 3 again.
      row[x + 1] = data[at]! - guess;
    }
    return row;
  };
  const rows = Array.from({ length: height }, (_, y) => y);
  const plain = rows.map((y) => filtered(0, y));
  const adaptive = rows.map((y) =>
    [0, 1, 2, 3, 4]
      .map((kind) => filtered(kind, y))
      .reduce((best, row) => (weight(row) < weight(best) ? row : best)),
  );
  // The row-by-row choice is only an estimate, so all three candidates are compressed and the
  // shortest wins.
  return [plain, rows.map((y) => filtered(2, y)), adaptive]
    .map((candidate) => deflateSync(Buffer.concat(candidate), { level: 9, memLevel: 9 }))
    .reduce((best, next) => (next.length < best.length ? next : best));
}

/**
 * Bytes count by their distance from 0 in either direction: 254 stands for -2 and adds 2.
 */
const weight = (row: Uint8Array) => row.reduce((sum, value) => sum + Math.min(value, 256 - value), 0);

/**
 * The neighbour nearest to left + up - corner is chosen. Left 10, up 20 and corner 10 give
 * distances 10, 0 and 10, so up. Ties must go to left, then up, because decoders do the same.
 */
function paeth(left: number, up: number, corner: number): number {
  const [a, b, c] = [Math.abs(up - corner), Math.abs(left - corner), Math.abs(left + up - 2 * corner)];
  return a <= b && a <= c ? left : b <= c ? up : corner;
}

function file(
  width: number,
  height: number,
  bits: number,
  kind: number,
  data: Buffer,
  colours?: number[],
): Buffer {
  // The last three bytes stay 0, which means the standard compression and filtering and no
  // interlacing.
  const head = Buffer.alloc(13);
  head.writeUInt32BE(width, 0);
  head.writeUInt32BE(height, 4);
  head.set([bits, kind], 8);
  // The order is fixed by PNG: palette, then its opacities, then the data.
  const chunks = [chunk('IHDR', head)];
  if (colours) {
    chunks.push(
      chunk('PLTE', Buffer.from(colours.flatMap((c) => [c >>> 24, (c >>> 16) & 255, (c >>> 8) & 255]))),
    );
    chunks.push(chunk('tRNS', Buffer.from(colours.map((c) => c & 255))));
  }
  const signature = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
  return Buffer.concat([signature, ...chunks, chunk('IDAT', data), chunk('IEND', Buffer.alloc(0))]);
}

function chunk(name: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), data]);
  const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  // The checksum covers name and data but not the length, and the length counts the data alone.
  sum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, sum]);
}
