// Crests of invented football and basketball clubs.
import { quantised } from './emoji';
import { placedGlyph } from './emoji_glyphs';
import { type Picture, svg, toPng } from './render';

/** Outlines on a 100-unit square. */
const outlines = {
  shield: 'M50 4c12 7 26 9 40 9 2 38-8 66-40 83C18 79 8 51 10 13c14 0 28-2 40-9Z',
  heater: 'M12 8h76v38c0 26-14 41-38 50C26 87 12 72 12 46Z',
  round: 'M50 4a46 46 0 1 1 0 92 46 46 0 0 1 0-92Z',
  swiss:
    'M14 12c12 3 24-1 36-8 12 7 24 11 36 8 6 16 4 28 0 38-2 22-18 36-36 46-18-10-34-24-36-46-4-10-6-22 0-38Z',
  hexagon: 'M50 3l41 23v48L50 97 9 74V26Z',
  oval: 'M50 3c26 0 38 20 38 47S76 97 50 97 12 77 12 50 24 3 50 3Z',
  banner: 'M14 6h72v70L50 95 14 76Z',
  diamond: 'M50 3 94 50 50 97 6 50Z',
} as const;
type Outline = keyof typeof outlines;

/** What fills the outline behind the emblem, drawn in the second colour. */
const fields = {
  plain: '',
  halves: 'M50 0h50v100H50Z',
  stripes: 'M8 0h12v100H8ZM32 0h12v100H32ZM56 0h12v100H56ZM80 0h12v100H80Z',
  hoops: 'M0 14h100v13H0ZM0 40h100v13H0ZM0 66h100v13H0Z',
  sash: 'M-4 78 78-4h30L-4 108Z',
  chevron: 'M0 60 50 28l50 32v24L50 52 0 84Z',
  quarters: 'M0 0h50v50H0ZM50 50h50v50H50Z',
  rays: 'M50 50 20-20h20ZM50 50 60-20h20ZM50 50 120 10v24ZM50 50 120 66v24ZM50 50 80 120H60ZM50 50 40 120H20ZM50 50-20 90V66ZM50 50-20 34V10Z',
  chief: 'M0 0h100v34H0Z',
  waves: 'M0 66q12-9 25 0t25 0 25 0 25 0v12q-12 9-25 0t-25 0-25 0-25 0ZM0 86q12-9 25 0t25 0 25 0 25 0v20H0Z',
} as const;
/**
 * Paths may run past the square, as the rays do from -20 to 120, because crestPicture clips them
 * to the outline. What a path leaves uncovered shows the main colour: the hoops are 13 high and
 * start every 26 units, so the gaps between them are 13 as well.
 */
type Field = keyof typeof fields;

interface Crest {
  outline: Outline;
  field: Field;
  /**
   * Read by position in crestPicture. Main and trim must be a hash and six hex digits, since
   * isLight cuts them into pairs, while second is only painted. Each crest with the plain field
   * repeats its main colour as second.
   */
  colours: [main: string, second: string, trim: string];
  /**
   * Not checked by the compiler, unlike outline and field, so a new name has to be one that
   * placedGlyph knows.
   */
  emblem: string;
}

/**
 * By isLight's weights navy comes to about 37, gold to about 195 and white to 255. Navy can
 * therefore double as the ink on a light main colour, as on the horse crest, whereas a gold or
 * white trim there would give way to a fixed dark ink.
 */
const navy = '#14264F';
const gold = '#F2C14E';
const white = '#FFFFFF';

/**
 * Order matters: crestPictures names each file after its row's position, so the lion is 01.png and
 * the shark 40.png. Add new crests at the end, as a row put in the middle would renumber the files
 * of the rows after it.
 */
