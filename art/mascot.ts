// The ball with a face that keeps people company on empty screens.
import { circle, defs, ellipse, linear, shape, stroked } from './shapes';

/**
 * Each mood is a key of the record in face(), so a new one does not compile until its features are
 * drawn there.
 */
type Mood = 'smile' | 'asleep' | 'laugh' | 'look';
interface Pose {
  mood: Mood;
  /** Where the hands are, counted from the ball's centre; the ball's radius is 26. */
  left?: [number, number];
  /**
   * This arm is drawn last and lies over the ball and face, whereas the left one is drawn before
   * the ball and passes behind it.
   */
  right?: [number, number];
  /** Standing on legs rather than lying on the ground. */
  stands?: boolean;
}

const seam = '#C9782A';
const skin = '#3F454B';

/**
 * Positions count from the ball's centre at 0, 0. The strings for all four moods are built on
 * every call and one is picked.
 */
function face(mood: Mood): string {
  const cheeks =
    ellipse(-13.5, 6, 3.6, 2.3, '#FF8A6B', 'opacity=".55"') +
    ellipse(13.5, 6, 3.6, 2.3, '#FF8A6B', 'opacity=".55"');
  // dx and dy move only the white glint, not the eye, which is enough to make the ball look aside.
  const eye = (x: number, dx = 0, dy = 0) =>
    ellipse(x, 0, 2.9, 3.7, skin) + circle(x + 0.9 + dx, -1.3 + dy, 1.1, '#fff');
  const looks: Record<Mood, string> = {
    smile: eye(-8) + eye(8) + stroked('M-4.5 6.5c2.6 3.3 6.4 3.3 9 0', skin, 1.8),
    look: eye(-8, 0.3, -0.6) + eye(8, 0.3, -0.6) + circle(0, 8, 2, skin),
    asleep:
      stroked('M-11.5 0c1.8 2.3 5 2.3 6.8 0M4.7 0c1.8 2.3 5 2.3 6.8 0', skin, 1.8) +
      ellipse(0, 7.5, 2, 1.6, skin),
    laugh:
      stroked('M-11.5 1.5c1.3-3.4 5.2-3.4 6.5 0M5 1.5c1.3-3.4 5.2-3.4 6.5 0', skin, 1.9) +
      shape('M-6 5h12c0 8-12 8-12 0z', skin) +
      ellipse(0, 9.4, 2.9, 1.5, '#FF7E6B'),
  };
  return cheeks + looks[mood];
}

/**
 * The curve's control point is the middle between shoulder and hand, moved 4 outward and 4 down so
 * that the arm sags. For side 1 and a hand at 30, -10 it is 30.5, 3.
 */
function arm(side: -1 | 1, [x, y]: [number, number]): string {
  // The shoulder lies about 24.4 from the centre, just inside the radius of 26. In the path below,
  // the arrays turn into text such as 23,8, which is valid there.
  const from = [side * 23, 8];
  const bend = [(from[0]! + x) / 2 + side * 4, (from[1]! + y) / 2 + 4];
  return (
    stroked(`M${from}Q${bend} ${x} ${y}`, '#B9702C', 3) +
    circle(x, y, 3.8, '#fff', `stroke="${skin}" stroke-width="1.2"`)
  );
}

/**
 * The shoe is drawn pointing right. For side -1 the matrix maps x to -18 - x, so -13 to -1 becomes
 * -5 to -17, matching the sole.
 */
const leg = (side: -1 | 1): string =>
  stroked(`M${side * 9} 22v13`, '#B9702C', 3) +
  shape(
    `M${side * 9 - 4} 33h6.5c3 0 5.5 2 5.5 5H${side * 9 - 4}z`,
    '#F2574E',
    side < 0 ? `transform="matrix(-1 0 0 1 ${side * 18} 0)"` : '',
  ) +
  stroked(`M${side * 9 - (side < 0 ? 8 : 4)} 38.6h12`, skin, 1.4);

/**
 * The order of the strings is the order of the layers: the legs come before the ball, which hides
 * their upper ends.
 */
export function mascot({ mood, left, right, stands = false }: Pose): string {
  return (
    defs(linear('ball', 60, '#FFD69A', '#F6B265', '#E8923A')) +
    (stands ? leg(-1) + leg(1) : '') +
    (left ? arm(-1, left) : '') +
    circle(0, 0, 26, 'url(#ball)') +
    stroked(
      'M0-26v9M-18.4-18.4C-13-13.5-6-12.5 0-17c6 4.5 13 3.5 18.4-1.4M-25 7c4 4.5 6.5 9 7 11.8M25 7c-4 4.5-6.5 9-7 11.8M-14 21.8c8-5.5 20-5.5 28 0',
      seam,
      1.5,
      'opacity=".6"',
    ) +
    ellipse(-13, -19, 5, 2.2, '#fff', 'opacity=".45" transform="rotate(-38 -13 -19)"') +
    face(mood) +
    (right ? arm(1, right) : '')
  );
}
