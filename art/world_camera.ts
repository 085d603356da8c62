// The small renderer: looks at bodies before a backdrop, with light, shadow and a lens that blurs what is far.
import { Body } from './world_bodies';
import {
  type Vec,
  type Rgb,
  add,
  minus,
  times,
  dot,
  cross,
  unit,
  clamp,
  speckle,
  cloud,
} from './world_space';
import { execFileSync } from 'node:child_process';

/**
 * `direction` has to have length 1, since the dot products in lit and the steps of Body.lightPast
 * count on it. A light without `shadow` shines through bodies, which saves that walk.
 */
export interface Light {
  /** From the scene to the light. */
  direction: Vec;
  colour: Rgb;
  shadow?: boolean;
}

/** What a ray sees behind all bodies. */
export interface Behind {
  colour: Rgb;
  /**
   * Measured along the ray. Bodies beyond it are not seen, and it must be above zero because
   * photograph divides by it.
   */
  distance: number;
  /** Set where bodies throw shadows; the share of light that shadow takes away. */
  shaded?: number;
  /** Set where bodies are mirrored, 0 to 1. */
  mirror?: number;
}

export interface Scene {
  eye: Vec;
  target: Vec;
  /** Height of the view, in degrees. */
  angle: number;
  bodies: Body[];
  backdrop: (eye: Vec, direction: Vec) => Behind;
  lights: Light[];
  /** Light from above and from below. */
  sky: Rgb;
  ground: Rgb;
  /** Bodies within this distance of the focus are sharp; `lens` 0 keeps all sharp. */
  focus?: number;
  lens?: number;
  exposure?: number;
  /** Tint of the whole picture. */
  tint?: Rgb;
}

interface Sight {
  colour: Rgb;
  distance: number;
}

function lit(scene: Scene, body: Body, point: Vec, direction: Vec): Rgb {
  // partAt compares the parts without their melting, so the colour changes sharply at a seam while
  // the normal flows on smoothly.
  const part = body.partAt(point);
  const { frame, surface } = part;
  const local = minus(point, frame.origin);
  const [right, up, forward] = [dot(local, frame.right), dot(local, frame.up), dot(local, frame.forward)];
  const colour = surface.colour(right, up, forward);
  if (surface.glows) return colour;
  let normal = body.normal(point);
  if (surface.folds) {
    const crease = (shift: number) =>
      cloud(right * 13 + up * 5 + shift * 3, up * 11 - right * 7 + forward * 9 + shift, 5) - 0.5;
    normal = unit(add(normal, times([crease(0), crease(1.7) * 0.6, crease(3.1)], surface.folds)));
  }
  const shine = surface.shine ?? 0.05;
  const facing = clamp(-dot(normal, direction));
  // Looks 0.07 out along the normal. On an open surface the body is then about 0.07 away and this
  // is near 1; in a hollow it is nearer, and the light from above and below drops, but to no less
  // than a quarter.
  const open = clamp(body.distance(...add(point, times(normal, 0.07))) / 0.07, 0.25, 1);
  const sky = (0.5 + 0.5 * normal[1]) * open;
  const sum: [number, number, number] = [0, 0, 0];
  for (let channel = 0; channel < 3; channel++) {
    sum[channel] = colour[channel]! * (scene.sky[channel]! * sky + scene.ground[channel]! * (1 - sky) * open);
  }
  for (const light of scene.lights) {
    const fall = dot(normal, light.direction);
    if (fall <= 0) continue;
    let seen = 1;
    if (light.shadow) {
      // Starting on the surface itself would find a gap of nearly zero and put the point in its
      // own shadow.
      const from = add(point, times(normal, 0.012));
      for (const other of scene.bodies) seen *= seen > 0 ? other.lightPast(from, light.direction, 14) : 1;
    }
    // `direction` runs from the eye into the scene, so subtracting it gives the line halfway
    // between light and eye. Shine 0.05 makes an exponent of 11.5 and a faint, wide gleam; shine 1
    // makes 78 and a narrow, bright one.
    const half = unit(minus(light.direction, direction));
    const gleam = clamp(dot(normal, half)) ** (8 + shine * 70) * shine * 0.9;
    for (let channel = 0; channel < 3; channel++) {
      sum[channel]! += light.colour[channel]! * seen * (colour[channel]! * fall + gleam);
    }
  }
  // Grows towards the outline: nothing where the surface faces the eye, up to 0.35 where it is
  // seen edge on.
  const rim = (1 - facing) ** 3 * 0.35 * open;
  return [
    sum[0] + rim * scene.sky[0] * (0.3 + colour[0]),
    sum[1] + rim * scene.sky[1] * (0.3 + colour[1]),
    sum[2] + rim * scene.sky[2] * (0.3 + colour[2]),
  ];
}

