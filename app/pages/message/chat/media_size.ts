// How large a picture or video is drawn in a chat.

const LONG = 160;
/** What is longer than three times its width keeps a side that can be tapped. */
const SHORT = 55;

interface Size {
  width: number;
  height: number;
}

export function mediaSize(width: number | null, height: number | null): Size {
  if (!width || !height || width < 0 || height < 0) return { width: LONG, height: LONG };
  const ratio = Math.max(width, height) / Math.min(width, height);
  const short = ratio > 3 ? SHORT : LONG / ratio;
  return width > height ? { width: LONG, height: short } : { width: short, height: LONG };
}
