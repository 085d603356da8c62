// Portraits of invented people: users' and anchors' faces, and players.
import { glyph } from './emoji_glyphs';
import { type Picture, picture, svg, toJpg } from './render';

/** A repeatable choice for one portrait: each question gets its own answer. */
function chooser(seed: number) {
  // Counts the questions asked so far and goes into the hash, so an answer depends on the seed and
  // on the question's place. Adding, removing or reordering a pick in portrait changes the later
  // answers for the same seed.
  let question = 0;
  // Mixes seed and count into 32 bits. The >>> 0 makes the result unsigned, so dividing by 2 ** 32
  // gives 0 up to but not including 1, which keeps the index in 'of' inside the list as long as
  // the list isn't empty.
  const next = () => {
    let value = Math.imul(seed * 7919 + ++question * 104729, 0x9e3779b1);
    value = Math.imul(value ^ (value >>> 15), 0x85ebca6b);
    return ((value ^ (value >>> 13)) >>> 0) / 2 ** 32;
  };
  return {
    chance: (share: number) => next() < share,
    of: <T>(items: readonly T[]) => items[Math.floor(next() * items.length)]!,
  };
}

/**
 * Each row runs from light to dark in the order portrait unpacks it: the face, then the shade for
 * neck, ears and the face's far edge, then the deep tone under the chin and along the nose.
 */
const skins = [
  ['#FBDCC3', '#EDB592', '#D98F6C'],
  ['#F5CDA8', '#E2A377', '#C27E55'],
  ['#EDBD93', '#D29463', '#B07044'],
  ['#F8D5B8', '#E6AA85', '#CB8560'],
  ['#C98F62', '#A86C42', '#824D2B'],
  ['#8D5B3E', '#6C402A', '#4C2A1A'],
] as const;
const hairs = [
  '#1E1A1D',
  '#2A2021',
  '#3B2A23',
  '#5B3A25',
  '#17181F',
  '#8A5A34',
  '#C9924E',
  '#6F6A70',
] as const;
/**
 * The two ends of a gradient, lighter first. mascotFace steps through the rows by threes, which
 * reaches all of them only while their number isn't a multiple of 3.
 */
const backdrops = [
  ['#FFD9A8', '#F59E6C'],
  ['#BFE3FF', '#6FA8F0'],
  ['#C9F0D4', '#62B98A'],
  ['#E3D3FF', '#9C7FE3'],
  ['#FFD0D8', '#EE7C93'],
  ['#D8E0EA', '#8C9BB0'],
  ['#FFF0B8', '#EFBF4A'],
  ['#BFF1EE', '#4FB3B3'],
  ['#3C4A6B', '#1C2338'],
  ['#4A3A35', '#201815'],
] as const;
const kits = [
  '#D9303E',
  '#2463C5',
  '#17875A',
  '#F2F2F0',
  '#1D2029',
  '#F0A830',
  '#6A3FB8',
  '#E86A1F',
  '#2DA7C7',
  '#C2456E',
] as const;