const football: Crest[] = [
  { outline: 'shield', field: 'stripes', colours: ['#C8102E', '#8E0A20', gold], emblem: 'lion' },
  { outline: 'round', field: 'plain', colours: ['#0B4EA2', '#0B4EA2', white], emblem: 'eagle' },
  { outline: 'heater', field: 'halves', colours: ['#12733F', '#0C5730', white], emblem: 'dragon' },
  { outline: 'swiss', field: 'sash', colours: ['#F5F5F2', '#D31F3C', navy], emblem: 'horse' },
  { outline: 'hexagon', field: 'chevron', colours: ['#5B2A86', '#7C45AE', gold], emblem: 'phoenix-bird' },
  { outline: 'oval', field: 'hoops', colours: ['#1FA2D6', '#FFFFFF', navy], emblem: 'dolphin' },
  { outline: 'banner', field: 'rays', colours: ['#E8731A', '#F79B3A', '#2B1A10'], emblem: 'tiger' },
  { outline: 'round', field: 'quarters', colours: ['#10203A', '#C8102E', gold], emblem: 'castle' },
  { outline: 'shield', field: 'waves', colours: ['#0E7C86', '#0A5A66', white], emblem: 'sailboat' },
  { outline: 'heater', field: 'stripes', colours: ['#1B1B1F', '#F4F4F4', gold], emblem: 'zebra' },
  { outline: 'diamond', field: 'plain', colours: ['#D4213D', '#D4213D', white], emblem: 'star' },
  { outline: 'swiss', field: 'chief', colours: ['#F2C230', '#1C3F94', '#1C3F94'], emblem: 'crown' },
  { outline: 'hexagon', field: 'halves', colours: ['#1E8E5A', '#F3F3EE', '#0B3D26'], emblem: 'deer' },
  { outline: 'oval', field: 'rays', colours: ['#7A1230', '#93203F', '#F0D9A8'], emblem: 'rooster' },
  { outline: 'shield', field: 'halves', colours: ['#2359B8', '#C61C34', white], emblem: 'anchor' },
  { outline: 'round', field: 'hoops', colours: ['#0E8C4A', '#FFFFFF', '#0A4C2A'], emblem: 'shamrock' },
  { outline: 'banner', field: 'chief', colours: ['#F4F4F0', '#111318', '#B9975B'], emblem: 'panda' },
  {
    outline: 'heater',
    field: 'sash',
    colours: ['#6EC3EE', '#FFFFFF', '#123A63'],
    emblem: 'snow-capped-mountain',
  },
  { outline: 'diamond', field: 'halves', colours: ['#F07C1D', '#1B1B1F', white], emblem: 'fox' },
  { outline: 'swiss', field: 'stripes', colours: ['#1D3E8A', '#D21F3A', gold], emblem: 'dove' },
  { outline: 'round', field: 'waves', colours: ['#163A70', '#1F66A8', gold], emblem: 'spouting-whale' },
  { outline: 'hexagon', field: 'rays', colours: ['#B3122D', '#CF2B3E', '#FFD978'], emblem: 'fire' },
  { outline: 'shield', field: 'chevron', colours: ['#20242B', '#3B4350', '#E9C46A'], emblem: 'wolf' },
  { outline: 'oval', field: 'plain', colours: ['#F2F0E6', '#F2F0E6', '#185C37'], emblem: 'palm-tree' },
  { outline: 'heater', field: 'quarters', colours: ['#FFFFFF', '#1757A6', '#0E2E59'], emblem: 'turtle' },
  { outline: 'banner', field: 'stripes', colours: ['#0A6E4F', '#F1B72A', '#073C2B'], emblem: 'parrot' },
  { outline: 'round', field: 'sash', colours: ['#A5192E', '#1A1A1E', white], emblem: 'ox' },
  { outline: 'swiss', field: 'plain', colours: ['#28306E', '#28306E', '#E4B363'], emblem: 'owl' },
  { outline: 'diamond', field: 'stripes', colours: ['#1D7FD0', '#0F5EA3', white], emblem: 'high-voltage' },
  { outline: 'shield', field: 'rays', colours: ['#F1C40F', '#FFD84A', '#1E1E22'], emblem: 'honeybee' },
  { outline: 'hexagon', field: 'waves', colours: ['#12A39A', '#0C7A78', white], emblem: 'seal' },
  { outline: 'oval', field: 'sash', colours: ['#111827', '#E23E57', white], emblem: 'bat' },
  { outline: 'heater', field: 'rays', colours: ['#3F2A7A', '#53389C', '#F5D58A'], emblem: 'unicorn' },
  { outline: 'round', field: 'halves', colours: ['#E4483A', '#FFFFFF', '#7B1612'], emblem: 'maple-leaf' },
  { outline: 'banner', field: 'chevron', colours: ['#17406D', '#F5F5F5', '#E0362C'], emblem: 'rocket' },
  { outline: 'swiss', field: 'halves', colours: ['#157347', '#C5A028', white], emblem: 'elephant' },
  { outline: 'shield', field: 'chief', colours: ['#8FC9EA', '#15305B', white], emblem: 'swan' },
  { outline: 'diamond', field: 'quarters', colours: ['#2C2C34', '#8C1C2F', gold], emblem: 'crossed-swords' },
  { outline: 'round', field: 'rays', colours: ['#D9541E', '#EB7A34', '#FFF3D6'], emblem: 'sunflower' },
  { outline: 'hexagon', field: 'plain', colours: ['#10172A', '#10172A', '#58D5C9'], emblem: 'shark' },
];

