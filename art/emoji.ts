// The 81 emoji, in the order of the app's table; the number of a picture is its row.
import { execFileSync } from 'node:child_process';
import { glyph, placedGlyph } from './emoji_glyphs';
import { type Picture, svg, toPng } from './render';

const blood = '#E3263A';

/**
 * The drops follow the face in the markup and therefore lie over it. Like the other composed
 * drawings it begins with a tag, by which emojiPictures tells it from a glyph name.
 */
const noseBleed =
  glyph('flushed-face') +
  `<path fill="${blood}" d="M14.2 16.6c.5-.5 1.3-.2 1.3.6v3.6a1 1 0 0 1-2 0v-3c0-.5.3-.8.7-1.2Zm3.6 0c-.5-.5-1.3-.2-1.3.6v6a1 1 0 0 0 2 0v-5.4c0-.5-.3-.8-.7-1.2Z"/>`;

/** The green of the sick face turned red. */
const spittingBlood = glyph('face-vomiting').replace(/#([0-9A-F]{6})/gi, (match, hex: string) => {
  // The pattern guarantees six hex digits, so all three numbers are valid, from 0 to 255.
  // References to ids stay whole: after # they begin with "face-", and the hyphen ends the match
  // too early.
  const [r, g, b] = [0, 2, 4].map((at) => parseInt(hex.slice(at, at + 2), 16)) as [number, number, number];
  // Green counts as such if it exceeds red by more than 15 percent and also exceeds blue. #80C040
  // is 128, 192, 64 and becomes rgb(216,45,26), while a yellow like #FFC83D stays as it is. The
  // new red can't pass 248, even from a green of 255.
  return g > r * 1.15 && g > b
    ? `rgb(${Math.round(120 + g * 0.5)},${Math.round(r * 0.35)},${Math.round(b * 0.4)})`
    : match;
});

/**
 * Two strokes lie under each eye, a wide one and below it a thin, fainter one. Both are partly
 * transparent, so the face shows through.
 */
const darkCircles =
  glyph('slightly-frowning-face') +
  '<g fill="none" stroke="#5B3F86" stroke-linecap="round">' +
  '<path stroke-width="1.9" stroke-opacity=".6" d="M6.7 14.9c1.2 2.7 6 3 7.6.5M17.7 15.4c1.6 2.5 6.4 2.2 7.6-.5"/>' +
  '<path stroke-width=".8" stroke-opacity=".5" d="M7.6 18c1.6 1.2 4 1.3 5.6.5M18.8 18.5c1.6.8 4 .7 5.6-.5"/></g>';

/**
 * The face takes 29 of the 32 units from the upper left; the melon, 18 wide from 11, 14, reaches
 * the lower edge and covers part of the face because it comes second.
 */
const eatingMelon =
  placedGlyph('beaming-face-with-smiling-eyes', 0, 0, 29) + placedGlyph('watermelon', 11, 14, 18);

/**
 * The gradients stand outside the map, so that their ids occur once although three bars use them.
 * The third bar is painted last and rests on the two below, which together fill the width from
 * about 0.5 to 31.4.
 */
const goldBar =
  '<defs><linearGradient id="top" x1="0" y1="0" x2="1" y2="1"><stop stop-color="#FFF3B0"/><stop offset="1" stop-color="#FFD04A"/></linearGradient>' +
  '<linearGradient id="front" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#FFC93A"/><stop offset="1" stop-color="#E98F12"/></linearGradient>' +
  '<linearGradient id="side" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#E79A1E"/><stop offset="1" stop-color="#B8610D"/></linearGradient></defs>' +
  ['translate(-.5 14)', 'translate(15 14)', 'translate(7 3)']
    .map(
      (place) =>
        `<g transform="${place}" stroke-linejoin="round" stroke-width=".6"><path fill="url(#top)" stroke="url(#top)" d="m3 6 3-3h8l-2 3z"/>` +
        '<path fill="url(#front)" stroke="url(#front)" d="M3 6h9l2 7H1z"/><path fill="url(#side)" stroke="url(#side)" d="m12 6 2-3 2.4 6.6L14 13z"/>' +
        '<path fill="#FFF" fill-opacity=".55" d="M4 7.3h5.5l.2.9H3.7z"/></g>',
    )
    .join('');