/** Hair in front of the face (and behind it), around a head that is 66 wide at (100, 88). */
const menCuts = [
  { front: 'M63 84c-4-34 14-50 38-50s41 17 36 50c-3-10-5-17-9-22-18 3-40 2-54-3-6 6-9 14-11 25Z' },
  {
    front:
      'M64 82c-8-30 8-52 38-52 27 0 42 20 34 53-2-9-6-15-9-18-10-3-18-10-22-16-7 10-24 16-33 17-4 4-6 9-8 16Z',
  },
  { front: 'M65 76c-2-28 12-40 35-40s37 12 35 40c-4-12-10-20-17-22-12-3-24-3-36 0-7 2-13 10-17 22Z' },
  {
    front:
      'M62 86c-8-36 10-56 40-57 10-6 22 0 24 6 14 8 17 28 10 50-3-10-6-16-8-20-16 2-24-2-34-9-6 9-16 12-22 12-5 5-8 10-10 18Z',
  },
  { front: 'M66 74c0-22 14-34 34-34s34 12 34 34c-4-8-6-13-10-17-14-5-34-5-48 0-4 4-6 9-10 17Z' },
  {
    front:
      'M61 82c-9-6-8-18 0-22-3-12 8-20 15-19 4-11 18-14 26-9 10-5 22 1 24 10 10 0 15 11 11 20 7 6 5 16-1 20-2-9-5-15-9-18-9 3-16-1-20-6-7 6-14 6-19 3-7 5-13 4-17 4-5 4-8 9-10 17Z',
  },
] as const;
const womenCuts = [
  {
    back: 'M58 90c-8-40 12-62 42-62s50 22 42 62c-2 22 6 40 8 54H50c2-14 10-32 8-54Z',
    front: 'M64 90c-5-36 12-54 37-54 24 0 40 17 35 54-4-14-10-26-22-34-10 10-32 14-40 14-5 5-8 12-10 20Z',
  },
  {
    back: 'M58 92c-10-42 14-62 42-62s52 20 42 62c-1 10 0 20-5 28H63c-5-8-4-18-5-28Z',
    front: 'M64 88c-4-32 12-50 36-50s40 18 36 50c-2-8-4-14-6-18-18 3-44 3-60 0-2 4-4 10-6 18Z',
  },
  {
    back: 'M100 8a17 17 0 1 1 0 34 17 17 0 0 1 0-34Z',
    front: 'M64 84c-6-32 12-50 36-50s42 18 36 50c-4-14-12-24-24-28-14 6-28 8-38 10-5 4-8 10-10 18Z',
  },
  {
    back: 'M132 44c26-6 34 20 26 44-4 14-2 22 4 32-18 0-26-14-25-32 1-16 2-28-5-44Z',
    front:
      'M64 84c-6-32 12-50 36-50s42 18 36 50c-2-12-8-22-16-28-10 2-18 0-26-5-6 8-14 12-20 14-5 5-8 11-10 19Z',
  },
  {
    back: 'M56 96c-12-14-8-30 0-36 0-22 20-34 44-34s44 12 44 34c8 6 12 22 0 36 8 12 2 28-10 30H66c-12-2-18-18-10-30Z',
    front:
      'M63 84c-6-8-4-20 4-25 2-14 18-23 33-23s31 9 33 23c8 5 10 17 4 25-3-10-8-18-14-22-8 4-16 2-22-3-8 6-16 7-22 4-7 5-13 11-16 21Z',
  },
] as const;

interface Looks {
  seed: number;
  /** A player stands in the club's kit before a plain, light ground. */
  player?: boolean;
}

/**
 * The same seed and player flag give the same SVG text. A pick that is skipped asks no question: a
 * player isn't asked about woman, so the skin is answer 1 for a player and answer 2 for a user.
 */
