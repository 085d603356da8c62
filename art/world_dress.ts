// What the surface of a person looks like: kits with their numbers, suits and faces.
import { type Surface } from './world_bodies';
import { type Vec, type Rgb, times, dot, between, clamp, paint } from './world_space';
export interface Kit {
  main: string;
  second: string;
  /**
   * Leaving this out is the same as 'plain', and neither is one flat colour: shirt then puts the
   * second colour on the outer lower parts of a sleeved shirt.
   */
  pattern?: 'plain' | 'stripes' | 'hoops' | 'sash' | 'halves' | 'shoulders';
  shorts: string;
  socks: string;
  boots?: string;
  /** Basketball shirts have no sleeves. */
  sleeveless?: boolean;
}

export interface Looks {
  kit: Kit;
  skin: string;
  hair: string;
  /**
   * Left out means no number, while 0 is printed. It must be a whole number of zero or more,
   * because onNumber looks up each character as a digit.
   */
  number?: number;
  beard?: boolean;
  /** A tail or long hair. */
  long?: boolean;
  cut?: 'short' | 'crop' | 'curls' | 'quiff' | 'band';
  gloves?: string;
  suit?: boolean;
  headset?: string;
}

/** Three columns by five rows a digit. */
const digits = [
  '111101101101111',
  '010110010010111',
  '111001111100111',
  '111001111001111',
  '101101111001001',
  '111100111001111',
  '111100111101111',
  '111001010010010',
  '111101111101111',
  '111101111001111',
];

/**
 * Tests one point against cells 0.021 wide and 0.036 high, four columns a digit with the fourth as
 * a gap. For 10 at across 0.03 and up 0.33, the column is floor(1.43 + 3.5) = 4 and the row 2, so
 * the digit is 0, its character at index 6 is '1' and the point is printed.
 */
function onNumber(number: number, across: number, up: number): boolean {
  const text = String(number);
  const column = Math.floor(across / 0.021 + (text.length * 4 - 1) / 2);
  const row = Math.floor((0.42 - up) / 0.036);
  const digit = text[Math.floor(column / 4)];
  return (
    column >= 0 &&
    column % 4 < 3 &&
    row >= 0 &&
    row < 5 &&
    digit !== undefined &&
    digits[Number(digit)]![row * 3 + (column % 4)] === '1'
  );
}

export function shirt(looks: Looks, raised: number): Surface {
  const { kit, number, suit, skin } = looks;
  const [main, second, throat, white] = [paint(kit.main), paint(kit.second), paint(skin), paint('#F4F4F6')];
  const dark = dot(main, [0.3, 0.6, 0.1]) < 0.45;
  const print = dark ? white : paint('#1A2036');
  // The first rule that matches wins, so collar and number cover the pattern, and a suit ignores
  // all three.
  const colour = (right: number, height: number, forward: number): Rgb => {
    const up = height + raised;
    if (suit) {
      // Half the width of the jacket's opening, nothing at 0.2 and wider upwards. At up 0.45 it is
      // 0.08, with the second colour out to 0.016 and white beyond.
      const open = (up - 0.2) * 0.32;
      if (forward > 0 && Math.abs(right) < open) return Math.abs(right) < 0.02 - open * 0.05 ? second : white;
      return main;
    }
    if (up > 0.47 && Math.abs(right) < 0.07) return kit.sleeveless ? throat : second;
    if (number !== undefined && forward < 0 && onNumber(number, right, up)) return print;
    // Left and right swap when seen from the front, so -right keeps these digits from being
    // mirrored.
    if (number !== undefined && kit.sleeveless && forward > 0 && onNumber(number, -right, up - 0.02))
      return print;
    if (forward > 0 && !kit.sleeveless && Math.hypot(right - 0.075, up - 0.37) < 0.018) return print;
    switch (kit.pattern) {
      case 'stripes':
        return Math.floor((right + 1.02) / 0.05) % 2 === 0 ? main : second;
      case 'hoops':
        return Math.floor((up + 1) / 0.075) % 2 === 0 ? main : second;
      case 'sash':
        return Math.abs(right * 0.75 + up - 0.27) < 0.06 ? second : main;
      case 'halves':
        return right > 0 ? main : second;
      case 'shoulders':
        return up > 0.4 ? second : main;
      default:
        return Math.abs(right) > 0.14 && !kit.sleeveless && up < 0.32 ? second : main;
    }
  };
  return { colour, shine: 0.05, folds: suit ? 0.25 : 0.5 };
}

export function face(looks: Looks, offset: Vec): Surface {
  const skin = paint(looks.skin);
  const hair = paint(looks.hair);
  const colour = (x: number, y: number, z: number): Rgb => {
    const [right, up, forward] = [x + offset[0], y + offset[1], z + offset[2]];
    if (forward < 0.02) return skin;
    const side = Math.abs(right);
    const eye = Math.hypot((side - 0.033) / 0.017, (up - 0.004) / 0.0085);
    if (eye < 1) return side > 0.024 && side < 0.041 ? [0.02, 0.014, 0.012] : [0.75, 0.72, 0.7];
    if (side > 0.013 && side < 0.055 && Math.abs(up - 0.029 + side * 0.08) < 0.0055) return times(hair, 0.8);
    // The mouth's line rises by 12 times side squared, 0.0048 at side 0.02, which lifts the
    // corners into a slight smile.
    if (side < 0.024 && Math.abs(up + 0.059 - side * side * 12) < 0.0052)
      return [skin[0] * 0.55, skin[1] * 0.28, skin[2] * 0.27];
    if (looks.beard && up < -0.03 && !(side < 0.03 && up > -0.064 && up < -0.046))
      return between(skin, hair, 0.72);
    const cheek = clamp(1 - Math.hypot(side - 0.045, up + 0.025) / 0.03) * 0.25;
    return [skin[0], skin[1] * (1 - cheek), skin[2] * (1 - cheek)];
  };
  return { colour, shine: 0.22 };
}
