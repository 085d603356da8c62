// The app's icon on home screens, in tabs and on notices: a ball whose front patch is a play mark.
import { picture, svg, type Picture } from './render';
import { football } from './scenery';
import { at, box, circle, defs, ellipse, linear, shape, within } from './shapes';

/** Turns the ball so that one patch faces the onlooker. */
const facing = Math.atan(2 / (1 + Math.sqrt(5)));
const playMark = (size: number, paint: string) =>
  at(
    0,
    0,
    shape('M-7-10.5v21L11 0z', paint, `stroke="${paint}" stroke-width="5" stroke-linejoin="round"`),
    size,
  );

function face(scale: number): string {
  const ball =
    football(150, facing, 0, '#FFFFFF', '#8A5A26') +
    circle(0, 0, 66, '#FFFFFF') +
    circle(0, 0, 56, '#EB5148') +
    playMark(2.3, '#FFFFFF');
  return (
    defs(linear('ground', 60, '#FFD08F', '#EFA556', '#CF7A2E')) +
    box(0, 0, 512, 512, 0, 'url(#ground)') +
    [210, 250, 292]
      .map((r) => circle(256, 256, r * scale, 'none', 'stroke="#fff" stroke-width="5" opacity=".2"'))
      .join('') +
    ellipse(256, 256 + 172 * scale, 110 * scale, 12 * scale, '#7A4312', 'opacity=".28"') +
    at(256, 256, ball, scale)
  );
}

const iconOf = (scale: number) => within(box(0, 0, 512, 512, 112, '#fff'), face(scale));
const rounded = iconOf(1.12);
/** Phones cut the icon to a shape of their own and keep the inner four fifths. */
const maskable = face(0.98);
/** Notices show the opaque part only, in one colour. */
const badge =
  circle(48, 48, 40, 'none', 'stroke="#fff" stroke-width="7"') + at(48, 48, playMark(1.3, '#fff'));

const icon = (name: string, width: number, content: string, size = 512): Picture =>
  picture(`app/public/icons/${name}.png`, width, svg(size, size, content));

export const launcherIcons: Picture[] = [
  icon('icon-192', 192, rounded),
  icon('icon-512', 512, rounded),
  icon('maskable-512', 512, maskable),
  icon('favicon', 64, iconOf(1.36)),
  icon('badge-96', 96, badge, 96),
];