function portrait({ seed, player = false }: Looks): string {
  const pick = chooser(seed);
  const woman = player ? false : pick.chance(0.42);
  const [skin, shade, deep] = pick.of(skins);
  // Players draw from the first seven colours, which leaves out the last, '#6F6A70', so the order
  // of the list matters.
  const hair = pick.of(player ? hairs.slice(0, 7) : hairs);
  const [light, ground] = player ? (['#F4F6FA', '#C3CCDA'] as const) : pick.of(backdrops);
  const kit = pick.of(kits);
  // White stands twice among four, which gives it half of the draws. The near-white kit skips the
  // draw and takes a fixed red, as white would hardly show on it.
  const trim = kit === '#F2F2F0' ? '#D9303E' : pick.of(['#FFFFFF', '#FFFFFF', '#F7D070', '#14171F']);
  const cut: { back?: string; front: string } = woman ? pick.of(womenCuts) : pick.of(menCuts);
  const smile = pick.of(['M87 115c7 8 19 8 26 0', 'M88 116c6 5 18 5 24-1', 'M90 117h20']);
  const grin = pick.chance(0.4);
  const beard = !woman && pick.chance(0.3);
  // A share of 0 still asks a question but can't come true, since an answer is never below 0. The
  // beard, cap and headphones instead skip their question when the test before it fails, which
  // moves the count for what follows.
  const glasses = pick.chance(player ? 0 : 0.22);
  const cap = !player && pick.chance(0.14);
  const headphones = !player && !cap && pick.chance(0.16);
  const scarf = !player && pick.chance(0.2);
  const stripes = pick.chance(0.4);

  // x is the eye's centre, 86 or 114, equally far from the middle at 100. The glint sits 1.3 to
  // the right in both eyes rather than mirrored, as if from one light.
  const eye = (x: number) =>
    `<ellipse cx="${x}" cy="91" rx="5" ry="${woman ? 5.6 : 4.6}" fill="#fff"/><circle cx="${x}" cy="91.5" r="3.7" fill="#3A2419"/><circle cx="${x + 1.3}" cy="90" r="1.2" fill="#fff"/>` +
    `<path d="M${x - 6} 89.500q6-${woman ? 6 : 4.5} 12 0" fill="none" stroke="#2A1A18" stroke-width="${woman ? 2 : 1.5}" stroke-linecap="round"/>` +
    `<path d="M${x - 7} ${woman ? 80 : 81}q7-${woman ? 4.5 : 3.5} 14 ${x < 100 ? 1 : 0.5}" fill="none" stroke="${hair}" stroke-width="${woman ? 2 : 3.2}" stroke-linecap="round"/>`;

  const clothes =
    `<clipPath id="shirt"><path d="M28 204c0-34 16-46 48-52 8 12 40 12 48 0 32 6 48 18 48 52Z"/></clipPath>` +
    `<g clip-path="url(#shirt)"><path fill="${kit}" d="M20 140h160v64H20Z"/>` +
    (stripes
      ? `<path fill="${trim}" fill-opacity=".85" d="M52 140h12v70H52ZM80 140h12v70H80ZM108 140h12v70h-12ZM136 140h12v70h-12Z"/>`
      : '') +
    `<path fill="url(#fold)" d="M20 140h160v64H20Z"/></g>` +
    `<path d="M75 152c8 14 42 14 50 0" fill="none" stroke="${trim}" stroke-width="5"/>`;

  // Painted in list order, so a later shape covers an earlier one: back hair goes under the neck,
  // the clothes hide the neck's lower end, front hair lies over the face, and cap, headphones and
  // scarf come last.
  const shapes = [
    `<rect width="200" height="200" fill="url(#ground)"/><circle cx="100" cy="92" r="78" fill="#fff" fill-opacity=".14"/>`,
    cut.back ? `<path d="${cut.back}" fill="${hair}"/><path d="${cut.back}" fill="url(#gloss)"/>` : '',
    `<path d="M82 118h36v30c-4 14-32 14-36 0Z" fill="${shade}"/><path d="M82 128c10 10 26 10 36 0v8c-10 8-26 8-36 0Z" fill="${deep}" fill-opacity=".55"/>`,
    clothes,
    `<ellipse cx="66" cy="95" rx="6.5" ry="9" fill="${shade}"/><ellipse cx="134" cy="95" rx="6.5" ry="9" fill="${shade}"/>`,
    `<path d="M66 82c0-26 14-38 34-38s34 12 34 38c0 32-12 56-34 56S66 114 66 82Z" fill="url(#skin)"/>`,
    `<ellipse cx="79" cy="106" rx="7" ry="4.5" fill="#F0705A" fill-opacity=".2"/><ellipse cx="121" cy="106" rx="7" ry="4.5" fill="#F0705A" fill-opacity=".2"/>`,
    beard
      ? `<path d="M67 96c3 8 8 12 14 11 10-4 28-4 38 0 6 1 11-3 14-11 1 24-13 44-33 44S66 120 67 96Z" fill="${hair}" fill-opacity=".82"/>`
      : '',
    eye(86),
    eye(114),
    `<path d="M99 94c-2 6-4 8-2 10 2 1.5 5 1.5 7 0" fill="none" stroke="${deep}" stroke-width="2" stroke-linecap="round"/>`,
    grin
      ? '<path d="M87 113c8 3 18 3 26 0-1 9-6 13-13 13s-12-4-13-13Z" fill="#8E2B32"/><path d="M88 113.300c8 2.7 16 2.7 24 0l-1 4c-7 2-15 2-22 0Z" fill="#fff"/>'
      : `<path d="${smile}" fill="none" stroke="${woman ? '#C4455A' : '#94493F'}" stroke-width="3" stroke-linecap="round"/>`,
    `<path d="${cut.front}" fill="${hair}"/><path d="${cut.front}" fill="url(#gloss)"/>`,
    glasses
      ? '<g fill="#fff" fill-opacity=".18" stroke="#262A33" stroke-width="2.5"><rect x="74" y="82" width="23" height="18" rx="7"/><rect x="103" y="82" width="23" height="18" rx="7"/><path d="M97 89q3-2 6 0" fill="none"/></g>'
      : '',
    cap
      ? `<path d="M62 68c0-28 16-42 38-42s38 14 38 42c-24-8-52-8-76 0Z" fill="${kit}"/><path d="M60 69c20-12 62-12 86 4 4 4-2 7-8 5-22-8-50-9-72-3-6 1-9-3-6-6Z" fill="${trim}"/>`
      : '',
    headphones
      ? '<path d="M61 92c-4-42 14-64 39-64s43 22 39 64" fill="none" stroke="#22262F" stroke-width="7"/><rect x="53" y="82" width="15" height="27" rx="7" fill="#EFB36E"/><rect x="132" y="82" width="15" height="27" rx="7" fill="#EFB36E"/><path d="M60 108c2 14 14 18 26 17" fill="none" stroke="#22262F" stroke-width="3"/><circle cx="88" cy="124.5" r="4" fill="#22262F"/>'
      : '',
    scarf
      ? `<path d="M66 142c16 14 52 14 68 0 8 4 9 14 4 20-20 14-56 14-76 0-5-6-4-16 4-20Z" fill="${kit}"/><path d="M82 150l4 20M100 153v19M118 150l-4 20" stroke="${trim}" stroke-width="8"/><path d="M118 164l20-4 6 40h-20Z" fill="${kit}"/><path d="M121 178l20-3" stroke="${trim}" stroke-width="6"/>`
      : '',
  ];
  // The fills above refer to these ids. The whole group is then scaled by 1.2 and moved by -20,
  // which keeps the middle in place: 100 * 1.2 - 20 = 100. The ground spans -20 to 220 and still
  // covers the canvas.
  const gradients =
    `<linearGradient id="ground" x2=".3" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${ground}"/></linearGradient>` +
    `<linearGradient id="skin" x1=".2" x2=".9" y2="1"><stop stop-color="${skin}"/><stop offset=".6" stop-color="${skin}"/><stop offset="1" stop-color="${shade}"/></linearGradient>` +
    '<linearGradient id="gloss" x2=".6" y2="1"><stop stop-color="#fff" stop-opacity=".28"/><stop offset=".5" stop-color="#fff" stop-opacity="0"/></linearGradient>' +
    '<linearGradient id="fold" x2="1" y2="1"><stop stop-color="#fff" stop-opacity=".16"/><stop offset="1" stop-opacity=".3"/></linearGradient>';
  // Small round avatars need the face to fill them.
  return svg(
    200,
    200,
    `<defs>${gradients}</defs><g transform="translate(-20 -12) scale(1.2)">${shapes.join('')}</g>`,
  );
}

