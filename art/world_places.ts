// Where the covers play: stadium, sports hall, studio and arena, seen behind the people.
import { type Behind } from './world_camera';
import {
  type Vec,
  type Rgb,
  add,
  times,
  between,
  clamp,
  smooth,
  paint,
  speckle,
  cloud,
  near,
} from './world_space';

/**
 * Answers one line of sight: what colour lies behind the people and how far away. Distances count
 * in lengths of direction, so it should be a unit vector.
 */
export type Backdrop = (eye: Vec, direction: Vec) => Behind;

/**
 * chance runs from 0 to 1. The factor just below 1 keeps a chance of exactly 1 inside the list:
 * three items give 2.9997 and so index 2. The list must not be empty.
 */
const pick = <T>(items: readonly T[], chance: number): T =>
  items[Math.floor(chance * items.length * 0.9999)]!;

/** A strip of the stands' cross-section, from the field outwards. */
interface Strip {
  from: [out: number, up: number];
  to: [out: number, up: number];
  /**
   * along runs beside the field, across is measured up the strip from its lower end, and distance
   * is how far the eye is.
   */
  colour: (along: number, across: number, distance: number) => Rgb;
}

function crowd(
  colours: Rgb[],
  light: number,
  filled = 0.95,
  seat: Rgb = [0.05, 0.07, 0.14],
): Strip['colour'] {
  const skins = ['#E7B48E', '#D39A72', '#A06B48'].map(paint);
  return (along, across, distance) => {
    // Seats are cells 0.52 wide and 0.85 deep. At along 1.3 and across 2 the point is in column 2,
    // row 2, at the middle of its width and about a third up. speckle is fed the cell numbers, so
    // a seat keeps the same person from every point of view.
    const column = Math.floor(along / 0.52);
    const row = Math.floor(across / 0.85);
    const inColumn = along / 0.52 - column - 0.5;
    const inRow = across / 0.85 - row;
    const shade = light * (0.55 + 0.45 * cloud(along / 9, across / 4, 8));
    // An aisle 0.8 wide every 17. Adding 400 keeps the remainder positive, as % follows the sign
    // of its left side.
    if (Math.abs(((along + 400) % 17) - 8.5) > 8.1) return times([0.3, 0.3, 0.32], shade * 0.6);
    const chance = speckle(column, row, 1);
    if (chance > filled) return times(seat, shade * 0.35);
    const shirt = pick(colours, speckle(column, row, 2));
    const x = inColumn + (speckle(column, row, 6) - 0.5) * 0.22;
    const y = inRow - speckle(column, row, 7) * 0.12;
    // About a fifth raise their arms: two thin bars that spread with height, 0.33 from the middle
    // at y 0.5 and 0.39 at 0.8.
    const cheering =
      speckle(column, row, 9) < 0.22 && y < 0.8 && Math.abs(Math.abs(x) - 0.33 - (y - 0.5) * 0.2) < 0.06;
    let person: Rgb = times(seat, 0.12);
    // The first match wins: head, with hair above 0.73, then raised arms, then shoulders. Head and
    // arms share chance, so both get the same skin.
    if (Math.hypot(x / 0.21, (y - 0.62) / 0.25) < 1)
      person = y > 0.73 ? [0.025, 0.02, 0.02] : pick(skins, chance);
    else if (cheering) person = pick(skins, chance);
    else if (y < 0.46 && Math.abs(x) < 0.47 * Math.sqrt(Math.max(0, 1 - (y / 0.47) ** 4))) person = shirt;
    // Between 30 and 80 away the figures blend towards a dimmed shirt colour, up to three
    // quarters, because details smaller than a pixel would turn into noise.
    const far = smooth(30, 80, distance) * 0.75;
    return times(between(person, times(shirt, 0.62), far), shade * (0.75 + 0.45 * speckle(column, row, 5)));
  };
}