const basketball: Crest[] = [
  { outline: 'round', field: 'rays', colours: ['#12233F', '#1C3763', '#F58426'], emblem: 'tiger-face' },
  { outline: 'round', field: 'plain', colours: ['#2F6F73', '#2F6F73', '#F3D9A4'], emblem: 'water-buffalo' },
  { outline: 'hexagon', field: 'plain', colours: ['#4B2A83', '#4B2A83', '#FDB927'], emblem: 'lion' },
  { outline: 'shield', field: 'halves', colours: ['#00694A', '#00533A', '#FFFFFF'], emblem: 'wolf' },
  { outline: 'banner', field: 'chevron', colours: ['#0F5DB2', '#0A4283', '#F9A01B'], emblem: 'eagle' },
  { outline: 'round', field: 'waves', colours: ['#0D2C3F', '#00838F', '#E7F6F7'], emblem: 'shark' },
  { outline: 'diamond', field: 'plain', colours: ['#E04E1B', '#E04E1B', '#FFE0B2'], emblem: 'fire' },
  { outline: 'swiss', field: 'rays', colours: ['#1B1B1F', '#2B2B31', '#C9A66B'], emblem: 'black-cat' },
  { outline: 'heater', field: 'sash', colours: ['#1E2F66', '#C8102E', '#FFFFFF'], emblem: 'horse-face' },
  { outline: 'oval', field: 'plain', colours: ['#18794E', '#18794E', '#F2E8C9'], emblem: 'crocodile' },
  { outline: 'hexagon', field: 'rays', colours: ['#6A1B2E', '#86273D', '#F4C95D'], emblem: 'dragon-face' },
  { outline: 'round', field: 'chevron', colours: ['#EDEFF2', '#C5CBD3', '#174A7C'], emblem: 'polar-bear' },
  { outline: 'shield', field: 'plain', colours: ['#0A7EA4', '#0A7EA4', '#FFD166'], emblem: 'high-voltage' },
  { outline: 'swiss', field: 'halves', colours: ['#F0A500', '#D98C00', '#2D1B00'], emblem: 'bear' },
  { outline: 'diamond', field: 'chevron', colours: ['#232F3E', '#37475A', '#FF5A5F'], emblem: 'scorpion' },
  { outline: 'banner', field: 'rays', colours: ['#005F9E', '#0A78C2', '#FFFFFF'], emblem: 'rocket' },
  { outline: 'round', field: 'halves', colours: ['#752432', '#1F1F24', '#E8D5A3'], emblem: 'gorilla' },
  { outline: 'heater', field: 'plain', colours: ['#173F35', '#173F35', '#9BE15D'], emblem: 'snake' },
  { outline: 'oval', field: 'rays', colours: ['#2E2A6B', '#3E3A8C', '#FF8FB1'], emblem: 'comet' },
  { outline: 'hexagon', field: 'halves', colours: ['#D62839', '#B01E2E', '#FFFFFF'], emblem: 'rhinoceros' },
  { outline: 'shield', field: 'rays', colours: ['#0B3954', '#12537A', '#F5E663'], emblem: 'phoenix-bird' },
  { outline: 'round', field: 'sash', colours: ['#2B9348', '#F4F1DE', '#133C20'], emblem: 'panda' },
  { outline: 'swiss', field: 'chevron', colours: ['#5A189A', '#7B2CBF', '#E0AAFF'], emblem: 'octopus' },
  { outline: 'diamond', field: 'rays', colours: ['#13315C', '#1D4B8C', '#8DE1FF'], emblem: 'snowflake' },
  { outline: 'banner', field: 'halves', colours: ['#C9501C', '#2B1D14', '#FFDFB0'], emblem: 'fox' },
  { outline: 'heater', field: 'waves', colours: ['#1A659E', '#004E89', '#FF9F1C'], emblem: 'trident-emblem' },
  { outline: 'oval', field: 'halves', colours: ['#22223B', '#4A4E69', '#F2E9E4'], emblem: 'ninja' },
  { outline: 'hexagon', field: 'chevron', colours: ['#F4F4F6', '#D9DCE3', '#B5142F'], emblem: 'rooster' },
  { outline: 'round', field: 'quarters', colours: ['#0F4C5C', '#E36414', '#FFFFFF'], emblem: 't-rex' },
  { outline: 'shield', field: 'sash', colours: ['#3A0CA3', '#F72585', '#FFFFFF'], emblem: 'glowing-star' },
];

/**
 * Weighs the channels on a 0 to 255 scale and calls a colour light above 150. '#F2C14E' is 242,
 * 193 and 78, so 72.6 + 113.87 + 8.58 = 195.05 and light; '#B9975B' comes to 154.6 and just
 * passes.
 */
const isLight = (hex: string) => {
  // Offsets 1, 3 and 5 skip the hash and take two digits a channel. A short form such as '#FFF'
  // leaves nothing for the last slice, parseInt gives NaN, and the test against 150 is then false,
  // so white would count as dark.
  const [r, g, b] = [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16)) as [number, number, number];
  return 0.3 * r + 0.59 * g + 0.11 * b > 150;
};