/**
 * Needs a name for each mascot place in facePictures: 60 faces with three places in ten take
 * exactly these 18. With more places the lookup would give undefined, which the ! there hides from
 * the compiler.
 */
const mascots = [
  'lion',
  'tiger-face',
  'panda',
  'fox',
  'polar-bear',
  'penguin',
  'shark',
  'dragon-face',
  'unicorn',
  'owl',
  'cat-face',
  'dog-face',
  'rabbit-face',
  'koala',
  'robot',
  'soccer-ball',
  'basketball',
  'alien-monster',
];

function mascotFace(name: string, index: number): string {
  // The first mascot arrives with index 1 and gets row (3 + 1) % 10 = 4, the next 7, then 0, so
  // neighbours differ and ten mascots pass before a ground repeats.
  const [light, ground] = backdrops[(index * 3 + 1) % backdrops.length]!;
  return svg(
    200,
    200,
    `<defs><radialGradient id="ground" cx=".35" cy=".3" r=".9"><stop stop-color="${light}"/><stop offset="1" stop-color="${ground}"/></radialGradient></defs>` +
      '<rect width="200" height="200" fill="url(#ground)"/><ellipse cx="100" cy="176" rx="60" ry="9" fill-opacity=".18"/>' +
      `<g transform="translate(22 22) scale(4.875)">${glyph(name)}</g>`,
  );
}

export function facePictures(): Picture[] {
  let mascot = 0;
  // Indexes ending in 3, 6 and 8 become mascots, so the first are files 04, 07 and 09. The
  // mascot++ runs before the second argument is read, so the first call gets 'lion' and 1.
  const faces = Array.from({ length: 60 }, (_, index) =>
    index % 10 === 3 || index % 10 === 6 || index % 10 === 8
      ? mascotFace(mascots[mascot++]!, mascot)
      : portrait({ seed: index + 1 }),
  );
  const folder = 'backend/pictures/images';
  const number = (index: number) => String(index + 1).padStart(2, '0');
  // Each face is listed twice, as a small file and a _500 one, from the same SVG text, so both
  // show the same person. Player seeds start at 200, clear of the range 1 to 60 that faces draw
  // on.
  return [
    ...faces.map((face, index) => picture(`${folder}/face/${number(index)}.jpg`, 160, face)),
    ...faces.map((face, index) => ({
      path: `${folder}/face/${number(index)}_500.jpg`,
      make: () => toJpg(face, 500, 64),
    })),
    ...Array.from({ length: 20 }, (_, index) =>
      picture(`${folder}/player/${number(index)}.png`, 160, () =>
        portrait({ seed: 200 + index, player: true }),
      ),
    ),
  ];
}