/** Lit boards beside the field: coloured panels with bare shapes instead of words. */
function boards(colours: Rgb[], light: number, panel = 9): Strip['colour'] {
  return (along, across) => {
    // Panel number and place within it. For along 4 and panels of 9, 904 / 9 gives panel 100 at
    // 0.44, about half a unit left of its middle. The 900 keeps the count positive.
    const at = Math.floor((along + 900) / panel);
    const inside = (along + 900) / panel - at;
    const [ground, mark] = [pick(colours, speckle(at, 3)), pick(colours, speckle(at, 9))];
    const up = across - 0.48;
    const form = Math.floor(speckle(at, 5) * 4);
    const x = (inside - 0.5) * panel;
    // Four marks, of which form picks one: slanted bars, a dot with a dash, a broken line and two
    // blocks.
    const marked = [
      Math.abs(x + up * 0.8) % 1.6 < 0.5 && Math.abs(x) < 3.2,
      Math.hypot(x + 2, up) < 0.3 || (Math.abs(up) < 0.1 && x > -1.2 && x < 2.6),
      Math.abs(up) < 0.16 && Math.abs(x) < 2.8 && Math.floor(x * 2.6 + 40) % 4 !== 0,
      Math.abs(Math.abs(x) - 1.5) < 0.7 && Math.abs(up) < 0.22,
    ][form];
    // A panel whose two draws agree stays in one flat colour; others shade up to halfway from
    // ground to mark.
    return times(marked ? [1, 1, 1] : ground === mark ? ground : between(ground, mark, inside * 0.5), light);
  };
}

interface Bowl {
  /** Half length and half width of the field. */
  half: [number, number];
  /**
   * Their order doesn't matter, because the nearest hit wins.
   */
  strips: Strip[];
  /** The ground, up to where the stands begin. */
  floor: (x: number, z: number, distance: number) => Rgb;
  above: (direction: Vec) => Rgb;
  /**
   * This and shaded are handed on only where the line of sight meets the floor.
   */
  mirror?: number;
  shaded?: number;
}

/** Stands on all four sides of a field. */
function bowl({ half, strips, floor, above, mirror, shaded = 0.62 }: Bowl): Backdrop {
  return (eye, direction) => {
    let distance = Infinity;
    // Holds a function so that only the nearest strip is painted in the end, not each one that was
    // hit on the way.
    let colour: (() => Rgb) | undefined;
    for (const [axis, sign] of [
      [2, 1],
      [2, -1],
      [0, 1],
      [0, -1],
    ] as const) {
      const speed = direction[axis] * sign;
      // Sides the ray moves away from are skipped. That lets the overview camera stand at z -52,
      // within the near stand, and still see the field.
      if (speed <= 1e-6) continue;
      const other = axis === 2 ? 0 : 2;
      // How far the eye is beyond this edge of the field, negative inside: an eye at z -9 facing
      // the far side gives -9 - 34 = -43.
      const start = eye[axis] * sign - half[axis === 2 ? 1 : 0];
      for (const strip of strips) {
        const [outwards, upwards] = [strip.to[0] - strip.from[0], strip.to[1] - strip.from[1]];
        const turned = speed * upwards - direction[1] * outwards;
        if (Math.abs(turned) < 1e-9) continue;
        // Crosses the ray with the strip in the flat section of out and up. From -43 at height
        // 1.5, a level ray meets boards standing at 4.5 after 47.5, but at across 1.5, above their
        // 0.95, so it passes over them.
        const far = ((strip.from[0] - start) * upwards - (strip.from[1] - eye[1]) * outwards) / turned;
        if (far <= 0.05 || far >= distance) continue;
        const size = Math.hypot(outwards, upwards);
        const across =
          ((start + speed * far - strip.from[0]) * outwards +
            (eye[1] + direction[1] * far - strip.from[1]) * upwards) /
          size;
        if (across < 0 || across > size) continue;
        const along = eye[other] + direction[other] * far;
        // Cuts the corners on the diagonal: at 10 beyond the field a long side ends 10 beyond the
        // goal line, where the end stand takes over.
        if (Math.abs(along) - half[other === 0 ? 0 : 1] > start + speed * far) continue;
        distance = far;
        // Shifts each side by another amount, 119, 5, 57 and -57, so the four stands don't repeat
        // the same people and panels.
        colour = () => strip.colour(along + axis * 31 + sign * 57, across, far);
      }
    }
    // The floor lies at height 0 and the eye must be above it. It is seen only where no strip
    // comes first.
    const down = direction[1] < 0 ? -eye[1] / direction[1] : Infinity;
    if (down < distance) {
      const [x, z] = [eye[0] + direction[0] * down, eye[2] + direction[2] * down];
      return { colour: floor(x, z, down), distance: down, shaded, mirror };
    }
    // The sky gets a finite distance of 400, so withNet can still compare against it.
    return colour ? { colour: colour(), distance } : { colour: above(direction), distance: 400 };
  };
}