/** Two-tone engraving of a glyph: its dark parts take one colour, its light parts the other. */
function engraving(dark: string, light: string): string {
  const steps = [1, 3, 5].map((at) => {
    const [from, to] = [dark, light].map((hex) => parseInt(hex.slice(at, at + 2), 16) / 255) as [
      number,
      number,
    ];
    // Seven entries of a discrete table split the grey range into equal sevenths: below 3/7 gives
    // the dark colour, from 4/7 the light one, and the middle seventh a tone 90% of the way to
    // light. From '#12151C' to '#FFF7E6' the red table is 0.071 three times, 0.907, then 1.000
    // three times.
    return [from, from, from, from + (to - from) * 0.9, to, to, to]
      .map((value) => value.toFixed(3))
      .join(' ');
  });
  // One matrix row with the same weights as isLight. Repeated three times it puts the same grey in
  // red, green and blue, and the fixed last row keeps alpha, so the glyph's shape survives. The
  // trailing space separates the rows.
  const grey = '.3 .59 .11 0 0 ';
  // sRGB has to be named because SVG filters work in linear RGB by default, which would move the
  // thresholds and shift both colours.
  return (
    `<filter id="engraving" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB"><feColorMatrix values="${grey.repeat(3)}0 0 0 1 0"/>` +
    `<feComponentTransfer>${steps.map((values, at) => `<feFunc${'RGB'[at]} type="discrete" tableValues="${values}"/>`).join('')}</feComponentTransfer></filter>`
  );
}

/**
 * Returns SVG text painted from back to front: main colour, field, seams and shading inside the
 * clip, then the border, the inner line and the emblem, which are not clipped. The ids are fixed,
 * so two crests can't share one SVG document.
 */
function crestPicture(
  { outline, field, colours: [main, second, trim], emblem }: Crest,
  ball: boolean,
): string {
  const path = outlines[outline];
  const onLight = isLight(main);
  // Ink draws the emblem's dark parts and the thin inner line. A light main uses its own trim if
  // that is dark; the swan crest has main '#8FC9EA' (about 187) with a white trim, so it falls
  // back to '#1D2330'. A dark main takes a near-black ink and leaves the contrast to the cream
  // light parts.
  const ink = onLight ? (isLight(trim) ? '#1D2330' : trim) : '#12151C';
  const seams = ball
    ? `<g fill="none" stroke="${trim}" stroke-opacity=".35" stroke-width="2.5"><path d="M50 0v100M0 50h100M16 8q26 42 0 84M84 8q-26 42 0 84"/></g>`
    : '';
  // The half-opaque border stroke is 7.4 wide under a trim stroke of 6, so 0.7 shows on either
  // side as a soft edge. The inner line is the same path at .89, and the shift of 5.5 keeps it
  // centred: 50 * .89 + 5.5 = 50.
  return svg(
    100,
    100,
    `<defs><clipPath id="inside"><path d="${path}"/></clipPath>${engraving(ink, onLight ? '#FFFFFF' : '#FFF7E6')}` +
      '<linearGradient id="shade" x1="0" y1="0" x2="1" y2="1"><stop stop-color="#fff" stop-opacity=".22"/><stop offset=".5" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-opacity=".25"/></linearGradient></defs>' +
      `<g clip-path="url(#inside)"><path fill="${main}" d="M0 0h100v100H0z"/><path fill="${second}" d="${fields[field]}"/>${seams}` +
      `<path fill="url(#shade)" d="M0 0h100v100H0z"/></g>` +
      `<path d="${path}" fill="none" stroke="#1B2130" stroke-opacity=".5" stroke-width="7.4" stroke-linejoin="round"/>` +
      `<path d="${path}" fill="none" stroke="${trim}" stroke-width="6" stroke-linejoin="round"/>` +
      `<path d="${path}" fill="none" stroke="${ink}" stroke-opacity=".55" stroke-width="1.2" transform="translate(5.5 5.5) scale(.89)"/>` +
      `<g filter="url(#engraving)">${placedGlyph(emblem, 22, 21, 56)}</g>`,
  );
}

/**
 * No crest is drawn here: each entry holds a path and a make function that renders when it is
 * called.
 */
export function crestPictures(): Picture[] {
  // The kind is both the folder name and, through the test for 'basketball', the switch for the
  // seams, so renaming that folder here would also drop them. Numbering starts at 01 again for
  // each kind.
  const draw = (kind: string, crests: Crest[]): Picture[] =>
    crests.map((crest, index) => ({
      path: `backend/pictures/images/logo/${kind}/${String(index + 1).padStart(2, '0')}.png`,
      make: () => quantised(toPng(crestPicture(crest, kind === 'basketball'), 168)),
    }));
  return [...draw('football', football), ...draw('basketball', basketball)];
}
