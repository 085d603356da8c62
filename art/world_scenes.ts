// Covers, news, video and banner pictures of the picture host.
import { placedGlyph } from './emoji_glyphs';
import { type Picture, picture, svg } from './render';

const folders = [
  { folder: 'cover/football', count: 20, width: 640, height: 360, glyph: 'soccer-ball', ground: '#2F8F4E' },
  { folder: 'cover/basketball', count: 16, width: 640, height: 360, glyph: 'basketball', ground: '#C98B4E' },
  {
    folder: 'cover/studio',
    count: 14,
    width: 640,
    height: 360,
    glyph: 'studio-microphone',
    ground: '#38446B',
  },
  { folder: 'cover/esports', count: 10, width: 640, height: 360, glyph: 'video-game', ground: '#5A2E91' },
  { folder: 'news', count: 30, width: 480, height: 320, glyph: 'trophy', ground: '#9A6B2F' },
  { folder: 'banner', count: 6, width: 1035, height: 420, glyph: 'stadium', ground: '#C0392B' },
];

export function scenePictures(): Picture[] {
  const scene = (path: string, width: number, height: number, glyph: string, ground: string, index: number) =>
    picture(path, width, () =>
      svg(
        width,
        height,
        `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#10182B"/><stop offset="1" stop-color="hsl(${index * 47},40%,45%)"/></linearGradient></defs>` +
          `<rect width="100%" height="100%" fill="url(#sky)"/><rect y="${height * 0.55}" width="100%" height="50%" fill="${ground}"/>` +
          placedGlyph(
            glyph,
            (width - height * 0.5) / 2 + ((index * 37) % 120) - 60,
            height * 0.3,
            height * 0.5,
          ),
      ),
    );
  const number = (index: number) => String(index + 1).padStart(2, '0');
  return [
    ...folders.flatMap(({ folder, count, width, height, glyph, ground }) =>
      Array.from({ length: count }, (_, index) =>
        scene(`backend/pictures/images/${folder}/${number(index)}.jpg`, width, height, glyph, ground, index),
      ),
    ),
    ...Array.from({ length: 40 }, (_, index) => {
      const [width, height] = index % 2 === 0 ? [360, 640] : [640, 360];
      return scene(
        `backend/pictures/images/video/${number(index)}.jpg`,
        width!,
        height!,
        'soccer-ball',
        '#2F8F4E',
        index,
      );
    }),
  ];
}