function firstBody(scene: Scene, eye: Vec, direction: Vec, before: number): Sight | undefined {
  let nearest = before;
  let found: Body | undefined;
  for (const body of scene.bodies) {
    // The nearest hit so far becomes the limit for the next body, so farther ones drop out early
    // and the costly lit runs once, for the winner.
    const distance = body.hit(eye, direction, nearest);
    if (distance !== undefined) [nearest, found] = [distance, body];
  }
  return (
    found && { colour: lit(scene, found, add(eye, times(direction, nearest)), direction), distance: nearest }
  );
}

/** The backdrop with the shadows and mirror images of the bodies before it. */
function inFront(scene: Scene, seen: Behind, eye: Vec, direction: Vec): Sight {
  let colour = seen.colour;
  if (seen.shaded || seen.mirror) {
    const point = add(eye, times(direction, seen.distance));
    if (seen.shaded) {
      const shadows = scene.lights.filter((light) => light.shadow);
      let light = 1;
      for (const { direction: towards } of shadows) {
        let seenLight = 1;
        for (const body of scene.bodies) seenLight *= seenLight > 0 ? body.lightPast(point, towards, 9) : 1;
        // Each shadow light takes an equal part of `shaded`. With 0.6 and two such lights, one of
        // them fully blocked leaves 1 - 0.6 / 2 = 0.7.
        light -= ((1 - seenLight) * seen.shaded) / shadows.length;
      }
      // Where a body touches the ground, hardly any light comes in.
      for (const body of scene.bodies) {
        const across = Math.hypot(point[0] - body.centre[0], point[2] - body.centre[2]);
        if (across < body.radius) light *= 1 - 0.45 * clamp(1 - body.distance(...point) / 0.22) ** 2;
      }
      colour = times(colour, light);
    }
    if (seen.mirror) {
      // Turning the ray's height round mirrors it in a level floor. The start is raised a little
      // to get clear of the floor point itself.
      const image = firstBody(
        scene,
        add(point, [0, 0.002, 0]),
        [direction[0], -direction[1], direction[2]],
        6,
      );
      if (image) {
        // The image fades out with distance and is gone at 3: a mirror of 0.4 and a body 1.5 away
        // give a share of 0.2.
        const share = seen.mirror * clamp(1 - image.distance / 3);
        colour = add(times(colour, 1 - share), times(image.colour, share));
      }
    }
  }
  return { colour, distance: seen.distance };
}

/** Blurs each pixel by how far it lies from the focus; sharp pixels don't bleed into the blur. */
function throughLens(scene: Scene, picture: Float32Array, width: number, height: number): Float32Array {
  const { lens = 0, focus = 10 } = scene;
  if (lens === 0) return picture;
  const blurred = new Float32Array(picture.length);
  const radii = new Float32Array(width * height);
  for (let pixel = 0; pixel < radii.length; pixel++) {
    const distance = picture[pixel * 4 + 3]!;
    // Blur follows the difference of the reciprocals, less a margin that stays sharp. With focus 8
    // the margin is 0.015, so what lies from about 7.1 to 9.1 is sharp.
    const off = Math.max(0, Math.abs(1 / focus - 1 / distance) - 0.12 / focus);
    radii[pixel] = Math.min(height / 26, off * lens * height);
  }
  const taps = 96;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const at = y * width + x;
      const sum = [0, 0, 0];
      let weight = 0;
      const reach = Math.max(radii[at]!, 0.01);
      const jitter = speckle(x, y, 12) * 0.7;
      for (let tap = 0; tap < taps; tap++) {
        // The root spreads the taps evenly over the disc; without it they would crowd in the
        // middle.
        const far = Math.sqrt((tap + 0.5) / taps) * reach;
        const turn = tap * 2.39996 + jitter;
        const sx = Math.round(clamp(x + far * Math.cos(turn), 0, width - 1));
        const sy = Math.round(clamp(y + far * Math.sin(turn), 0, height - 1));
        const from = sy * width + sx;
        // A neighbour counts as far as its own blur reaches here: with radius 4.5 and 5 away it
        // gives 0.5, a sharp one next to nothing. The tiny least share keeps the weight above
        // zero.
        const share = clamp(radii[from]! + 1 - far, 0.0001, 1);
        for (let channel = 0; channel < 3; channel++) sum[channel]! += picture[from * 4 + channel]! * share;
        weight += share;
      }
      // Colours alone are written. The distance in the fourth channel is not carried on, so no
      // later step may ask for it.
      for (let channel = 0; channel < 3; channel++) blurred[at * 4 + channel] = sum[channel]! / weight;
    }
  }
  return blurred;
}