function pitchLines(x: number, z: number, blur: number): number {
  // Folding both axes lets one quarter of the field describe all four.
  const [side, across] = [Math.abs(x), Math.abs(z)];
  // The extra 0.06 is half a line's width, so lines that meet close their corners.
  const within = (limit: number, value: number) => (value <= limit + 0.06 ? 1 : 0);
  const box = (depth: number, width: number) =>
    Math.max(
      near(side, 52.5 - depth, 0.06, blur) * within(width, across),
      near(across, width, 0.06, blur) * (side > 52.5 - depth && side < 52.5 ? 1 : 0),
    );
  const spot = Math.hypot(side - 41.5, z);
  return Math.max(
    near(side, 52.5, 0.06, blur) * within(34, across),
    near(across, 34, 0.06, blur) * within(52.5, side),
    near(x, 0, 0.06, blur) * within(34, across),
    near(Math.hypot(x, z), 9.15, 0.06, blur),
    1 - smooth(0.15, 0.15 + blur, Math.min(spot, Math.hypot(x, z))),
    box(16.5, 20.16),
    box(5.5, 9.16),
    side < 36 ? near(spot, 9.15, 0.06, blur) : 0,
  );
}

export type Hour = 'night' | 'day' | 'dusk' | 'rain';

const skies: Record<Hour, [low: string, high: string]> = {
  night: ['#1B2A4A', '#050914'],
  day: ['#CFE6F7', '#3D86CC'],
  dusk: ['#FFB27A', '#3A3E78'],
  rain: ['#7E8A97', '#4A5563'],
};

interface StadiumLooks {
  hour: Hour;
  /** Colours that the crowd wears. */
  fans: string[];
  /** Colours of the boards. */
  boards: string[];
  /** How the grass is mown. */
  mown?: 'bands' | 'checks' | 'rings';
}

