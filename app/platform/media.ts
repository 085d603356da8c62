// Pictures and videos as files: made smaller, cut, measured, and their first frame.

interface Picture {
  file: Blob;
  width: number;
  height: number;
}

/** In the picture's own pixels. */
interface Part {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A picture may be larger than this only in one direction. */
const WIDTH = 1920;
const HEIGHT = 1080;
const QUALITY = 0.75;
/** Sharp on every phone at full width, and not too much for the canvases of small ones. */
const MOST_PIXELS = 1440;
const PATIENCE = 5000;

/** Upright, without what the camera wrote about place and time. Throws when it is no picture. */
export async function compressPicture(file: Blob): Promise<Picture> {
  const bitmap = await createImageBitmap(file, { imageOrientation: 'from-image' });
  const shrink = Math.max(1, Math.min(bitmap.width / WIDTH, bitmap.height / HEIGHT));
  const picture = await draw(bitmap, whole(bitmap.width, bitmap.height), shrink);
  bitmap.close();
  return picture;
}

/** One part of a picture, in its best quality. Throws when it is no picture. */
export async function cutPicture(file: Blob, part: Part): Promise<Blob> {
  const bitmap = await createImageBitmap(file, { imageOrientation: 'from-image' });
  const cut = await draw(bitmap, part, Math.max(1, part.width / MOST_PIXELS), 1);
  bitmap.close();
  return cut.file;
}

/** Null for a video that this browser can't show. One that ends before that second shows its end. */
export async function firstFrame(video: Blob, second = 0.01): Promise<Picture | null> {
  return look(video, async (element) => {
    // Some browsers show nothing before they were told to seek.
    element.currentTime = second;
    await happens(element, 'seeked');
    return draw(element, whole(element.videoWidth, element.videoHeight));
  });
}

/** In seconds; null for a video that this browser can't read, or that doesn't say. */
export async function videoLength(video: Blob): Promise<number | null> {
  return look(video, async (element) => {
    if (element.readyState < element.HAVE_METADATA) await happens(element, 'loadedmetadata');
    return Number.isFinite(element.duration) ? element.duration : null;
  });
}

async function look<T>(video: Blob, at: (element: HTMLVideoElement) => Promise<T>): Promise<T | null> {
  const element = document.createElement('video');
  const address = URL.createObjectURL(video);
  element.muted = true;
  element.playsInline = true;
  element.preload = 'auto';
  try {
    element.src = address;
    return await at(element);
  } catch {
    return null;
  } finally {
    element.removeAttribute('src');
    element.load();
    URL.revokeObjectURL(address);
  }
}

function happens(target: HTMLElement, event: string): Promise<void> {
  return new Promise((resolve, reject) => {
    target.addEventListener(event, () => resolve(), { once: true });
    target.addEventListener('error', () => reject(new Error('unreadable')), { once: true });
    setTimeout(() => reject(new Error('nothing to see')), PATIENCE);
  });
}

const whole = (width: number, height: number): Part => ({ x: 0, y: 0, width, height });

async function draw(source: CanvasImageSource, part: Part, shrink = 1, quality = QUALITY): Promise<Picture> {
  const { x, y, width, height } = part;
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width / shrink);
  canvas.height = Math.round(height / shrink);
  const pen = canvas.getContext('2d');
  if (!pen || canvas.width === 0) throw new Error('no picture');
  // JPEG has no transparency.
  pen.fillStyle = 'white';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.drawImage(source, x, y, width, height, 0, 0, canvas.width, canvas.height);
  const file = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', quality));
  if (!file) throw new Error('no picture');
  return { file, width: canvas.width, height: canvas.height };
}