/** Bright places shed light around them. */
function glare(picture: Float32Array, width: number, height: number): Float32Array {
  const step = 4;
  const [columns, rows] = [Math.ceil(width / step), Math.ceil(height / step)];
  let small = new Float32Array(columns * rows * 3);
  for (let y = 0; y < rows * step; y++) {
    for (let x = 0; x < columns * step; x++) {
      const from = (Math.min(y, height - 1) * width + Math.min(x, width - 1)) * 4;
      const to = (Math.floor(y / step) * columns + Math.floor(x / step)) * 3;
      for (let channel = 0; channel < 3; channel++) {
        // Light up to 1.15 gives no glare, and the cap of 6 stops one extreme pixel from flooding
        // its surroundings. A channel at 3.15 adds 2 / 16 = 0.125 to its cell.
        small[to + channel]! += Math.min(6, Math.max(0, picture[from + channel]! - 1.15)) / step ** 2;
      }
    }
  }
  const reach = Math.round(rows / 9);
  // Across, down, and both again: the second round softens the hard-edged box that the first
  // leaves. Each pass fills a new array because it still reads the old neighbours.
  for (let pass = 0; pass < 4; pass++) {
    const spread = new Float32Array(small.length);
    const [dx, dy] = pass % 2 === 0 ? [1, 0] : [0, 1];
    for (let y = 0; y < rows; y++) {
      for (let x = 0; x < columns; x++) {
        for (let shift = -reach; shift <= reach; shift++) {
          const sx = clamp(x + shift * dx!, 0, columns - 1);
          const sy = clamp(y + shift * dy!, 0, rows - 1);
          for (let channel = 0; channel < 3; channel++) {
            spread[(y * columns + x) * 3 + channel]! +=
              small[(sy * columns + sx) * 3 + channel]! / (2 * reach + 1);
          }
        }
      }
    }
    small = spread;
  }
  const out = new Float32Array(picture.length);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const gx = Math.min(columns - 1.001, x / step);
      const gy = Math.min(rows - 1.001, y / step);
      const [cx, cy] = [Math.floor(gx), Math.floor(gy)];
      for (let channel = 0; channel < 3; channel++) {
        const spot = (column: number, row: number) =>
          small[(Math.min(row, rows - 1) * columns + Math.min(column, columns - 1)) * 3 + channel]!;
        const top = spot(cx, cy) * (1 - gx + cx) + spot(cx + 1, cy) * (gx - cx);
        const bottom = spot(cx, cy + 1) * (1 - gx + cx) + spot(cx + 1, cy + 1) * (gx - cx);
        const at = (y * width + x) * 4 + channel;
        out[at] = picture[at]! + (top * (1 - gy + cy) + bottom * (gy - cy)) * 0.9;
      }
    }
  }
  return out;
}