export function stadium({ hour, fans, boards: panels, mown = 'bands' }: StadiumLooks): Backdrop {
  const [low, high] = skies[hour].map(paint) as [Rgb, Rgb];
  const bright = hour === 'night' ? 0.42 : hour === 'rain' ? 0.5 : 0.85;
  // The fans go in twice, so they outweigh the three neutral shirts. The list needs at least one
  // colour, since its first also paints the seats and the wall between the tiers.
  const shirts = [...fans, ...fans, '#E9E9EC', '#23262E', '#5B6270'].map(paint);
  const people = crowd(shirts, bright, 0.96, paint(fans[0]!));
  // Lamps 4.4 long in every 7, lit at all hours but day. Values far above 1 make them brighter
  // than any painted surface.
  const lamps: Strip['colour'] = (along, across) =>
    hour !== 'day' && Math.abs(((along + 700) % 7) - 3.5) < 2.2 && across > 0.3 && across < 1.3
      ? [9, 9, 9.6]
      : [0.06, 0.07, 0.09];
  const dry: Rgb = hour === 'rain' ? [0.06, 0.14, 0.05] : [0.095, 0.205, 0.05];
  // Read as a section going outwards: boards, lower tier, wall, upper tier, then the roof's front
  // edge with its lamps, the roof and the back wall.
  return bowl({
    half: [52.5, 34],
    strips: [
      { from: [4.5, 0], to: [4.5, 0.95], colour: boards(panels.map(paint), hour === 'day' ? 0.75 : 0.95) },
      { from: [6.5, 1.2], to: [26, 12], colour: people },
      {
        from: [26, 12],
        to: [26, 14],
        colour: (along) => (Math.floor(along / 14) % 2 ? times(paint(fans[0]!), 0.8) : [0.1, 0.12, 0.2]),
      },
      { from: [26, 14], to: [46, 29], colour: people },
      { from: [24, 31], to: [24, 32.6], colour: lamps },
      { from: [24, 31], to: [48, 34], colour: () => times(low, 0.09) },
      { from: [46, 29], to: [46, 34], colour: () => times(low, 0.25) },
    ],
    above: ([x, y, z]) => {
      // The high colour is reached at y of about 0.53. Dividing by y below spreads the clouds on a
      // flat layer, so they crowd together near the horizon, and 0.15 keeps the divisor off zero
      // there.
      const sky = between(low, high, clamp(y * 1.9));
      const puff =
        hour === 'night' ? 0 : smooth(0.5, 0.85, cloud(x / (y + 0.15) + 4, z / (y + 0.15), 2)) * 0.5;
      return between(sky, [0.95, 0.95, 0.97], puff);
    },
    floor: (x, z, distance) => {
      // Each style yields a count whose parity sets light or dark grass. At x 0 bands gives 20,
      // which is even and so light; adding 110 keeps the counts positive.
      const band = {
        bands: Math.floor((x + 110) / 5.5),
        checks: Math.floor((x + 110) / 5.5) + Math.floor((z + 110) / 5.5),
        rings: Math.floor(Math.hypot(x, z) / 4.6),
      }[mown];
      const outside = Math.abs(x) > 54.5 || Math.abs(z) > 36;
      // Blades and small patches fade out between 8 and 45 away, where they would be too fine to
      // draw.
      const fine = 1 - smooth(8, 45, distance);
      const blade = (speckle(Math.floor(x * 55), Math.floor(z * 55), 6) - 0.5) * 0.5 * fine;
      const patch = (cloud(x * 1.7, z * 1.7, 3) - 0.5) * 0.22 + (cloud(x * 8, z * 8, 4) - 0.5) * 0.25 * fine;
      const grass = times(dry, (band % 2 === 0 ? 1.16 : 0.84) + blade + patch);
      // The soft edge grows with distance, from 0.02 to 0.1 at 50, so far lines stay smooth and
      // don't break up.
      const white = pitchLines(x, z, 0.02 + distance * 0.0016) * (outside ? 0 : 0.85);
      return between(outside ? times(dry, 0.7 + blade) : grass, [0.8, 0.85, 0.8], white);
    },
    shaded: hour === 'rain' ? 0.35 : 0.66,
  });
}

/** Puts the net of the goal at the right end before what lies behind it. */
export function withNet(backdrop: Backdrop, side: 1 | -1 = 1): Backdrop {
  return (eye, direction) => {
    // The backdrop answers first, since its distance decides whether the net is hidden and its
    // colour shows through.
    const seen = backdrop(eye, direction);
    const line = 52.5 * side;
    let veil = 0;
    // Cords an eighth apart, strong at 0.6, with a faint veil of 0.04 between them. Callers add 9
    // or 99 to keep coordinates positive, so the spacing stays even across zero.
    const mesh = (a: number, b: number) =>
      Math.min(Math.abs((a * 8) % 1), Math.abs((b * 8) % 1)) < 0.13 ? 0.6 : 0.04;
    const cross = (far: number, hits: (x: number, y: number, z: number) => number) => {
      // Drops planes behind the eye or beyond what was seen. A ray parallel to a plane gives an
      // infinite distance and drops out here too.
      if (far <= 0 || far > seen.distance) return;
      const [x, y, z] = add(eye, times(direction, far));
      // Where two panels overlap the stronger one counts, so the veil never exceeds 0.6.
      veil = Math.max(veil, hits(x, y, z));
    };
    // Measured from the goal line outwards, so the same limits of 0 to 2 serve both ends.
    const depth = (x: number) => (x - line) * side;
    cross((line + 2 * side - eye[0]) / direction[0], (_, y, z) =>
      y > 0 && y < 2.44 && Math.abs(z) < 3.66 ? mesh(y + 9, z + 9) : 0,
    );
    cross((2.44 - eye[1]) / direction[1], (x, _, z) =>
      depth(x) > 0 && depth(x) < 2 && Math.abs(z) < 3.66 ? mesh(x + 99, z + 9) : 0,
    );
    for (const post of [-3.66, 3.66]) {
      cross((post - eye[2]) / direction[2], (x, y) =>
        y > 0 && y < 2.44 && depth(x) > 0 && depth(x) < 2 ? mesh(x + 99, y) : 0,
      );
    }
    return veil > 0 ? { ...seen, colour: between(seen.colour, [0.9, 0.92, 0.95], veil) } : seen;
  };
}