/**
 * An entry is either a glyph name or finished markup. The place in the list becomes the file name:
 * noseBleed is ninth and is written as 09.png. Inserting or removing an entry renumbers all
 * pictures after it.
 */
const drawings = [
  'grinning-face-with-smiling-eyes',
  'face-with-symbols-on-mouth',
  'exploding-head',
  'pouting-face',
  'smirking-face',
  'star-struck',
  'smiling-face-with-heart-eyes',
  'smiling-face-with-sunglasses',
  noseBleed,
  'face-holding-back-tears',
  'sleeping-face',
  'face-with-tongue',
  'smiling-face-with-horns',
  'smiling-face-with-halo',
  'expressionless-face',
  'face-blowing-a-kiss',
  'smiling-face-with-hearts',
  darkCircles,
  'face-screaming-in-fear',
  'fearful-face',
  'beaming-face-with-smiling-eyes',
  'pleading-face',
  'thinking-face',
  'face-with-rolling-eyes',
  'face-with-spiral-eyes',
  'face-exhaling',
  'zany-face',
  'grinning-face-with-sweat',
  spittingBlood,
  'nauseated-face',
  eatingMelon,
  'flexed-biceps',
  'hushed-face',
  'smiling-face-with-smiling-eyes',
  'anxious-face-with-sweat',
  'thumbs-up',
  'thumbs-down',
  'sign-of-the-horns',
  'ok-hand',
  'handshake',
  'clapping-hands',
  'raised-fist',
  'heart-hands',
  'victory-hand',
  'folded-hands',
  'mouth',
  'party-popper',
  'fire',
  'rose',
  'soccer-ball',
  'basketball',
  'pool-8-ball',
  'volleyball',
  'flag-in-hole',
  'ping-pong',
  'badminton',
  'tennis',
  'trophy',
  '1st-place-medal',
  '2nd-place-medal',
  '3rd-place-medal',
  'beer-mug',
  'boxing-glove',
  'musical-notes',
  'microphone',
  'poultry-leg',
  'gem-stone',
  'open-book',
  'pencil',
  'artist-palette',
  'red-envelope',
  goldBar,
  'coin',
  'loudspeaker',
  'wrapped-gift',
  'couch-and-lamp',
  'high-voltage',
  'chart-increasing',
  'chart-decreasing',
  'credit-card',
  'cool-button',
];

/** Fewer colours make a picture of this size about half as heavy, and nobody sees it. */
export function quantised(png: Buffer): Buffer {
  // With several threads the colours differ a little from run to run.
  const args = ['-limit', 'thread', '1', 'png:-', '-strip', '+dither', '-colors', '256', 'png:-'];
  // The picture goes in by standard input and comes back by standard output, without a temporary
  // file. The call blocks until convert ends, and it throws if the program is missing, fails or
  // returns more than 8 MiB.
  return execFileSync('convert', args, { input: png, maxBuffer: 8 << 20 });
}

export async function emojiPictures(): Promise<Picture[]> {
  return drawings.map((drawing, index) => ({
    path: `app/public/assets/images/emoji/${String(index + 1).padStart(2, '0')}.png`,
    // Rendering waits until make is called. A wrong plain name in the list therefore throws only
    // then, whereas one inside a composed drawing throws as soon as the module loads.
    make: () => {
      const shapes = drawing.startsWith('<') ? drawing : glyph(drawing);
      // The 32-unit square is rendered at 96, three times its size, before the colours are
      // reduced.
      return quantised(toPng(svg(32, 32, shapes), 96));
    },
  }));
}