/** Takes the picture. The answer is a JPEG. */
export function photograph(scene: Scene, width: number, height: number, quality = 76): Buffer {
  const look = unit(minus(scene.target, scene.eye));
  // The eye must not look straight up or down: `look` would be parallel to [0, 1, 0] and the cross
  // product zero.
  const right = unit(cross([0, 1, 0], look));
  const up = cross(look, right);
  // Height of the view at distance 1: dividing by 360 halves the angle on its way to radians, so
  // 90 degrees give 2. rayAt divides x by the height as well, which keeps pixels square.
  const zoom = Math.tan((scene.angle * Math.PI) / 360) * 2;
  const rayAt = (x: number, y: number): Vec =>
    unit(
      add(
        look,
        add(times(right, ((x - width / 2) / height) * zoom), times(up, ((height / 2 - y) / height) * zoom)),
      ),
    );
  const see = (x: number, y: number): Sight => {
    const direction = rayAt(x, y);
    const back = scene.backdrop(scene.eye, direction);
    return (
      firstBody(scene, scene.eye, direction, back.distance) ?? inFront(scene, back, scene.eye, direction)
    );
  };
  // One look a pixel, and more where it differs from its neighbours.
  const first = Array.from({ length: width * height }, (_, at) =>
    see((at % width) + 0.5, Math.floor(at / width) + 0.5),
  );
  // The limits grow with the value: at distance 10, a step of more than 0.4 counts as an edge.
  // Neighbours above the first row or below the last are undefined and don't count.
  const differs = (a: Sight, b: Sight | undefined) =>
    b !== undefined &&
    (Math.abs(a.distance - b.distance) > a.distance * 0.04 ||
      a.colour.some((light, channel) => Math.abs(light - b.colour[channel]!) > 0.04 + light * 0.12));
  let picture: Float32Array = new Float32Array(width * height * 4);
  first.forEach((middle, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    const neighbours = [first[at - 1], first[at + 1], first[at - width], first[at + width]];
    const looks = neighbours.some((other) => differs(middle, other))
      ? [middle, see(x + 0.2, y + 0.3), see(x + 0.7, y + 0.2), see(x + 0.8, y + 0.7), see(x + 0.3, y + 0.8)]
      : [middle];
    // Averages nearness instead of distance, as the lens works with reciprocals. Looks at 2 and 10
    // average to 0.3, so 3.3, and a very far backdrop can't drag an edge pixel away with it.
    let nearness = 0;
    for (const { colour, distance } of looks) {
      for (let channel = 0; channel < 3; channel++) {
        picture[at * 4 + channel]! += Math.min(12, colour[channel]!) / looks.length;
      }
      nearness += 1 / distance / looks.length;
    }
    picture[at * 4 + 3] = 1 / nearness;
  });
  // The lens comes first because it needs the distances; glare then spreads from lights that are
  // already blurred.
  picture = glare(throughLens(scene, picture, width, height), width, height);
  const pixels = Buffer.alloc(width * height * 3);
  const tint = scene.tint ?? [1, 1, 1];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const edge = ((x / width - 0.5) ** 2 + (y / height - 0.5) ** 2) * 0.55;
      const grain = (speckle(x, y, 3) - 0.5) * 0.012;
      for (let channel = 0; channel < 3; channel++) {
        const light =
          picture[(y * width + x) * 4 + channel]! * (scene.exposure ?? 1) * tint[channel]! * (1 - edge);
        // The film's curve: soft in the highlights, a little deeper in the shadows.
        const film = (light * (2.51 * light + 0.03)) / (light * (2.43 * light + 0.59) + 0.14);
        // The inner clamp keeps the power between 0 and 1. The outer one is needed after the
        // grain, since a Buffer byte wraps round instead of stopping at 255.
        pixels[(y * width + x) * 3 + channel] = clamp(clamp(film) ** (1 / 2.2) + grain) * 255;
      }
    }
  }
  // Raw bytes carry no header, so size and depth have to be told before `rgb:-` reads them from
  // standard input.
  const args = ['-size', `${width}x${height}`, '-depth', '8', 'rgb:-', '-strip', '-interlace', 'JPEG'];
  // Needs ImageMagick's `convert` on the machine. The call blocks until the picture is done, and
  // throws if the command fails or its answer outgrows `maxBuffer`.
  return execFileSync('convert', [...args, '-quality', String(quality), 'jpg:-'], {
    input: pixels,
    maxBuffer: 64 << 20,
  });
}