interface HallLooks {
  fans: string[];
  boards: string[];
  /** Paint of the zones before the baskets and around the field. */
  zone: string;
  wood?: string;
}

/** A basketball hall; the field lies along x, with a basket at each end. */
export function hall({ fans, boards: panels, zone, wood = '#D9A566' }: HallLooks): Backdrop {
  // Dimmer than any hour of the stadium, at 0.3, with fans weighted twice in the same way.
  const people = crowd([...fans, ...fans, '#DADCE2', '#20242C', '#4B5260'].map(paint), 0.3, 0.97);
  const [plank, painted] = [paint(wood), paint(zone)];
  return bowl({
    half: [14, 7.5],
    strips: [
      { from: [2.6, 0], to: [2.6, 0.9], colour: boards(panels.map(paint), 0.8, 6) },
      { from: [3.4, 0.9], to: [16, 7], colour: people },
      {
        from: [16, 7],
        to: [16, 8.4],
        colour: (along) => times(Math.floor(along / 5) % 2 ? painted : paint(panels[0]!), 0.9),
      },
      { from: [16, 8.4], to: [32, 20], colour: people },
      { from: [32, 20], to: [32, 40], colour: () => [0.006, 0.007, 0.012] },
    ],
    above: ([x, y, z]) => {
      // Dividing by y lays a grid on a flat ceiling, with a round lamp of radius 0.11 in the
      // middle of each cell. Level rays have no finite cell, fail the comparison and stay dark.
      const lamp =
        (Math.abs(((x / y) * 4 + 80) % 1) - 0.5) ** 2 + (Math.abs(((z / y) * 4 + 80) % 1) - 0.5) ** 2;
      return lamp < 0.012 ? [6, 6, 6.4] : [0.008, 0.009, 0.014];
    },
    floor: (x, z, distance) => {
      const [side, across] = [Math.abs(x), Math.abs(z)];
      const blur = 0.01 + distance * 0.0016;
      const row = Math.floor(z / 0.09);
      // Each row of planks, 0.09 wide, is shifted by its own amount so that the joints don't line
      // up.
      const board = Math.floor(x / 1.3 + speckle(row, 1) * 7);
      const grain = 0.86 + 0.2 * speckle(row, board, 2) + 0.05 * cloud(x * 3, z * 40, 1);
      const inZone = side > 8.2 && side < 14 && across < 2.45;
      const outside = side > 14 || across > 7.5;
      // Distance to the point below the nearer basket, 1.575 inside the end line.
      const basket = Math.hypot(side - 12.425, z);
      const marks = Math.max(
        outside ? 0 : near(x, 0, 0.025, blur),
        near(Math.hypot(x, z), 1.8, 0.025, blur),
        near(side, 14, 0.025, blur) * (across < 7.5 ? 1 : 0),
        near(across, 7.5, 0.025, blur) * (side < 14 ? 1 : 0),
        inZone || across < 2.5 ? near(side, 8.2, 0.025, blur) * (across < 2.45 ? 1 : 0) : 0,
        near(across, 2.45, 0.025, blur) * (side > 8.2 && side < 14 ? 1 : 0),
        side < 8.2 ? near(Math.hypot(side - 8.2, z), 1.8, 0.025, blur) : 0,
        side < 12.5 ? near(basket, 6.75, 0.025, blur) * (across < 6.6 ? 1 : 0) : 0,
        near(across, 6.6, 0.025, blur) * (side > 11 && side < 14 ? 1 : 0),
      );
      const circle = Math.hypot(x, z) < 1.8;
      // Zone, circle and surroundings take the paint, the rest the wood. Both are multiplied by
      // grain, so the planks show through the paint.
      const ground = outside || inZone || circle ? times(painted, 0.8 * grain) : times(plank, 0.62 * grain);
      return between(ground, [0.85, 0.85, 0.85], marks * 0.9);
    },
    mirror: 0.3,
    shaded: 0.4,
  });
}
